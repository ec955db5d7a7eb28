import type { VipReportBoard, VipReportCard } from '../../../contracts/life-report.ts'
import { yearPillar } from '../../calendar/pillars.ts'
import { spiritOf } from '../../classics/spirits.ts'
import { card, palaceCard, section, statementCards } from '../cards.ts'
import { isChild, isRetired, type Person } from '../person.ts'

/** Titles of statements that nobody would want to read beside his partner. */
const notForTwo = ['偏财重于正财', '官杀同透', '桃花', '红艳']

export function boards(person: Person): VipReportBoard[] {
  const { age, context } = person
  const family = statementCards(person, 'family')
  const friends = palaceCard(person, '交什么样的朋友', '交友', {
    // The other side of it is about loans and sureties.
    onlyGood: isChild(person) || isRetired(person),
  })
  // Parents, partners and siblings of old people may not live any more.
  const kin = age < 60 && [
    family.take('peer', '和兄弟姐妹、朋友'),
    family.take('parents', '和父母'),
    family.take('elder', '和长辈'),
  ]
  const people = [friends, ...(kin || [])]
  if (isChild(person)) return section('relationships', ...people)
  const hasPartner = context.relationship === 'partnered' || (!context.relationship && age < 60)
  if (!hasPartner) return section('relationships', yearsCard(person), ...people)
  const { take, rest } = statementCards(person, 'marriage', notForTwo)
  return section(
    'relationships',
    take('profile', '另一半'),
    take('after', '两个人的日子'),
    take('risk', '多说一句就好'),
    palaceCard(person, '相处的长处', '夫妻', { onlyGood: true }),
    yearsCard(person),
    ...people,
    rest('感情里的其他几点'),
  )
}

const joys = [
  ['红鸾', '红鸾'],
  ['天喜', '年支天喜'],
] as const

/** 红鸾 and 天喜 stand opposite each other, so that one of them comes every six years. */
function yearsCard({ judged, cast, age, context }: Person): VipReportCard | undefined {
  // Who says nothing of it is more often alone at that age.
  const isSingle = context.relationship ? context.relationship === 'single' : age < 25
  if (age >= 60) return undefined
  const birthBranch = judged.pillars.year[1]!
  const found = Array.from({ length: 12 }, (_, at) => cast.now.year + at).flatMap((year) => {
    const pillar = yearPillar(year)
    const star = joys.find(([, spirit]) => spiritOf(spirit, birthBranch) === pillar[1])
    return star ? [{ year, told: `${year}年${pillar}逢${star[0]}` }] : []
  })
  const years = found.map(({ year }) => `${year}年`).join('和')
  return card(
    isSingle ? '容易遇见人的年份' : '家里添喜气的年份',
    isSingle
      ? `${years}，认识人的机会比平常多，多出门走走。`
      : `${years}，适合办喜事、聚一聚，把两个人想做的事放进日程。`,
    found.map(({ told }) => told),
  )
}
