import type { SanshiAnswer, SanshiLuck } from '../../../contracts/sanshi.ts'
import type { MinuteDate } from '../../../contracts/calendar.ts'
import { findInLiuren, findInQimen } from './signals.ts'

/** No old book weighs the two methods against each other: only where they agree, luck is told. */
function weigh(qimen: SanshiLuck, liuren: SanshiLuck): { level: SanshiLuck; advice: string } {
  if (qimen !== liuren) {
    const isOpposite = qimen !== 'neutral' && liuren !== 'neutral'
    const advice = isOpposite ? '两法看法相反，不宜只凭一面决定' : '两法不完全一致，先小步试，再看变化'
    return { level: 'neutral', advice }
  }
  const advice = { ji: '两法都看好，可以着手', xiong: '两法都不看好，宜缓一步' }[qimen as 'ji' | 'xiong']
  return { level: qimen, advice: advice ?? '两法都说有利有弊，看怎么做' }
}

export function sanshiAnswer(moment: MinuteDate, question: string): SanshiAnswer {
  const { year, month, day, hour, minute } = moment
  const [qimen, liuren] = [findInQimen(moment, question), findInLiuren(moment, question)]
  const { level, advice } = weigh(qimen.verdict, liuren.verdict)
  return {
    meta: {
      input: { year, month, day, hour, minute },
      question,
      engines_status: { qimen: true, liuren: true },
    },
    combined_analysis: {
      overallLevel: level,
      overallJudgment: `${advice}。奇门${qimen.reason}，六壬${liuren.reason}。`,
      breakdown: { qimen: qimen.verdict, liuren: liuren.verdict },
    },
    sanshi: { qimen: qimen.facts, liuren: liuren.facts },
    signals: { qimen: { signals: qimen.signals }, liuren: { signals: liuren.signals } },
    errors: { qimen: '', liuren: '' },
  }
}
