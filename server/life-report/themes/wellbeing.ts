import type { VipReportBoard, VipReportCard } from '../../../contracts/life-report.ts'
import { elements } from '../../calendar/ganzhi.ts'
import { elementOrgans } from '../../methods/bazi/palm-texts.ts'
import { childCare, elementSenses } from '../../methods/judgement/element-senses.ts'
import { weightOf } from '../../methods/judgement/judged.ts'
import { card, palaceCard, section, statementCards } from '../cards.ts'
import { isChild, type Person } from '../person.ts'

export const boards = (person: Person): VipReportBoard[] =>
  section(
    'wellbeing',
    careCard(person),
    statementCards(person, 'health').take('remedy', '冷热'),
    palaceCard(person, '心境', '福德'),
    restCard(person),
  )

/** What goes with each element, and no word about illness. */
const habits: Record<string, string> = {
  木: '早点睡，多伸展筋骨，别久坐',
  火: '中午歇一会儿，慢慢说话，别久看屏幕',
  土: '三餐定时，吃热的，吃到七分饱',
  金: '多走路，多开窗，换季时早添衣',
  水: '多喝水，少熬夜，腰和脚注意保暖',
}

function careCard({ judged, age }: Person): VipReportCard {
  const weights = elements.map((name) => ({ name, weight: weightOf(judged, name) }))
  const least = weights.reduce((one, other) => (other.weight < one.weight ? other : one))
  const [organs] = elementOrgans[least.name]!
  return card('平日的习惯', `${(age < 12 ? childCare : habits)[least.name]}。`, [
    `四柱里${least.name}最少`,
    `养生的老讲究里，${least.name}对应${organs}`,
    '这是生活习惯，不是诊断',
  ])
}

function restCard(person: Person): VipReportCard {
  const { useful } = person.judged
  const { places, side } = elementSenses[useful.yong]!
  const text = isChild(person)
    ? `常去${places}走走，睡得更香。`
    : `每周留半天，去${places}待一会儿，别的事先放下。`
  return card('怎样歇得过来', text, [`${useful.yong}最帮你`, `${useful.yong}对应${side}，也对应这样的地方`])
}
