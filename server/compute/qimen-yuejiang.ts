import type { Compute } from '../frame/call.ts'
import { generalsAround } from '../methods/qimen/around.ts'

/** 月将 and 建除 around a chart. */
export const compute: Compute = generalsAround
