/** The traditional characters that questions need, each above its simplified one. */
const traditional =
  '會來嗎麼時個們這還說對點錢買賣車飛機場電話開關門學試過樓換裝難應該請問談愛戀親媽爺兒婦離結緣歡與給後復複職業務員資調財運勢貸債帳證簽護單體檢醫藥療懷產寶貓鳥丟壞尋誰裡裏邊東國輸贏賽隊風氣熱訴訟審決勝敗遲發幾間陽陰歲號無傷長張見頭選擇適處錄實驗聽讓歸達綫線網賺虧損項辦準備種現當從為'
const simplified =
  '会来吗么时个们这还说对点钱买卖车飞机场电话开关门学试过楼换装难应该请问谈爱恋亲妈爷儿妇离结缘欢与给后复复职业务员资调财运势贷债账证签护单体检医药疗怀产宝猫鸟丢坏寻谁里里边东国输赢赛队风气热诉讼审决胜败迟发几间阳阴岁号无伤长张见头选择适处录实验听让归达线线网赚亏损项办准备种现当从为'

const simplify = (text: string) =>
  text.replace(/[\u4e00-\u9fff]/g, (sign) => simplified[traditional.indexOf(sign)] ?? sign)

/** How people type on a phone, told in the words that the readers of questions know. */
const spoken: [RegExp, string][] = [
  [/啥子?/g, '什么'],
  [/咋个?/g, '怎么'],
  [/怎么([整搞弄]|处(?!理))/g, '怎么办'],
  [/娃[儿娃]?/g, '孩子'],
  [/晓得/g, '知道'],
  [/有(木有|没得)/g, '有没有'],
  [/(?<!耽)搁(?![置浅])/g, '放'],
  [/大姨妈/g, '例假'],
  [/(?<![a-z])ta(?![a-z])/gi, '他'],
  [/(?<![a-z])crush(?![a-z])/gi, '喜欢的人'],
  [/科(?=[一二三四](?!技))/g, '科目'],
  [/[美日韩英澳]签/g, '签证'],
  // "能过不", "来了没", "有戏么": no more than a question mark.
  [/(?<![要差可])不(?=$|[，。！？,.!?…\s])|(?<=了)没有(?=$|[？?])|(?<![都也还从并])没(?=$|[？?])/g, '吗'],
  [/((?<![什怎这那多])么|嘛|伐)(?=$|[，。！？,.!?…\s])/g, '吗'],
]

export const plainWords = (typed: string): string =>
  spoken.reduce((text, [words, plain]) => text.replace(words, plain), simplify(typed.trim()))

const asks =
  /吗|呢|吧$|[？?]|什么|怎么|怎样|如何|多[少久]|(?<!任)何时|几|哪|谁|还是|是否|[能可]否|(.)[不没]\1|有没有|[该想要帮求]|[行好成]$/

export const isAsking = (text: string): boolean => asks.test(text)

/** Of several clauses the last one that asks; people tell their story first. The whole text when it is all one. */
export function splitQuestion(text: string): { core: string; before: string[] } {
  const clauses = text.split(/[，。！？；,.!?;…~～\s]+/).filter(Boolean)
  const at = clauses.findLastIndex((clause) => asks.test(clause))
  return at < 0 || clauses.length < 2
    ? { core: text, before: [] }
    : { core: clauses[at]!, before: clauses.slice(0, at).reverse() }
}

/** "能回来吗": only what was told before says who or what. */
export const isPointing = (clause: string): boolean =>
  /^[我你他她它们这那还都到底最后究竟请问想知道今明年天月能会可以不得要有没是否应该在哪儿里找借见真假谁下次答应同意肯给愿前靠谱信吗呢啊呀吧的了回来去赢输过好成行人怎么办事为什选个该去]+$/.test(
    clause,
  )

const greetings =
  /^(你好|您好|在吗|在不在|有人吗|早上好|晚上好|谢谢(师傅|大师|老师)?|测试|试试|test|hello|hi|无|没有|随便|哈+|啊+|呵+|嗯+|哦+)$/i

/** Whoever types a greeting or a row of digits hasn't asked yet. */
export function isQuestion(text: string): boolean {
  const words = text.replace(/[^\p{L}]/gu, '')
  return words !== '' && !greetings.test(words)
}
