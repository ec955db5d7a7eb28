import type { Care } from '../../contracts/care.ts'
import type { Compute } from '../frame/call.ts'
import { careFor } from '../questions/care.ts'
import { readQuestion } from '../questions/question.ts'

/** For the lots, whose texts were written without the question. It is read, and kept nowhere. */
export const compute: Compute = ({ question }): Care => {
  const typed = typeof question === 'string' ? question : ''
  const care = careFor(typed)
  if (care) return { ...care, help: '' }
  // Everyday advice that suits any chart, such as which office to ask, takes nobody's lot away.
  const read = readQuestion(typed)
  const help = read?.help || (read?.isBeyondCharts ? read.said[0] : '')
  return { said: '', numbers: [], mayKeepCase: false, help }
}
