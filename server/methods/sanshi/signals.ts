import type { Answer } from '../../../contracts/answer.ts'
import type { SanshiAnswer, SanshiLuck, SanshiSignal } from '../../../contracts/sanshi.ts'
import { addMinutes, type Moment } from '../../calendar/moment.ts'
import { besideAnswer } from '../../classics/beside-answer.ts'
import { liurenView } from '../liuren/view.ts'
import { juOf } from '../qimen/ju.ts'
import { palaceOf } from '../qimen/palaces.ts'
import { readPalaces, type PalaceReading } from '../qimen/readings/palace-reading.ts'
import { answerQuestion } from '../qimen/questions/answer-question.ts'
import { doorSenses } from '../qimen/readings/sign-senses.ts'
import { stemOnBoard } from '../qimen/rotating-plate.ts'
import { castTraditional } from '../qimen/traditional-plate.ts'

/** What each of the two methods finds in a moment. */

interface Found<Method extends 'qimen' | 'liuren'> {
  facts: NonNullable<SanshiAnswer['sanshi'][Method]>
  signals: SanshiSignal[]
  verdict: SanshiLuck
  /** What it says to a question, or how the verdict came about without one: "吉2凶1". */
  reason: string
}

const natures: Record<string, SanshiLuck> = { 吉: 'ji', 凶: 'xiong' }
const natureOf = (luck: string | undefined): SanshiLuck => natures[luck ?? ''] ?? 'neutral'

const natureOfDoor = (door: string): SanshiLuck =>
  '开休生'.includes(door) ? 'ji' : '伤死惊'.includes(door) ? 'xiong' : 'neutral'

const countOf = (signals: SanshiSignal[], nature: SanshiLuck) =>
  signals.filter((signal) => signal.nature === nature).length

/** 转盘 by 置闰, with the palaces of the asker (日干), of the matter (时干) and of 值使. */
export function findInQimen(moment: Moment, question: string, sunAhead: number): Found<'qimen'> {
  const method = 'zhirun'
  const standard = addMinutes(moment, -sunAhead)
  const cast = castTraditional(moment, { plate: 'zhuanpan', method, standard })
  const { term, yuan } = juOf(moment, method, standard)
  const { pillars, pillar, star, starAt, door, doorAt } = cast
  // Where two stars travel together, the palace's own stands first.
  const palaces = cast.palaces.map((palace) => ({ ...palace, star: palace.star.slice(0, 1) }))
  const asked = answerQuestion(palaces, { ...pillars, pillar }, { question, isWoman: false, moment })
  const readings = readPalaces(
    palaces,
    { ...pillars, pillar, standard, school: 'traditional', chiefDoor: door },
    asked,
  )
  const withStem = (stem: string) => palaces.find(({ heaven }) => heaven.includes(stem))!.id
  const [day, hour] = [stemOnBoard(pillars.day), stemOnBoard(pillars.hour)]
  const places: [role: string, id: number][] = [
    [`日干${day}`, withStem(day)],
    [`时干${hour}`, withStem(hour)],
    [`值使${door}门`, doorAt],
  ]
  const roles = new Map<number, string[]>()
  for (const [role, id] of places) roles.set(id, [...(roles.get(id) ?? []), role])
  const inPlaces = [...roles].map(([id, names]) => ({
    source: `${names.join('、')}在${palaceOf(id).trigram}宫`,
    reading: readings.find(({ palace }) => palace?.id === id)!,
  }))
  const signals: SanshiSignal[] = [
    ...besides(
      [{ source: `值使${door}门`, content: `${doorSenses[door]!.fits}。`, nature: natureOfDoor(door) }],
      asked?.answer,
    ),
    ...inPlaces.flatMap(({ source, reading }) => signalsOf(source, reading)),
  ]
  const [good, bad] = [countOf(signals, 'ji'), countOf(signals, 'xiong')]
  const counted: SanshiLuck = good > bad ? 'ji' : bad > good ? 'xiong' : 'neutral'
  const judged = asked && judgeBy(asked.answer)
  return {
    facts: {
      dunType: cast.isYang ? '阳遁' : '阴遁',
      ju: `${cast.ju}局（转盘置闰）`,
      jieqi: `${term}${yuan}`,
      zhiFu: `天${star}星落${palaceOf(starAt).trigram}宫`,
      zhiShi: `${door}门落${palaceOf(doorAt).trigram}宫`,
      patterns: [
        ...new Set(
          inPlaces.flatMap(({ reading }) =>
            patternsOf(reading).map(({ shortName, name }) => shortName || name || ''),
          ),
        ),
      ].filter(Boolean),
    },
    signals: [...(judged ? [judged.signal] : []), ...signals],
    verdict: judged?.verdict ?? counted,
    reason: judged?.reason ?? `吉${good}凶${bad}`,
  }
}

