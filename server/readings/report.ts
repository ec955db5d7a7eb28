import { aiMark } from '../../contracts/ai-mark.ts'
import type { AiRecord } from '../../contracts/ai-record.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { countTry } from '../frame/tries.ts'
import { createQueue } from '../frame/turns.ts'
import { answerBlocks } from '../pdf/answer-blocks.ts'
import { createPdf, type PdfBlock } from '../pdf/document.ts'
import { aiRecordsOf } from './ai-records.ts'

const timeText = (time: number | string) =>
  new Date(time).toLocaleString('zh-CN', { timeZone: 'Asia/Shanghai', dateStyle: 'long', timeStyle: 'short' })

const chartName = ({ pan_data, pan_type }: AiRecord): string =>
  pan_type === 'notes' ? '灵感备忘' : pan_type === 'jieyou' ? '解忧' : String(pan_data?.typeName || '排盘')

function blocksOf(reading: AiRecord): PdfBlock[] {
  const { question, ai_response, created_at } = reading
  return [
    {
      text: `${chartName(reading)} · ${timeText(created_at)}`,
      size: 8.5,
      colour: 'gold',
      before: 20,
      rule: true,
      isHeading: true,
    },
    { text: `问：${question || '请对本次排盘进行全面分析'}`, bold: true, before: 2 },
    ...answerBlocks(ai_response),
  ]
}

/** Of all answers together. Whoever has more gets the newest. */
const mostLetters = 3_000_000

/** A report takes memory while it is made. */
const oneAtATime = createQueue()

/** All readings of a person on paper. */
export async function exportReadings(call: Call): Promise<Response> {
  const records = aiRecordsOf(call.db, call.user().id)
  const count = records.count()
  if (!count) throw new Refusal('没有可导出的 AI 解析记录', 404)
  countTry(
    call,
    [{ subject: `reading exports of ${call.client}`, most: 60, withinMinutes: 60 }],
    '导出过于频繁，请稍后再试',
  )
  const report = await oneAtATime(call.client, async () => {
    const readings = await records.newest(mostLetters, call.pause)
    const title = 'AI解析记录'
    const part = readings.length < count ? `最近 ${readings.length} 条，共 ${count} 条` : `共 ${count} 条`
    return createPdf(
      title,
      [
        { text: title, size: 20, bold: true },
        { text: `${part} · 导出于 ${timeText(call.now())}`, size: 9, colour: 'grey' },
        { text: aiMark, size: 9, colour: 'grey' },
        ...readings.flatMap(blocksOf),
      ],
      call.pause,
    )
  })
  return new Response(new Uint8Array(report), {
    headers: {
      'Content-Type': 'application/pdf',
      'Content-Disposition': 'attachment; filename="readings.pdf"',
    },
  })
}
