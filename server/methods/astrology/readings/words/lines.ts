import type { Line } from '../../../../classics/listener.ts'

/** Behind a bar stands what a small child hears in its place, and behind another what the old do. */
export function lineOf(told: string): Line {
  const [text, child, late] = told.split(' | ') as [string, string?, string?]
  return child || late ? { text, ...(child && { child, youth: text }), ...(late && { late }) } : text
}

/** A table of one line each. */
export const lines = (table: string): Line[] => table.trim().split('\n').map(lineOf)