/** What signs say in general, without what speaks against the answer of their method. */
const besides = (signals: SanshiSignal[], answer: Answer | null = null): SanshiSignal[] =>
  signals
    .map((signal) => ({ ...signal, content: besideAnswer(signal.content, answer) }))
    .filter(({ content }) => content)

/** What was asked has an answer of its own, the same as on the method's own page. */
function judgeBy(answer: Answer): { signal: SanshiSignal; verdict: SanshiLuck; reason: string } {
  const { kind, grade, verdict, reasons } = answer
  // A sky has no good or bad one.
  const luck = kind === '天气' ? 'neutral' : grade > 0 ? 'ji' : grade < 0 ? 'xiong' : 'neutral'
  return {
    signal: { source: '所问', content: verdict + reasons.join(''), nature: natureBeside(answer, luck) },
    verdict: luck,
    reason: quote(verdict),
  }
}

/** 吉 beside 先别走 would say go. */
const natureBeside = (answer: Answer | null, luck: SanshiSignal['nature']): SanshiSignal['nature'] =>
  answer?.isAboutKeeping ? 'neutral' : luck

/** In its own words: a grade beside the page's 吉 and 凶 would be a second scale. */
const quote = (verdict: string) => `说“${verdict.replace(/。$/, '')}”`

/** Without those of the centre, which only lodges. */
const patternsOf = ({ gejuList = [] }: PalaceReading) => gejuList.filter(({ jigong }) => !jigong)

function signalsOf(source: string, reading: PalaceReading): SanshiSignal[] {
  return [
    ...patternsOf(reading).map(({ shortName, name, comboKey, geju, hanyi }) => ({
      source,
      content: `${shortName || name || comboKey}：${hanyi}`,
      nature: natureOf(geju),
    })),
    ...(reading.hasKongWang
      ? [{ source, content: '落空亡：事情还不落实，好坏都要减轻来看。', nature: 'neutral' as const }]
      : []),
  ]
}

const tones: Record<string, Exclude<SanshiLuck, 'unknown'>> = {
  顺: 'ji',
  偏顺: 'ji',
  偏难: 'xiong',
  难: 'xiong',
}

/** Its verdict is the one that the method's own page gives: two pages must not contradict each other. */
export function findInLiuren(moment: Moment, question: string, sunAhead: number): Found<'liuren'> {
  const { result, keTiNames, duanKeAnalysis, duanyuMatch, answer } = liurenView({
    moment,
    sunAhead,
    isMale: true,
    matter: question,
    options: {
      guishenType: 'maoyou',
      huanJiangType: 'zhongqi',
      guirenQiufa: 'jiawugeng',
      shehaiType: 'mengzhongji',
    },
  })
  const { chuChuan, zhongChuan, moChuan } = result.sanChuan
  const sent = [chuChuan, zhongChuan, moChuan]
  const { toneLabel, headline } = duanyuMatch!.verdict
  // Without it nothing may be told of the lesson.
  const { keGeHints = [], sanChuanTrend = '', shenShaHints = [] } = duanKeAnalysis ?? {}
  const verdict = tones[toneLabel] ?? 'neutral'
  return {
    facts: {
      keti: keTiNames.join('、'),
      sanChuan: sent.join(' → '),
      tianJiang: sent.map((branch) => result.tianJiang[branch]).join('、'),
    },
    signals: [
      { source: '总断', content: headline, nature: natureBeside(answer, verdict) },
      ...besides(
        [
          { source: '三传', content: sanChuanTrend, nature: 'neutral' },
          ...keGeHints.map(({ name, duanyu, jixiong }) => ({
            source: name,
            content: duanyu,
            nature: natureOf(jixiong),
          })),
          ...shenShaHints.map(({ name, pos, duanyu, jixiong }) => ({
            source: name,
            content: `在${pos}：${duanyu}。`,
            nature: natureOf(jixiong),
          })),
        ],
        answer,
      ),
    ],
    verdict,
    reason: answer ? quote(answer.verdict) : `断为${{ ji: '吉', xiong: '凶', neutral: '平' }[verdict]}`,
  }
}
