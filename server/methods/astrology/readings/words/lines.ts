import { lineOf, type Line } from '../../../../classics/listener.ts'

/** A table of one line each. */
export const lines = (table: string): Line[] =>
  table
    .trim()
    .split('\n')
    .map((each) => lineOf(each))
