import { aiMark } from '../../contracts/ai-mark.ts'
import type { NoteAiTask } from '../../contracts/records/note-ai.ts'
import type { ServerNote } from '../../contracts/records/notes.ts'
import { createPdf, type PdfBlock } from '../pdf/document.ts'
import { answerBlocks } from '../pdf/answer-blocks.ts'

export interface ReportedNote {
  note: ServerNote
  answers: NoteAiTask[]
}

const timeText = (time: number) =>
  new Date(time).toLocaleString('zh-CN', { timeZone: 'Asia/Shanghai', dateStyle: 'long', timeStyle: 'short' })

/** Notes on paper, each with what was asked and said about it, if that is wanted. */
export function notesReport(
  notes: readonly ReportedNote[],
  madeAt: number,
  pause?: () => Promise<void>,
): Promise<Buffer> {
  const title = '灵感备忘'
  const blocks: PdfBlock[] = [
    { text: title, size: 20, bold: true },
    { text: `共 ${notes.length} 条 · 导出于 ${timeText(madeAt)}`, size: 9, colour: 'grey' },
    ...notes.flatMap(blocksOf),
  ]
  return createPdf(title, blocks, pause)
}

function blocksOf({ note, answers }: ReportedNote): PdfBlock[] {
  const about = [
    `写于 ${timeText(note.createdAt)}`,
    note.updatedAt !== note.createdAt && `更新于 ${timeText(note.updatedAt)}`,
  ]
  return [
    {
      text: about.filter(Boolean).join(' · '),
      size: 8.5,
      colour: 'gold',
      before: 20,
      rule: true,
      isHeading: true,
    },
    { text: note.content, before: 2 },
    ...answers.flatMap(taskBlocks),
  ]
}

function taskBlocks({ question, response, madeBy, createdAt }: NoteAiTask): PdfBlock[] {
  const label = madeBy === 'rules' ? '规则提纲，未经 AI 分析' : `AI 拓展，${aiMark}`
  return [
    {
      text: `${label} · ${timeText(createdAt)}`,
      size: 8.5,
      colour: 'grey',
      before: 12,
      indent: 14,
      isHeading: true,
    },
    ...(question ? [{ text: `问：${question}`, size: 9.5, bold: true, indent: 14 }] : []),
    ...answerBlocks(response, 14),
  ]
}
