import type { IndustryGroups } from '../../../contracts/naming/proposals.ts'
import { joinRows } from './given-names.ts'
import { textOf } from './name.ts'
import { pickBest, readPool, scorerFor, type Bearer, type ScoredName } from './proposals.ts'

/** Each group of industries has the element that it works with. */
const industries: [group: string, element: string, names: string][] = [
  ['文教设计', '木', '教育培训 图书出版 文化艺术 设计创意 办公文具'],
  ['服装家居', '木', '服装鞋帽 家居家具 花艺园林 母婴用品 中药养生'],
  ['餐饮能源', '火', '餐饮小吃 茶饮咖啡 能源电力 照明灯具 美容美发'],
  ['科技电子', '火', '互联网 软件开发 人工智能 电子通信 影视直播'],
  ['地产农业', '土', '房地产 建筑装修 农业种植 陶瓷建材 物业管理'],
  ['金融机械', '金', '金融投资 机械制造 汽车服务 珠宝首饰 法律咨询'],
  ['贸易物流', '水', '国际贸易 物流运输 旅游酒店 广告传媒 水产饮品'],
]

export const industryGroups: IndustryGroups = Object.fromEntries(
  industries.map(([group, , names]) => [group, names.split(' ').map((name) => ({ name }))]),
)

const elementOfIndustry = (industry: string): string | undefined =>
  industries.find(([, , names]) => names.split(' ').includes(industry))?.[1]

/**
 * Each trade's own pictures: a first character, then all that go with it. A kitchen and a software house would else
 * choose from the same fifty names.
 */
