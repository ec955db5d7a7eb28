import type { Line } from '../../../../classics/listener.ts'

/** Behind a bar stands what a small child hears in its place. */
export function lineOf(told: string): Line {
  const [text, child] = told.split(' | ') as [string, string?]
  return child ? { text, child, youth: text } : text
}

/** A table of one line each. */
export const lines = (table: string): Line[] => table.trim().split('\n').map(lineOf)
