import {
  lenormandTopics,
  type LenormandReadingAnswer,
  type LenormandTopic,
} from '../../../../contracts/cards.ts'
import { text } from '../../../../contracts/read.ts'
import { readDrawnCards } from '../drawn.ts'
import { readQuestion } from '../../../questions/question.ts'
import { aspectsOf } from '../question.ts'
import { lenormandCardById } from './deck.ts'
import { answerRow, overallOf } from './overall.ts'
import { tellPair } from './pairs.ts'

export function lenormandReading(input: Record<string, unknown>): LenormandReadingAnswer {
  const drawn = readDrawnCards(input, 'lenormand')
  const cards = drawn.map(({ id, positionName }) => ({ ...lenormandCardById(id)!, positionName }))
  const question = text(input, 'question', '')
  const topic = topicOf(question)
  const overall = overallOf(cards, topic)
  return {
    topic,
    topics: Object.entries(lenormandTopics).map(([key, label]) => ({ key: key as LenormandTopic, label })),
    cards: cards.map(({ id, cn, image, emoji, positionName, texts }) => ({
      id,
      cn,
      image,
      emoji,
      positionName,
      meaning: texts.meaning,
      practical: {
        polarity: texts.polarity,
        verdict: texts.verdict,
        love: texts.love,
        work: texts.work,
        money: texts.money,
        people: texts.people,
        timing: texts.timing,
        do: [...texts.do],
      },
    })),
    combos: cards.slice(1).map((second, index) => ({
      pair: `${cards[index]!.cn} + ${second.cn}`,
      text: tellPair(cards[index]!, second),
    })),
    summaries: Object.fromEntries(Object.entries(overall).map(([topic, { verdict }]) => [topic, verdict])),
    overall,
    answer: answerRow(cards, question, topic),
  }
}

const asksWho = /什么样的人|怎样的人|怎么样的人|是谁|谁[会能在是]|为人|人品|靠谱吗/

/** The tab with which the page opens. */
export function topicOf(question: string): LenormandTopic {
  const asked = readQuestion(question)
  if (asked?.ask === '时') return 'timing'
  if (asksWho.test(question)) return 'person'
  // Cards speak of work as a trade and a post, not of courts and marks.
  if (['官司', '考试', '比赛'].includes(asked?.kind ?? '')) return 'overview'
  const [aspect, other] = aspectsOf(question)
  if (!aspect || other) return 'overview'
  return aspect === 'career' ? 'work' : aspect
}