const pictured: Record<string, string> = {
  教育培训:
    '启知学思文 知远新舟行 育林新苗英 学舟海知 思齐学进源 博知学文思 蒙正启 明学德思 习远知之 问渠津道 桃林蹊李 春晖禾',
  图书出版:
    '书林山舟田海 墨林香耕舟 卷云舒山 文渊澜津瀚 阅山川微林 万卷帙 简舟山言 青简编 章华台 典藏林 读山月川 知卷页',
  文化艺术:
    '艺林山海舟 文澜心汇轩 画舟林屏山 弦歌音外 墨韵舟池白 雅集颂音 丹青霞 韵林和川 云章裳乐 梨园音 华章彩音',
  设计创意: '意匠象山舟 匠心意造 绘意川物色 图南新远 构思新 形意色 点睛墨石 巧思匠工 原点 留白痕 格物新致',
  办公文具: '笔墨山舟 案头上右 纸鸢山语舟 墨格香方 页山川知 笺云素语 砚田边山 方格正圆 印山 文格方 尺素规',
  服装鞋帽:
    '锦裳衣程年 云裳衣锦织 素衣裳锦罗 霓裳羽 绣川锦云 织云锦梦 罗衣裳绮 步云履青 棉语 青衿衫 丝路语雨 华裳服衣 履安程',
  家居家具: '木语居生言 居安雅 栖木居林云 安居舍木榻 榉园林 屋里檐语 宅心里 良木居工 素居舍木 梁园',
  花艺园林:
    '花间语田溪信 芳洲庭菲甸 绿野洲茵庭 青禾藤蔓苔 园语间 蔓园草 苑芳林 木槿棉兰 春山庭圃 棠梨溪园 庭芳园前 叶语间青',
  母婴用品:
    '贝乐安儿芽 芽宝田语 童心乐语梦 小芽苗树 嫩芽叶 初芽心抱 萌芽苗 暖贝宝芽 安贝宝童 亲贝宝芽 乐童贝芽',
  中药养生:
    '杏林春和安 本草元和 百草和川 芝草兰林 参元 艾草香叶元 养元和心正 和元草安 岐山黄 济世和生 橘井泉 青囊艾 康元草和 松鹤龄',
  餐饮小吃:
    '禾味香膳丰 味知香源真满 食尚光味里 香禾满源里 灶火 膳源香和 鲜禾满 椒香麻 粥道公 面道香朴 炊烟香 丰膳味 满福堂味',
  茶饮咖啡:
    '茗香山泉源叶 茶山语间里烟 叶语间青清 山茗野泉岚 露芽白华 盏间茶里 云茗芽 泉茗香叶 清茗泉欢 豆香 春茗芽山 沁茗叶芳',
  能源电力:
    '能达川 电光驰 焰光阳 阳光 日新升曜 恒电 光合源 风驰 绿能源电 聚能光电 擎电 川能电 晟能电阳 炬能光阳',
  照明灯具:
    '光年辉语合 明光辉烛 灯语塔川 辉光煌明耀 曜光明辰 星灯光辉 烛光照 烁光金明 映光辉月 暖光灯明 晨光辉曦 煜光明辉',
  美容美发:
    '妍丽姿色容 颜如悦语值 丽姿人颜质 姿妍容 容光华 素颜妍姿 青丝 美妍颜姿 发丝 悦颜容己 云鬓 娇妍兰 花颜',
  互联网:
    '联海客 云网联端 链动达海 点联动通 域联通海 极链域联 速联点 海联链 易联链网达 智网链 端点联达 聚联点网',
  软件开发:
    '码上农客云行 软通云达 程云远码 核芯云码 栈道云 云码栈件核 智码软 捷码程 源程点 简码程 速码程 博软码',
  人工智能:
    '智源慧识算行元 慧眼识思算语 脑海图 算力元 灵犀智思识 深思智识蓝 知智图 识智微 悟智元空 元智识脑 启智元慧 感元',
  电子通信:
    '讯达联捷飞源 芯联科源讯达 信联通元讯 频点联 捷讯信通 电波科 飞讯信芯 晶芯元讯 微讯芯 通达 天讯芯 传达',
  影视直播:
    '映画山川 影映山歌 光映幕年 幕光间后 镜像外 播映客 银幕影河 星幕影映 声影浪 拾影光音 戏里影间 长镜映',
  房地产: '城邦央 安厦居邸城 居安城邦泰 邸安和 广居宅 筑城家居梦 和苑邸城 庭院苑前 金厦城 恒厦居 福邸居城',
  建筑装修: '筑梦家匠城巢 匠筑心造工 梁筑栋 栋梁 新筑 巧筑匠 美筑居饰 良筑工匠 宏筑基 木筑石 方圆筑',
  农业种植:
    '禾丰田香园 穗丰香禾满 田园丰禾歌 谷雨丰香满 丰禾穗谷田 稻香花丰 沃野土田禾 耕耘野读 青禾田穗垄 金穗谷禾 绿禾田野 良田禾种 春耕禾播',
  陶瓷建材:
    '陶然山泥朴 瓷语韵源山 窑变火里 青花釉 釉彩色里 泥语 石语 景瓷陶 坚石砖 磐基 素瓷坯 玉瓷 土火 天青窑',
  物业管理:
    '安邻居家管护 邻里家安和 和邻苑家 家安和护园 居安和管 安心居 美邻苑居 宜居邻 睦邻和里 福邻苑 悦邻居苑 善邻居管',
  金融投资:
    '金源诚石汇钧鼎 融汇通达信 投源 钧金诚元 鼎金融信 富源泽诚 汇金融富信 信融投金 诚金投融 元金融信 衡金信 盈丰和 聚金富融',
  机械制造: '机科 钢锋骨 精工机械铸 轴心工 锐工机锋 铸锋鼎 恒工机钢 坚工钢锋',
  汽车服务:
    '车驰友途 驰行远程骋 轮动达行 骋达途驰 途安达行友 驾行安悦 安驾途行 畅行驾途 悦驾途行 捷车驰 骏驰驾 好车途 名驾 顺途驰车',
  珠宝首饰:
    '珠玉玑光圆辉 玉成玲润缘 翠玉微华 金玉珠缘钰 璀璨 钰珠华缘 珑玉珠璟 瑶珠环华 琳琅珠 明珠珰月 晶钻莹 钻缘 月珠环 琢玉珠',
  法律咨询:
    '律正明道衡达 衡正平律信 正律衡言 法正衡明 明律法断 公允 天平衡 信律衡 德衡 金律石 理正律明 直言道 中正衡律 尚法律正',
  国际贸易:
    '贸通达源 商通达海汇 港通达联 帆海远达 洋帆通达 远洋帆航贸 海贸帆 丝路 通贸海 汇贸商洋 环贸洋商 锦帆程 万商舶 舶来海通',
  物流运输:
    '运通达捷来 驿通达路 途通达远捷 速运达通驰 达通速 捷运通 快达 安运达通 畅运通 顺运达通 飞驰运达 畅途 千里驿',
  旅游酒店:
    '旅途居 宿云山野里 栖山云野谷 云栖宿舍边 山居宿舍外 游云山野 漫游旅途 野旅居 客栖 悦宿旅居 途远悦 驿舍居云 归宿舍客',
  广告传媒: '传扬 声浪传动 媒介 扬声帆名 广传 创媒意 视点 名扬声传 风尚声 新媒 众声媒 妙语笔 火种传',
  水产饮品:
    '渔歌舟火港家 鲜泉海活渔 泉源甘心 海渔 湾渔鲜海 潮鲜汐渔 甘泉露霖 清泉渔饮 碧波海 沁泉心饮 鱼跃 蓝湾海泉',
}

