import type {
  GeomancyFigure,
  GeomancyHouse,
  GeomancyMeta,
  GeomancyReading,
} from '../../../contracts/geomancy.ts'
import { questionAbout, readQuestion, type Question } from '../../questions/question.ts'
import { textIn } from '../../frame/fields.ts'
import { Refusal } from '../../frame/call.ts'
import { isAboutBody } from '../cards/question.ts'
import { figures, findFigure, type Figure } from './figures.ts'
import { castShield, housesOf, mothersFrom, type Shield } from './shield.ts'
import { luckOf, purposesOf, topicFor, topics } from './topics.ts'
import { linkOf, tellLink, tellVerdict, weigh } from './verdict.ts'

type Input = Record<string, unknown>

const houseNames =
  `Vita 自身/Lucrum 钱财/Fratres 手足与近行/Genitor 家宅与结局/Nati 子女与喜好/Valetudo 健康与帮手/Uxor 伴侣与对手/Mors 遗产与隐忧/
Iter 远行与学问/Regnum 职位与名声/Benefacta 朋友与愿望/Carcer 暗处与困境`
    .replace(/\n/g, '')
    .split('/')
    .map((names) => names.split(' ') as [string, string])

const publicFigure = ({ key, zhName, name, element, summary, lines }: Figure): GeomancyFigure => ({
  key,
  zhName,
  name,
  element,
  summary,
  lines,
})

export const geomancyMeta: GeomancyMeta = {
  topics: topics.map(({ key, label }) => ({ key, label })),
  figures: figures.map(publicFigure),
}

/** With "random" the keys beside the seed are those of hidden pickers. */
function readMothers(input: Input): Figure[] {
  if (input.method !== 'manual') {
    const seed = textIn(input, 'seed', '局种', 100)
    // One drawn here would be another one after a reload.
    if (!seed) throw new Refusal('缺少局种，请返回重新起局')
    return mothersFrom(seed)
  }
  const keys = Array.isArray(input.motherKeys) ? input.motherKeys : []
  const mothers = keys.map(findFigure).filter((figure) => figure !== undefined)
  if (keys.length !== 4 || mothers.length !== 4) throw new Refusal('四母须为四个地占图形，请返回重新选择')
  return mothers
}

function countOver(houses: readonly Figure[]): GeomancyReading['counts'] {
  const countsBy = <Key>(keyOf: (figure: Figure) => Key) => {
    const counts = new Map<Key, number>()
    for (const figure of houses) counts.set(keyOf(figure), (counts.get(keyOf(figure)) ?? 0) + 1)
    return [...counts].sort(([, one], [, other]) => other - one)
  }
  const [first, second] = countsBy(({ element }) => element)
  const stable = houses.filter(({ isStable }) => isStable).length
  return {
    dominantElement: first![1] === second?.[1] ? null : { key: first![0], count: first![1] },
    qualityCountMap: { stable, mobile: houses.length - stable },
    repeatedFigures: countsBy((figure) => figure)
      .filter(([, count]) => count > 1)
      .map(([figure, count]) => ({ figure: publicFigure(figure), count })),
  }
}

const courtOf = ({ rightWitness, leftWitness, judge, reconciler }: Shield): GeomancyReading['court'] =>
  [
    { key: 'rightWitness', label: '右见证', role: '问的人，与事情的开头', figure: rightWitness },
    { key: 'leftWitness', label: '左见证', role: '所问之事，与它的结局', figure: leftWitness },
    { key: 'judge', label: '裁决', role: '两位见证合成的答案', figure: judge },
    { key: 'reconciler', label: '调和', role: '答案落到你身上的样子', figure: reconciler },
  ].map((entry) => ({ ...entry, figure: publicFigure(entry.figure) }))

/** What began, how it ends and what to do; somebody ill, or with child, is left to the doctor. */
function sectionsOf(
  question: Question | undefined,
  { rightWitness, leftWitness, reconciler }: Shield,
  bond: string,
): GeomancyReading['modernSections'] {
  if (question?.isBeyondCharts) return []
  if (isAboutBody(question?.kind))
    return [{ key: 'health', label: '身体', text: '图形说的是心境和处境。身体怎么样，请听医生的。' }]
  return [
    { key: 'start', label: '起因', text: rightWitness.start },
    { key: 'end', label: '去向', text: leftWitness.end },
    { key: 'link', label: '牵连', text: bond },
    { key: 'advice', label: '怎么做', text: reconciler.advice },
  ].filter(({ text }) => text)
}

export function geomancyReading(input: Input): GeomancyReading {
  const matter = textIn(input, 'matter', '占测事项', 200) ?? ''
  const castDateTime = textIn(input, 'castDateTime', '起局时间', 40) ?? ''
  const typed = readQuestion(matter)
  const topic = topics.find(({ key }) => key === input.topicKey) ?? topicFor(typed)
  const question = typed ?? (topic.key === 'health' ? questionAbout('疾病') : undefined)
  const mothers = readMothers(input)
  const shield = castShield(mothers)
  const cast = housesOf(shield)
  const houses = cast.map((figure, at): GeomancyHouse => {
    const [latin, label] = houseNames[at]!
    return { index: at + 1, latin, label, figure: publicFigure(figure), houseReading: figure.houses[at]! }
  })

  const purposes = purposesOf(topic, matter, typed)
  const { rightWitness, leftWitness, judge, reconciler } = shield
  const lucks = [rightWitness, leftWitness, judge].map((figure) => luckOf(figure, purposes))
  const link = topic.focus === 1 ? null : linkOf(cast, topic.focus)
  const weighed = weigh(lucks[0]!, lucks[1]!, lucks[2]!)
  const outcome = weighed === 'yes' && link?.kind === 'none' ? 'apart' : weighed

  return {
    meta: {
      topic: { key: topic.key, label: topic.label },
      method: input.method === 'manual' ? 'manual' : 'random',
      matter,
      castDateTime,
    },
    input: {
      motherKeys: mothers.map(({ key }) => key),
      motherLabels: mothers.map(({ zhName, name }) => `${zhName} · ${name}`),
    },
    verdict: tellVerdict(outcome, shield, question),
    focus: { house: houses[topic.focus - 1]!, supportHouse: houses[topic.support - 1]! },
    shield: {
      mothers: mothers.map(publicFigure),
      daughters: shield.daughters.map(publicFigure),
      nieces: shield.nieces.map(publicFigure),
      rightWitness: publicFigure(rightWitness),
      leftWitness: publicFigure(leftWitness),
      judge: publicFigure(judge),
      reconciler: publicFigure(reconciler),
    },
    court: courtOf(shield),
    houses,
    modernSections: sectionsOf(
      question,
      shield,
      link ? tellLink(link, cast[0]!, cast[topic.focus - 1]!) : '',
    ),
    counts: countOver(cast),
  }
}
