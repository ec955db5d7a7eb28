import type { MatterKind } from '../../classics/matters.ts'

/** How the old sayings speak of a matter. */
const words: Partial<Record<MatterKind, RegExp>> = {
  财运: /求财|进财|得财|财帛|财源|破财|钱财|财禄/,
  工作: /升迁|升职|求官|占官|职|仕途|求名|荣禄/,
  考试: /应考|求名|读书|文名/,
  婚姻: /婚姻|嫁娶|感情|婚事/,
  合作: /交易|合谋|合伙/,
  出行: /远行|出行|外出/,
  行人: /行人|盼人|远行的人/,
  失物: /失物|走失|失窃|被盗/,
  官非: /讼|官非|占官|官事|处罚/,
  疾病: /病|康复|身体/,
  孕育: /孕|生育|生产/,
  见人: /访人|见贵人|求见/,
  家宅: /宅/,
}

/**
 * A general saying without what it says of the very matter that was asked: that has been weighed in the answer above,
 * and a single sign may well say the opposite. "" when nothing else is left.
 */
export function besideAnswer(text: string, kind: MatterKind | undefined): string {
  const matter = kind && words[kind]
  if (!matter) return text
  return text
    .split('\n')
    .flatMap((line) => {
      const at = line.indexOf('：') + 1
      const clauses = line.slice(at).split(/(?<=[，；。])/)
      const left = clauses.filter((clause) => !matter.test(clause))
      if (left.length === clauses.length) return line
      const says = left.join('').replace(/[，；]$/, '。')
      return says ? line.slice(0, at) + says : []
    })
    .join('\n')
}
