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
  spoken.reduce((text, [words, plain]) => text.replace(words, plain), typed.trim())

const asks =
  /吗|呢|吧$|[？?]|什么|怎么|怎样|如何|多[少久]|几|哪|谁|还是|是否|[能可]否|(.)[不没]\1|有没有|[该想要帮求]|[行好成]$/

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
  /^[我你他她它们这那还都到底最后究竟请问想知道今明年天月能会可以不得要有没是否应该在哪儿里吗呢啊呀吧的了回来去赢输过好成行人怎么办事为什选个该去]+$/.test(
    clause,
  )

const greetings =
  /^(你好|您好|在吗|在不在|有人吗|早上好|晚上好|谢谢(师傅|大师|老师)?|测试|试试|test|hello|hi|无|没有|随便|哈+|啊+|呵+|嗯+|哦+)$/i

/** Whoever types a greeting or a row of digits hasn't asked yet. */
export function isQuestion(text: string): boolean {
  const words = text.replace(/[^\p{L}]/gu, '')
  return words !== '' && !greetings.test(words)
}
