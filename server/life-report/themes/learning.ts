import type { VipReportBoard, VipReportCard } from '../../../contracts/life-report.ts'
import { birthMutagens, mutagenEffect, palaceTitle } from '../../methods/ziwei/telling.ts'
import { card, section, statementCards } from '../cards.ts'
import { isChild, isRetired, type Person } from '../person.ts'

export function boards(person: Person): VipReportBoard[] {
  const { take, rest } = statementCards(person, 'study')
  return section(
    'learning',
    take('ability', '怎样学得最好'),
    take('skill', '学什么最快'),
    // Nobody sits exams at that age.
    person.age < 60 && take('exam', '考试与进修'),
    !isChild(person) && !isRetired(person) && fameCard(person),
    person.age < 60 && rest('学习上的其他几点'),
  )
}

/** 化科 brings a good name, and where it comes from. In the other palaces it speaks of money, children or doctors. */
const famous = ['命宫', '迁移宫', '官禄宫', '父母宫']

function fameCard({ stars }: Person): VipReportCard | undefined {
  const found = stars && birthMutagens(stars).find(({ tag }) => tag === '科')
  const title = found && palaceTitle(stars, found.index)
  if (!found || !famous.includes(title!)) return undefined
  return card('名声从哪里来', mutagenEffect(stars, found), [`紫微命盘里${found.star}化科，在${title}`])
}
