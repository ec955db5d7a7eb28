import type { Care } from '../../contracts/care.ts'
import type { Compute } from '../frame/call.ts'
import { readQuestion } from '../questions/question.ts'

/** For the lots, whose texts were written without the question. It is read, and kept nowhere. */
export const compute: Compute = ({ question }): Care => {
  const read = readQuestion(typeof question === 'string' ? question : '')
  if (read?.care?.isSure) return { said: read.said[0], help: '' }
  // Everyday advice that suits any chart, such as which office to ask, takes nobody's lot away.
  return { said: '', help: read?.help || (read?.isBeyondCharts ? read.said[0] : '') }
}
