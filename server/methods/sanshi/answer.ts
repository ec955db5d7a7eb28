import type { SanshiAnswer, SanshiLuck } from '../../../contracts/sanshi.ts'
import type { MinuteDate } from '../../../contracts/calendar.ts'
import { Refusal } from '../../frame/call.ts'
import { readQuestion } from '../../questions/question.ts'
import { findInLiuren, findInQimen } from './signals.ts'

/** No old book weighs the two methods against each other: only where they agree, luck is told. */
function weigh(
  { qimen, liuren }: { qimen: SanshiLuck; liuren: SanshiLuck },
  isAsked: boolean,
): { level: SanshiLuck; advice: string } {
  // To a question each says itself what to do, and good luck may mean to stay: then nothing is advised here.
  const say = (view: string, advice: string) => (isAsked ? view : `${view}，${advice}`)
  if (qimen === 'unknown' || liuren === 'unknown')
    return { level: 'unknown', advice: '只排出了一法，另一法没有' }
  if (qimen === liuren && qimen !== 'neutral')
    return {
      level: qimen,
      advice: qimen === 'ji' ? say('两法都看好', '可以着手') : say('两法都不看好', '宜缓一步'),
    }
  const isOpposite = qimen !== 'neutral' && liuren !== 'neutral'
  const advice = isOpposite
    ? '两法看法相反，不宜只凭一面决定'
    : qimen === liuren && !isAsked
      ? '两法都说有利有弊，看怎么做'
      : say('两法不完全一致', '先小步试，再看变化')
  return { level: 'neutral', advice }
}

/** A fault in one method leaves what the other one says. What the user entered wrongly is refused as a whole. */
function tryToFind<Found>(find: () => Found): Found | null {
  try {
    return find()
  } catch (error) {
    if (error instanceof Refusal) throw error
    console.error(error)
    return null
  }
}

export function sanshiAnswer(moment: MinuteDate, question: string, sunAhead = 0): SanshiAnswer {
  const { year, month, day, hour, minute } = moment
  const qimen = tryToFind(() => findInQimen(moment, question, sunAhead))
  const liuren = tryToFind(() => findInLiuren(moment, question, sunAhead))
  if (!qimen && !liuren) throw new Error('Neither method has an answer')
  const breakdown = { qimen: qimen?.verdict ?? 'unknown', liuren: liuren?.verdict ?? 'unknown' }
  const { level, advice } = weigh(breakdown, !!question.trim())
  const reasons = [qimen && `奇门${qimen.reason}`, liuren && `六壬${liuren.reason}`].filter(Boolean)
  const asked = readQuestion(question)
  const answer: SanshiAnswer = {
    meta: {
      input: { year, month, day, hour, minute },
      question,
      engines_status: { qimen: !!qimen, liuren: !!liuren },
    },
    combined_analysis: {
      // Whoever thinks of leaving would take 吉 for a yes, and the charts mean that he should stay.
      overallLevel: asked?.isAboutKeeping ? 'unknown' : level,
      overallJudgment:
        qimen?.reason === liuren?.reason
          ? `奇门、六壬都${qimen!.reason}。`
          : `${advice}。${reasons.join('，')}。`,
      breakdown: asked?.isAboutKeeping ? null : breakdown,
    },
    sanshi: { qimen: qimen?.facts ?? null, liuren: liuren?.facts ?? null },
    signals: { qimen: { signals: qimen?.signals ?? [] }, liuren: { signals: liuren?.signals ?? [] } },
    errors: { qimen: qimen ? '' : '奇门这次没有排出来', liuren: liuren ? '' : '六壬这次没有排出来' },
  }
  if (asked?.isBeyondCharts)
    return {
      ...answer,
      combined_analysis: { overallLevel: 'unknown', overallJudgment: asked.said[0], breakdown: null },
      signals: { qimen: { signals: [] }, liuren: { signals: [] } },
    }
  return answer
}
