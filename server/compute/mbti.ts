import { isMbtiType, mbtiTypeNames } from '../../contracts/mbti.ts'
import { isRecord, type JsonRecord } from '../../contracts/read.ts'
import { actionIn, badField, Refusal, type Compute } from '../frame/call.ts'
import { textIn } from '../frame/fields.ts'
import { buildChoiceTest, scoreChoices } from '../methods/mbti/choice-test.ts'
import { groupReport, pairReport, type TypedMember } from '../methods/mbti/match.ts'
import { profileOf } from '../methods/mbti/profile.ts'
import { edition, questionPool } from '../methods/mbti/questions.ts'
import { dimensionsOf, readCounts, typeOfCounts } from '../methods/mbti/scales.ts'

const test = buildChoiceTest(edition, questionPool)

function readMember(value: unknown, called: string): TypedMember {
  const member = isRecord(value) ? value : {}
  const name = textIn(member, 'name', '称呼', 50) ?? called
  if (!isMbtiType(member.type)) throw badField(`${name}的人格类型`)
  return { name, role: textIn(member, 'role', '身份', 50) ?? '', type: member.type }
}

const actions: Record<string, (input: JsonRecord) => object> = {
  questions: () => ({ ...test, pageSize: 10 }),
  score({ answers, version }) {
    if (!Array.isArray(answers)) throw badField('答案')
    const counts = scoreChoices(answers, version)
    const mbtiType = typeOfCounts(counts)
    return { mbtiType, counts, profile: { name: mbtiTypeNames[mbtiType] } }
  },
  profile({ mbtiType, counts: kept }) {
    if (!isMbtiType(mbtiType)) throw badField('人格类型')
    const counts = readCounts(kept)
    return { profile: profileOf(mbtiType), ...(counts && { dims: dimensionsOf(counts) }) }
  },
  match(input) {
    const [a, b] = [readMember(input.a, '甲'), readMember(input.b, '乙')]
    return { a, b, report: pairReport(a, b) }
  },
  group({ members: given }) {
    if (!Array.isArray(given) || given.length < 2 || given.length > 8) throw new Refusal('成员须为 2 至 8 人')
    const members = given.map((member, place) => readMember(member, `成员 ${place + 1}`))
    return { members, report: groupReport(members) }
  },
}

/** The sixteen personality types: the long test, the report of a type, pairs and groups. */
export const compute: Compute = (input) => {
  const action = actionIn(input, actions, '请求')
  return { action, ...actions[action]!(input) }
}
