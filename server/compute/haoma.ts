import type { HaomaGuide, HaomaResult, NumberCarrier } from '../../contracts/naming/numbers.ts'
import { badField, type Compute } from '../frame/call.ts'
import { numberGuide } from '../methods/numbers/guide.ts'
import { readNumber } from '../methods/numbers/reading.ts'
import { carrierWords } from '../methods/numbers/words.ts'

/** 号码吉凶: the reading of a number, or the guide to choosing one. */
export const compute: Compute = ({ phoneNo, carrier = 'phone' }): HaomaResult | HaomaGuide => {
  if (carrier === 'guide') return numberGuide
  if (!Object.hasOwn(carrierWords, String(carrier))) throw badField('号码类型')
  if (typeof phoneNo !== 'string' || phoneNo.length > 40) throw badField('号码')
  return readNumber(phoneNo, carrier as NumberCarrier)
}
