import type { Compute } from '../frame/call.ts'
import { palaceSurface } from '../methods/qimen/around.ts'

/** The marks of a board's palaces. */
export const compute: Compute = palaceSurface
