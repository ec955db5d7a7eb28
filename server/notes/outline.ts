import type { NoteAiSource } from '../../contracts/records/note-ai.ts'

export interface NoteQuestion {
  note: string
  question: string
  cases: NoteAiSource[]
}

const mostPoints = 8
const mostFollowUps = 3

const shortened = (text: string, length = 60) => (text.length > length ? `${text.slice(0, length)}…` : text)

const sentencesOf = (text: string) => [
  ...new Set(
    (text.match(/[^。！？!?；;\n]+[。！？!?；;]?/g) ?? []).map((sentence) => sentence.trim()).filter(Boolean),
  ),
]

const isDoubt = (sentence: string) => /[？?]$|是否|能否|能不能|要不要|该不该|会不会|吗/.test(sentence)

/**
 * With a beginning and an end: without them a note of digits alone is read anew from each of its signs to the end, for
 * minutes.
 */
const numeral =
  '(?:(?<![\\d.])\\d{1,12}(?:\\.\\d{1,4})?|(?<![零〇一二两三四五六七八九十百千半几])[零〇一二两三四五六七八九十百千半几]{1,12})'

const timeWords = new RegExp(
  `${numeral}\\s{0,3}(?:年|个?月|日|号|天|周|星期|小时|点)内?|[今明后]天|[今明后]年|[下本]周|[下本]个?月|年[底初中]|春节|` +
    '立春|雨水|惊蛰|春分|清明|谷雨|立夏|小满|芒种|夏至|小暑|大暑|立秋|处暑|白露|秋分|寒露|霜降|立冬|小雪|大雪|冬至|小寒|大寒',
  'g',
)
const amountWords = new RegExp(`${numeral}\\s{0,3}(?:万元|万|元|块|%|％|人|次|股|平米|平方)`, 'g')

/** What a note leaves open. */
const gaps: [isThere: RegExp, ask: string][] = [
  [timeWords, '没有写明时间：打算什么时候开始，什么时候回头看？'],
  [amountWords, '没有写明投入：最多愿意花多少钱或多少时间？'],
  [/成功|达到|目标|算是|标准|为准/, '没有写明标准：看到什么就算成了，看到什么就该停？'],
]

/**
 * Stands in where no language model is connected: sorts what the user wrote himself and shows what is missing. It
 * adds no judgement and says what it is.
 */
export function outlineOf({ note, question, cases }: NoteQuestion): string {
  const sentences = sentencesOf(note)
  const doubts = [...sentencesOf(question), ...sentences.filter(isDoubt)]
  const points = sentences.filter((sentence) => !isDoubt(sentence))
  const told = `${note}\n${question}`
  const figures = [...new Set([...(told.match(timeWords) ?? []), ...(told.match(amountWords) ?? [])])]
  const missing = gaps.filter(([isThere]) => told.search(isThere) < 0).map(([, ask]) => ask)
  const followUps = sentences
    .map((sentence) => `「${shortened(sentence.replace(/[。！？!?；;]$/, ''), 30)}」最先能从哪里验证？`)
    .filter((followUp) => !question.includes(followUp))
    .slice(0, mostFollowUps)
  const sections: [title: string, lines: string[]][] = [
    ['你写下的要点', points.slice(0, mostPoints).map((point) => shortened(point))],
    ['还没有答案的问题', doubts.slice(0, mostPoints).map((doubt) => shortened(doubt))],
    ['提到的时间和数量', figures],
    ['还缺什么', missing],
    [
      '相近的案例',
      cases.map(({ name, lessons }) => [name, ...lessons].map((line) => shortened(line)).join('；')),
    ],
    ['建议追问', followUps],
  ]
  return [
    '未接入 AI 模型。以下由规则从你的笔记、问题和案例中整理，不含分析和判断。',
    ...sections
      .filter(([, lines]) => lines.length)
      .map(([title, lines]) => `## ${title}\n${lines.map((line) => `- ${line}`).join('\n')}`),
  ].join('\n\n')
}
