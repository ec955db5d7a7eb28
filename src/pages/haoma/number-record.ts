import type { HaomaResult, NumberRequest } from '@contracts/naming/numbers'
import type { JsonRecord } from '@contracts/read'
import type { HistoryRecord } from '@/utils/records/history-storage'

/**
 * Numbers are pasted in groups, "6222 0212 3456 7890 123": the blanks must not use up the length, or the end is lost,
 * and the end weighs most.
 */
const digitsOf = (typed: string) => typed.normalize('NFKC').replace(/\D/g, '')

export const cleanCardNumber = (typed: string): string => digitsOf(typed).slice(0, 19)

/** Without 86 before a mobile number: everybody has it. */
export const cleanPhoneNumber = (typed: string): string =>
  digitsOf(typed)
    .replace(/^86(?=1\d{10})/, '')
    .slice(0, 15)

/** How a number is named wherever it is kept or handed on: of a bank card only the end. */
export function shownNumber({ phoneNo, carrier }: NumberRequest): string {
  return carrier === 'bankCard' ? `尾号${phoneNo.replace(/\D/g, '').slice(-4)}` : phoneNo
}

const twoDigits: Intl.DateTimeFormatOptions = {
  month: '2-digit',
  day: '2-digit',
  hour: '2-digit',
  minute: '2-digit',
  // Else the first hour of a day is called 24.
  hourCycle: 'h23',
}

/** Two cards may end alike: their pairs tell them apart. */
const cardMark = ({ carrier, groups }: HaomaResult) => (carrier === 'bankCard' ? groups.join(' ') : '')

/** Equal in these it is the same number, looked at again. */
export const equalFields = ['phoneNo', 'gender', 'cardMark']

export function numberRecord(asked: NumberRequest, result: HaomaResult, now = new Date()): HistoryRecord {
  const stars = Object.entries(result.groupsShenCnt).sort(([, one], [, other]) => other - one)
  return {
    id: now.getTime(),
    createTime: now.toISOString(),
    phoneNo: shownNumber(asked),
    gender: asked.gender,
    cardMark: cardMark(result),
    time: now.toLocaleString('zh-CN', twoDigits),
    shuliLuck: result.shuli?.data?.luck ?? '',
    mainFields: stars
      .slice(0, 3)
      .map(([star, count]) => `${star}×${count}`)
      .join(' '),
    resultCache: result,
  }
}

export const isRecordOf = (record: HistoryRecord, asked: NumberRequest, result: HaomaResult): boolean =>
  record.phoneNo === asked.phoneNo &&
  record.gender === asked.gender &&
  String(record.cardMark ?? '') === cardMark(result)

/** What others may see of a reading: of a bank card nothing from which its number could be put together again. */
export function openReading(asked: NumberRequest, result: HaomaResult): JsonRecord {
  const { gender } = asked
  // The stars in their order give the digits away too: from a digit and its star follows the digit before.
  const { groups, groupsShen, groupsShenJx, levels, scoring, ...rest } = result
  const numbers =
    result.carrier === 'bankCard'
      ? { scoring: scoring && { totalScore: scoring.totalScore } }
      : { groups, groupsShen, groupsShenJx, levels, scoring }
  return { phoneNo: shownNumber(asked), gender, ...rest, ...numbers }
}

/** The same in a few words, for whoever opens a shared link. */
export function readingInWords(asked: NumberRequest, result: HaomaResult): Record<string, string> {
  const { carrierName, summary, shuli } = result
  return {
    [carrierName || '号码']: shownNumber(asked),
    ...(summary && {
      评级: `${summary.level}，${summary.totalScore} / ${summary.maxPossible}分`,
      星曜: Object.entries(result.groupsShenCnt)
        .map(([star, count]) => `${star}×${count}`)
        .join(' '),
      结尾: summary.endComment,
    }),
    ...(shuli?.data && {
      '81数理': `${shuli.number} ${shuli.data.luck} ${shuli.data.name}：${shuli.data.meaning}`,
    }),
  }
}
