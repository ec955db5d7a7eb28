import type { Care } from '../../contracts/care.ts'
import type { Compute } from '../frame/call.ts'
import { careFor } from '../questions/care.ts'

/** For the frame around every page. The question is read, and kept nowhere. */
export const compute: Compute = ({ question }): Care =>
  careFor(typeof question === 'string' ? question : '') ?? { said: '', numbers: [], mayKeepCase: false }
