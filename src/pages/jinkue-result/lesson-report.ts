import {
  practicalReadingSource,
  type JinkuePositionKey,
  type JinkueReading,
  type KeshiPosition,
} from '@contracts/jinkue'
import { datesShown } from '@/utils/dates/shown-time'
import { answerWords } from '@/utils/readings/answer-words'
import { dedupedSiweiRelations, linesBeside, timingsBeside, withoutMotionLabel } from './reading-texts'

export interface ReportedLesson extends Record<JinkuePositionKey, KeshiPosition> {
  matter: string
  dateDisplay: string
  jieqiDisplay: string
  /** Four, with a blank between them. */
  pillarsText: string
  yuejiang: string
  difen: string
  difenModeText: string
  xunshou: string
  rikong: string
  sidaKongwang: string
  yongYaoSummary: string
  motionSummary: string
  jieshuoData: JinkueReading | null
}

/** The lesson and its reading as plain text, which may go to whoever asked. */
export function buildLessonReport(lesson: ReportedLesson): string {
  const lines = ['金口诀排盘导出文本', '', ...headLines(lesson)]
  const sections = [
    section('四位课式', positionLines(lesson)),
    ...(lesson.jieshuoData ? readingSections(lesson.jieshuoData) : []),
  ]
  const text = [...lines, ...sections.flat()].join('\n')
  return `${text.replace(/\n{3,}/g, '\n\n').trim()}\n`
}

const labelled = (label: string, text: string): string => (text.trim() ? `${label}：${text.trim()}` : '')

function section(title: string, lines: string[]): string[] {
  const kept = lines.map((line) => line.trim()).filter(Boolean)
  return kept.length ? ['', `【${title}】`, ...kept] : []
}

const headLines = (lesson: ReportedLesson): string[] =>
  [
    labelled('事项', lesson.matter.trim() || '未填'),
    labelled('日期', datesShown(lesson.dateDisplay)),
    labelled('节气', lesson.jieqiDisplay),
    labelled('四柱', lesson.pillarsText),
    labelled('月将', lesson.yuejiang),
    labelled('地分', lesson.difen && `${lesson.difen}（${lesson.difenModeText}）`),
    labelled('旬首', lesson.xunshou),
    labelled('日空', lesson.rikong),
    labelled('四大空亡', lesson.sidaKongwang),
    labelled('用爻', lesson.yongYaoSummary),
    labelled('动象', withoutMotionLabel(lesson.motionSummary)),
  ].filter(Boolean)

function positionLines({ renyuan, guishen, jiangshen, difenDisplay }: ReportedLesson): string[] {
  const rows: [string, KeshiPosition][] = [
    ['干', renyuan],
    ['神', guishen],
    ['将', jiangshen],
    ['方', difenDisplay],
  ]
  return rows.map(([label, position]) => {
    const { gan, zhi, name, wuxing, wuxingStatusInner, wuxingStatusOuter } = position
    const inner = wuxingStatusInner && ` 课内${wuxingStatusInner}`
    const outer = wuxingStatusOuter && `·课外${wuxingStatusOuter}`
    return [
      `${label}：${gan}${zhi}${name && `（${name}）`}`,
      wuxing + inner + outer,
      labelled('动象', position.motionTagsArr.join('、')),
      labelled('神煞', position.shensha.join('、')),
    ]
      .filter(Boolean)
      .join('  ')
  })
}

/** A conclusion without one of these is a description, and must not pass for a verdict. */
const verdictWords = /本课以|主断|主应期|事可成|事缓|事不成|应期/

function readingSections(reading: JinkueReading): string[][] {
  const { ironVerdict, primaryGejuItems, combinedSections } = reading
  const conclusion = reading.conclusionText.trim()
  const isPractical = reading.source === practicalReadingSource || primaryGejuItems.length > 0
  const hasVerdict = isPractical && verdictWords.test(conclusion)
  const primary = new Set(primaryGejuItems.map(({ label }) => label))
  const timings = timingsBeside(reading.yingqiItems, `${reading.motionSummary}\n${conclusion}`)
  return [
    section('所断', reading.answer ? [answerWords(reading.answer)] : []),
    section('铁口直断', ironLines(ironVerdict)),
    section('参考解读（专业断课）', [
      labelled('课体', reading.keTi),
      labelled('界定范围', reading.fandingFanwei),
      hasVerdict ? `综断：${conclusion}` : '',
      ...linesBeside(reading),
    ]),
    section('四位生克', [
      ironVerdict ? '（以下为分位取象，成败结论以铁口直断为准）' : '',
      ...dedupedSiweiRelations(reading).map(({ rel, duanyu }) => itemLine(rel, duanyu)),
    ]),
    section('应期法', [
      timings.length && (ironVerdict || hasVerdict) ? '（下列为各法参考，主应期以铁口直断与综断为准）' : '',
      ...timings.map(({ method, result, note }) => itemLine(method, result, note)),
    ]),
    section(
      '主次格局断语',
      primaryGejuItems.map(({ label, text }) => itemLine(label, text)),
    ),
    section(
      '断语参考',
      combinedSections
        .filter(({ label }) => !primary.has(label))
        .map(({ label, text }) => itemLine(label, text)),
    ),
  ]
}

function itemLine(head: string, body: string, note = ''): string {
  const label = head.trim() && `${head.trim()}：`
  return `${label}${body.trim()}${note.trim() && `（${note.trim()}）`}`
}

function ironLines(verdict: JinkueReading['ironVerdict']): string[] {
  if (!verdict) return []
  const { headline, gate, steps, cautions, remedy } = verdict
  return [
    labelled('结论', headline),
    ...gate.map(({ flag, basis, verdict }) => `【${flag || '前置闸门'}】据：${basis}｜断：${verdict}`),
    ...steps.map(({ no, step, basis, verdict }) => `${no} ${step}：据：${basis}｜断：${verdict}`),
    ...cautions.map((caution) => `须留口：${caution}`),
    ...remedy.map((change) => `可调整：${change}`),
  ]
}
