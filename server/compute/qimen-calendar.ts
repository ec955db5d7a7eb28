import type { ReverseLookupMatch } from '../../contracts/calendar.ts'
import type { QimenDateHeader } from '../../contracts/qimen/layers.ts'
import { reverseLookup } from '../calendar/reverse-lookup.ts'
import { Refusal, type Compute } from '../frame/call.ts'
import { dateHeader } from '../methods/qimen/around.ts'

/** The date line of a chart, and the moments that carry four pillars. */
export const compute: Compute = (
  input,
): QimenDateHeader | { action: 'reverse'; results: ReverseLookupMatch[] } => {
  if (input.action === 'header') return dateHeader(input)
  if (input.action === 'reverse') return { action: 'reverse', results: reverseLookup(input) }
  throw new Refusal('未知的日期查询')
}