/** Names of each tone, by their first character. */
const tones: Record<string, string> = {
  大气: '恒泰源盛远达瑞润丰宇信 鼎盛泰新丰源坤峰域辉 宏远图业达泰源博瑞昌宇 盛世源达景泰合凯唐和 泰和禾然达源兴昌安 瀚海宇林泽森洋文辰 峰盛华达源岳汇 天成元和泽诚宇润辰钧 元亨盛和通泰启一 正泰和源道恒鑫',
  文雅: '雅集居颂风轩韵颐 墨香林池言白韵轩 兰亭轩台舍泽香溪 清和泉源风雅竹嘉禾 书香林简田院屿锦 韵林泽声禾 静园泽安水湖林 竹里溪语林影 素然心舍白禾锦 若水谷木拙兰',
  创新: '启明航元程新辰帆创星 创想源维美艺景智 锐思进捷新意点行达 跃动升然川 维新度思拓意景 新锐域程元知意启 易行致达简联尚成 探源界知路 立新方达言诚信 先行锋知达觉',
  传统: '德馨润和厚盛昌仁信 福源泰满临瑞禾安 祥瑞和云泰顺源 瑞福和昌祥丰源林 义和成信诚德聚 信达义诚和立恒 和顺盛昌祥泰兴裕 永昌盛兴和丰安泰 同和兴盛德心福 裕丰德泰隆昌和华',
  国际化:
    '环球宇亚洋达海 宇通泰航晟辰联 博远览睿纳汇通 联合创拓通邦海 达成远通来信 通宇海联远瑞 海纳联越润川丰 欧亚瑞雅尚 世纪通联达景 汇通海川达洋英',
  亲和: '乐活家园享邻途善 心意语悦适安享 家和悦乐禾园康 友邻善爱家和 悦享家己然心食 佳和美园禾仁品 安心家然好享居 暖心阳屋禾意家 禾木家田悦园乐 美家佳味好满邻',
  科技: '智联云创芯慧行能海 云图启帆智联集途 数联智源维聚启 讯通联捷达云 芯源联视动智 科达创新锐远联 星云图联河驰辰 迅捷联达驰 维度智迅拓创 晶源锐芯华联',
  高端: '臻品美善选萃宝 璟宸瑞泰和园悦 尊享雅品悦 御品景园风和 铂悦金雅睿 誉品峰华景嘉 玺悦园雅宸 珑悦玥御湾 尚品雅格美居 凯旋悦瑞尊 华庭宸樾 紫宸御宫',
}

