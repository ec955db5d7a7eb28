/** What the statements of a judgement talk about, told by their words. */

export interface TopicWords {
  key: string
  title: string
  words: RegExp
}

/** How a long list is divided, by the field of life and the heading that it stands under. The first match counts. */
export const lunduanTopicGroups: Partial<Record<string, readonly TopicWords[]>> = {
  'health.body': [
    {
      key: 'wood',
      title: '肝胆·筋目(木)',
      words:
        /肝|胆|木气|木主|木[弱缺多旺]|目[病疾伤]|眼|筋[损伤痛]|木.*系统|金木[交相克]|金克木|甲木|乙木|头[痛晕]|神经|抑[搐筋]|眩晕|偏头|抑郁/,
    },
    {
      key: 'fire',
      title: '心脑·血脉(火)',
      words:
        /心[脏悸恐慌]|脑[部溢]|火气|火主|火[旺弱]|小肠|血[管压液栓瘀]|火.*系统|水火[交相克]|水克火|丙火|丁火|舌|失眠|心悸|中风|高血压|贫/,
    },
    {
      key: 'earth',
      title: '脾胃·消化(土)',
      words:
        /脾|胃|消化|土气|土主|土[弱旺]|腹[痛胀泻]|土.*系统|木克土|戊土|己土|浮肿|水肿|湿[气邪]|肌肉|食[欲积]|便[秘亏]|糖尿/,
    },
    {
      key: 'metal',
      title: '肺·皮肤(金)',
      words:
        /肺|呼吸|金气|金主|金[弱旺]|大肠|皮肤|气管|金.*系统|鼻炎|火克金|庚金|辛金|咳嗽|哮喘|过敏|皮[疹癣]|痘/,
    },
    {
      key: 'water',
      title: '肾·齿(水)',
      words:
        /肾|膀胱|水气|水主|水[弱旺]|泌尿|骨[质折]|腰[痛闪酸]|齿痛|水.*系统|耳[鸣聋]|土克水|壬水|癸水|生殖|精[力气虚]|前列腺|妇科|月经/,
    },
    {
      key: 'limbs',
      title: '四肢·外伤',
      words: /四肢|手[脚足臂]|脚部|腿部|肩|肢体|伤残|关节|筋骨|扭伤|骨折|残疾|跌[撞摔断]|挫[指臂]/,
    },
  ],
  'health.risk': [
    { key: 'surgery', title: '外伤与检查', words: /手术|开刀|动刀|血光|住院|刀伤/ },
    { key: 'age', title: '留意的年份', words: /[年岁].*[病伤危]|大运.*[病伤]|[几哪].*岁|注意.*[年岁]/ },
  ],
  'career.path': [
    {
      key: 'gov',
      title: '体制公职',
      words: /公务|公职|体制|机关|政府|行政|事业单位|官[运职]|正官|仕[宦途]|从政|七杀.*[权官]|[做当]官/,
    },
    {
      key: 'tech',
      title: '技术专业',
      words: /技术|专业|研发|工程|深耕|医[疗生师]|法[律师]|IT|偏印|枭[神印]|学[术问]|研[究发]|科[学研技]/,
    },
    {
      key: 'biz',
      title: '经商创业',
      words: /经商|创业|老板|生意|经营|开[店公]|合伙|商[业贸场]|食伤.*生财|做[买卖]|自[主营]/,
    },
    {
      key: 'art',
      title: '文教艺术',
      words: /教[师育]|文化|学术|出版|艺术|设计|演[艺员]|传媒|伤官.*才|才华|创[意作]|写作|美术/,
    },
    {
      key: 'manage',
      title: '管理领导',
      words: /管理|领导|统[筹率]|总[监裁]|经理|主管|组织|部门|中高层|中[司级]/,
    },
  ],
  'wealth.source': [
    {
      key: 'zhengcai',
      title: '正财收入',
      words: /正财|工资|薪[水资]|稳定.*收|上班|俸禄|月[俸薪]|正职|固定.*[收入]/,
    },
    {
      key: 'piancai',
      title: '偏财投机',
      words: /偏财|投[资机]|股[票市]|炒|横财|意外.*财|暗财|大[财快]|一夜/,
    },
    { key: 'biz', title: '经营利润', words: /经营|生意|利润|商业|贸易|开[公店]|自营|创收|门[店面]|做[买卖]/ },
    { key: 'skill', title: '技艺变现', words: /技[术艺能]|手艺|才华|食伤生财|专业|靠手|特长|一技|凭[本事]/ },
  ],
  'marriage.time': [
    { key: 'peach', title: '桃花异性缘', words: /桃花|异性|恋[爱人]|追求|暗昧|情缘|红鸾|天喜|咸池/ },
    { key: 'when', title: '婚期时机', words: /[早晚]婚|结婚.*[年岁]|何时|适婚|订婚|婚[龄期]/ },
    { key: 'config', title: '婚姻格局', words: /妻|夫|姻缘|婚姻.*[好坏格局]|日支|配偶[宫星]/ },
  ],
  'marriage.profile': [
    { key: 'look', title: '外貌体态', words: /长相|身材|大[貌表]|容貌|俊美|胖瘦|高矮/ },
    { key: 'temper', title: '性格脾气', words: /脾气|性格|强势|温柔|暴躁|贤[惠慧]|柔刚|为人/ },
    { key: 'cond', title: '条件能力', words: /条件|经济|收入|学历|家境|旺夫|能力|有钱|对有/ },
  ],
  'marriage.risk': [
    { key: 'divorce', title: '相处磨合', words: /离婚|婚变|分[居手]|感情.*破|亡夫|婚殇|再婚/ },
    { key: 'third', title: '异性往来', words: /第三|外遇|出轨|偷情|烂桃花|桃花.*多/ },
    { key: 'clash', title: '冲突不和', words: /争吵|冷战|不和|矛盾|口舌|克夫|刑冲|相[害克]/ },
  ],
  'marriage.after': [
    { key: 'power', title: '主导权与强势', words: /强势|主导|听话|管[严住]|怕老|家[务里]/ },
    { key: 'help', title: '旺配偶运', words: /旺夫|助夫|帮夫|配偶.*[升发好]/ },
  ],
  'disaster.accident': [
    { key: 'traffic', title: '交通出行', words: /交通|车祸|出行|马路|行车|路[上途]|驾马.*[凶灾]/ },
    { key: 'blood', title: '磕碰外伤', words: /手术|开刀|血光|动刀|刀[伤劈]|白虎|羊刃|金[刃刀]/ },
    { key: 'injury', title: '跌伤意外', words: /跌|摔|滑|坠|碰|砸|骨折|溺|烫|电|火[灾烧]|水[灾泛]|伤残/ },
    { key: 'clash', title: '刑冲克害', words: /三刑|六冲|相[害穿破]|刑冲|犯太岁|岁破|逢冲|冲克/ },
  ],
  'disaster.lawsuit': [
    { key: 'court', title: '官司诉讼', words: /官司|诉讼|法院|判决|起诉|被告|刑[事罚]|官非|牢狱|入狱/ },
    { key: 'villain', title: '小人是非', words: /小人|是非|口舌|暗害|嫉妒|诽谤|中伤|暗[箭算]|背后/ },
  ],
}

/** Kinds of rules, for the headings of what fits no topic. Others are named as they are. */
export const lunduanSourceTags: Partial<Record<string, string>> = {
  命理规则: '命理',
  解盘规则: '解盘',
  规则库: '规则库',
  结构参数: '参数',
  命盘直断: '直断',
  十神性格: '十神',
  五行求财: '求财',
  五行行业: '行业',
  五行方位: '方位',
  二十八宿: '星宿',
  调候用神: '调候',
  大运分析: '大运',
  流年分析: '流年',
  化解建议: '化解',
  甲子论命: '甲子',
  格局详解: '格局',
  格局断语: '格局',
  地支求财: '地支',
  身强弱: '身强弱',
  喜忌五行: '喜忌',
  格局分析: '格局',
  十神分析: '十神',
  核心参数: '核心',
  财富等级: '财富',
  事业高度: '事业',
  凶象规则: '凶象',
  盲派论断: '盲派',
  定真经: '定真经',
  十神流年: '流年',
  财运规则: '财运',
  五行脏腑: '脏腑',
  五行性格: '五行',
  十神推导: '推导',
  长生状态: '长生',
  地支关系: '地支',
}
