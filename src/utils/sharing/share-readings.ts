import type { Answer } from '@contracts/answer'
import type { JsonRecord } from '@contracts/read'
import { words as wordsOf } from '@contracts/shape'

/** What a visitor reads below a shared chart. The first three are open to him, the others are read in the app. */
export interface SharedReading {
  label: string
  content: string
}

/** Label and text; a passage that says nothing is left out. */
type Passage = readonly [label: string, text: string | undefined]

/**
 * For `interpretations` in what a page shares: the answer to the question first, since that is why people share a chart,
 * and then the passages of its reading.
 */
export function readingsToShare(
  answer: Answer | null | undefined,
  ...passages: readonly Passage[]
): SharedReading[] {
  const told = answer && [answer.verdict, ...answer.reasons, answer.time && `时间：${answer.time}`]
  return [['结论', told?.filter(Boolean).join('\n')] as const, ...passages].flatMap(([label, text]) =>
    text?.trim() ? { label, content: text.trim() } : [],
  )
}

/** For a chart that is told in words, label by label: those that read it leave its rows and stand below them. */
export function withReadings(words: JsonRecord, ...labels: string[]): JsonRecord {
  const facts = Object.entries(words).filter(([label]) => !labels.includes(label))
  const passages = labels.map((label) => [label, wordsOf(words[label])] as const)
  return { ...Object.fromEntries(facts), interpretations: readingsToShare(null, ...passages) }
}