/** Firms and their goods that people know. Whoever founds another one may not use their names. */
const taken = new Set(
  `
  宇通 联通 联邦 汇通 恒瑞 正泰 信达 智联 尚品 美佳 永和
  丰田 途安 途达 启辰 晶锐 深蓝 飞驰 娇兰 欧雅 欧尚 乐家 乐途 凯悦 凯旋 美居 维景 尚美 翠华 翠微 先锋 精工 星辰 宏基 裕隆 迅达 迅驰 迅捷 世达 科锐
  创维 锐捷 讯飞 飞信 码云 悟空 智元 云集 云栖 云图 云启 云创 智云 智芯 芯动 芯联 芯源 星云 星图 星河 数源 博睿 博纳 博汇 通联 通宇 通达 世联 世通 联创
  方正 晨光 清风 谷雨 金禾 稻香 养元 佳禾 佳美 家乐 家悦 美好 福临 明月 鱼跃 百和 臻宝 金钰
  阳光 银河 天平 汇金 融信 运通 安达 远洋 泰禾 泰达 恒泰 恒源 恒盛 恒润 恒丰 恒信 宏图 宏达 宏远 宏源 鼎盛 鼎泰 盛达 盛和 德信 德昌 信义 信和 信诚 和泰
  和顺 永安 永泰 永丰 永兴 瑞丰 福瑞 福安 祥源 同和 立信 达信 汇川 科达 科远 天宇 天润 天辰 元通 正源 环球 环宇 环亚 海润 海丰 海越 欧亚 欧瑞 运达 安通
  速达 启明 新锐 维意 维拓 雅居 悦心 安然
`
    .trim()
    .split(/\s+/),
)

const poolsOf = (tables: Record<string, string>) =>
  new Map(
    Object.entries(tables).map(([key, table]) => [key, joinRows(table).filter((name) => !taken.has(name))]),
  )

const toned = poolsOf(tones)
const ofTrade = poolsOf(pictured)

/** So many of fifty show the trade. The others suit a firm that may grow beyond it. */
const picturedShare = 0.6
/** What a name of the trade is worth beyond its characters, and each of them that the tone uses too. */
const pictureBonus = 8
const toneBonus = 5

/** Names for a company, a brand or a product: trade and tone decide which, the owner their order. */
export function namesForBrand(
  bearer: Bearer,
  { industry, tone, isBrand }: { industry: string; tone: string; isBrand: boolean },
  count: number,
): ScoredName[] {
  const score = scorerFor({ ...bearer, surname: [], industryElement: elementOfIndustry(industry) })
  const table = tones[tone] ? tone : '大气'
  // A brand is read at a glance, on a small sign.
  const strokesOf = ({ given }: ScoredName) => given.reduce((sum, { strokes }) => sum + strokes, 0)
  const rate = (names: readonly string[]) =>
    readPool(names)
      .map(score)
      .map((name) =>
        isBrand ? { ...name, score: name.score - Math.max(0, strokesOf(name) - 16) / 2 } : name,
      )
  const inTone = (name: ScoredName) => name.given.filter(({ char }) => tones[table]!.includes(char)).length
  const ofThisTrade = pickBest(
    rate(ofTrade.get(industry) ?? []).map((name) => ({
      ...name,
      score: Math.min(98, name.score + pictureBonus + toneBonus * inTone(name)),
    })),
    { count: Math.round(count * picturedShare), sameFirst: 5, sameLast: 5 },
  )
  const chosen = new Set(ofThisTrade.map(({ given }) => textOf(given)))
  const general = rate(toned.get(table)!).filter(({ given }) => !chosen.has(textOf(given)))
  const rest = count - ofThisTrade.length
  const others = pickBest(general, { count: rest, sameFirst: 9, sameLast: 7, sameSound: 9 })
  return [...ofThisTrade, ...others].sort((one, other) => other.score - one.score)
}
