import { asRecord, listOf, text } from '../../contracts/read.ts'
import { readAnswer } from '../../contracts/answer.ts'
import { sayingsBeside } from '../classics/beside-answer.ts'
import { readWhole } from '../calendar/moment.ts'
import { chart, PlainAnswer } from '../frame/call.ts'
import { doorSayings } from '../methods/qimen/readings/door-sayings.ts'
import { palaceOf } from '../methods/qimen/palaces.ts'

/** 八门克应 of a whole board. */
function sayingsOf(body: Record<string, unknown>) {
  const answer = readAnswer(body.answer)
  const palaces = listOf(body, 'palaces', (value) => {
    const palace = asRecord(value)
    const id = readWhole(palace.id, '宫位', 1, 9)
    const said = doorSayings(text(palace, 'door', ''), palaceOf(id).door, text(palace, 'stemEarth', ''))
    return { id, items: sayingsBeside(said, answer) }
  }).filter(({ items }) => items.length)
  return { palaces, count: palaces.reduce((sum, { items }) => sum + items.length, 0) }
}

export const routes = [
  chart(
    'POST',
    '/paipan/qimen-keying-duanyu',
    ({ body }) => new PlainAnswer({ success: true, data: sayingsOf(body) }),
  ),
  // No book tells of 三位生克.
  chart(
    'POST',
    '/paipan/qimen-sanwei-shengke',
    () => new PlainAnswer({ success: true, data: { palaces: [], count: 0 } }),
  ),
]
