// @vitest-environment node
import { afterAll, beforeAll, describe, onTestFinished, test, vi } from 'vitest'
import { startApiServer } from '../../../tests/support/api-server'
import { casting } from '../../../tests/support/casting'
import { startOwnTime } from '../../../tests/support/own-time'
import { noteTaking } from '../../../tests/support/note-taking'
import { liveThrough, newBrowser, newDevice, type Device } from '../../../tests/support/two-devices'

let devices: Device[]
let tabs: Device[]
let copies: Device[]
let endTime: () => void

beforeAll(async () => {
  endTime = startOwnTime()
  for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
  devices = [await newDevice(), await newDevice(), await newDevice()]
  const browser = newBrowser()
  tabs = [await newDevice(browser), await newDevice(browser)]
  copies = [await newDevice(), await newDevice()]
}, 120_000)
afterAll(() => endTime())

// SEEDS=1000 npm test … tries more series, SEED=17 repeats one, and both begin with that one.
const { SEED, SEEDS = SEED ? 1 : 3 } = process.env
const seeds = Array.from({ length: Number(SEEDS) }, (_, at) => Number(SEED ?? 1) + at)
// In each of these something was lost, doubled or back once.
const mended = [
  // A cast became two: on a full disk one tab knew it without knowing that the server has it, or worked on it while the
  // other deleted it there.
  61048,
  62233, 41100666,
  // One tab deleted a cast again while the other heard that the server had it, and it was back.
  174000055,
  // Two tabs wrote on one note, and only the text of one was kept.
  52300035,
  // A full phone had no room to note what it has in common with the server, but for having fetched all.
  98300248,
  // One tab got a cast from the server that the other had sent and not noted.
  101300323,
  // Another phone had cast in the same moment, and one tab hadn't heard that its own cast got another number.
  58000035,
  // Two cast in the same moment, and a tab of a full phone took its own cast for the other one, which it was fetching.
  174000549,
  // The server was put back twice in a row, and what one phone had said to the AI was lost to what the other said later.
  400067,
  // Put back twice, it took a deletion for older than what the copy had.
  131000591,
  // It had taken notes in between, and no phone sent them again.
  201000560,
  // The same with casts.
  300212, 700058,
  // Its clock was behind, and what a phone had told it again passed for older than it was.
  700115,
  // It heard of a cast first from a phone that had only worked on it.
  73200359, 73200326, 81000092,
  // It heard of a note first from a tab that had deleted it for good, though the other had written on it since.
  73200344,
  // It heard of a note first from a phone that had only pinned what a tab had deleted.
  81000002, 101300456,
  // It heard again of a note that its own phone had deleted for good.
  121000397,
  // It heard that a cast was deleted, and then got that cast from a tab of a full phone, or the other way round from one
  // whose answer got lost.
  73200275,
  94300286,
  // It heard again of a deletion from before, after another phone had sent that very cast.
  96300413,
  // It heard that a cast was deleted from its own phone, which still called it by a text.
  94400039,
  // It took what was said to the AI since for known to a phone that had heard of later revisions before.
  99300296,
  // An account knew less than the copy had of others, and was told for ever that the server had been put back.
  111300116,
  // It gave a cast revisions that were older than what it had lost, since its clock was behind.
  94600226,
  // It had lost a note, and then the account was joined to another one.
  93400202,
  // It heard of a cast's newest words first, and then of those that they had replaced, from a phone whose answer got lost.
  141000101,
  // It heard of newer words after it had heard from a phone that only had the old ones.
  94100153, 95100071,
  // Its clock had been ahead, and what it took after it was put back got lower revisions than what that had replaced.
  152000306,
]
if (!SEED && !process.env.SEEDS) seeds.push(...mended)

const phones: [name: string, devices: () => Device[], conditions: Parameters<typeof liveThrough>[4]][] = [
  ['three phones', () => devices, {}],
  ['a phone and two tabs of one browser', () => [devices[0]!, ...tabs], {}],
  ['three phones with two accounts that are joined', () => devices, { areJoined: true }],
  [
    'three phones, one of them with two tabs, and joined accounts',
    () => [devices[0]!, devices[1]!, ...tabs],
    { areJoined: true },
  ],
  ['a phone and another that was set up from a copy of it', () => copies, { areCopies: true }],
]

describe.each(phones)('%s', (_name, chosen, conditions) => {
  test.each(seeds)(
    'end up with what their user wrote, and so does the server, series %i',
    async (seed) => {
      const server = await startApiServer()
      onTestFinished(server.close)
      // The server can't tell a copy of a phone by its notes.
      const lives = conditions?.areCopies ? [casting(server)] : [casting(server), noteTaking(server)]
      await liveThrough(seed, server, chosen(), lives, conditions)
    },
    60_000,
  )
})
