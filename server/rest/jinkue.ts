import type { JinkueAssistItem, JinkueDunfaAssist } from '../../contracts/jinkue.ts'
import { chart } from '../frame/call.ts'
import { directionsOf } from '../methods/jinkue/directions.ts'
import { readShownReading } from '../methods/jinkue/page.ts'

export const routes = [
  chart('POST', '/paipan/jinkue-practical-assist', ({ body }) => ({ jieshuoData: readShownReading(body) })),
  chart('POST', '/paipan/jinkue-fangwei-fengshui', ({ body }) => directionsOf(body)),
  // The reading says all that the rules give. Nothing is known beyond it, and no verdicts of a book on the lessons of
  // the step methods: both lists stay empty, which the page takes for a whole answer.
  chart('POST', '/paipan/jinkue-fengshui-assist', (): { items: JinkueAssistItem[] } => ({ items: [] })),
  chart('POST', '/paipan/jinkue-dunfa-assist', (): JinkueDunfaAssist => ({ matchedDuanyu: [], extra: {} })),
]
