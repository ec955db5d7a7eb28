import type { Answer } from '../../../../contracts/answer.ts'
import { asRecord, isRecord, listOf, text } from '../../../../contracts/read.ts'
import { genderIfTold } from '../../../../contracts/records/gender.ts'
import { pillars60 } from '../../../calendar/ganzhi.ts'
import { beijingNow, readMoment, readStandardTime, readWhole } from '../../../calendar/moment.ts'
import { badField } from '../../../frame/call.ts'
import { palaceOf } from '../palaces.ts'
import { answerQuestion, type Asking } from '../questions/answer-question.ts'
import type { TombSchool } from '../palace-marks.ts'
import { hidingStem } from '../rotating-plate.ts'
import { readPalaces, type PalaceReading, type ReadCast, type ReadPalace } from './palace-reading.ts'

interface BoardReading {
  action: 'project' | 'answer'
  /** Null without a question. */
  answer: Answer | null
  /** Of each palace, in the order in which they are sent. */
  details?: PalaceReading[]
}

/** What a board says: its answer to the question, and all that its palaces tell unless the answer alone is wanted. */
export function readBoard(input: Record<string, unknown>, school: TombSchool): BoardReading {
  const palaces = listOf(input, 'palaces', readPalace)
  // Each is compared with all others.
  if (palaces.length > 9) throw badField('宫位')
  const cast = readCast(input, school)
  // A life plate answers no question.
  const asked = cast.birth ? undefined : answerQuestion(palaces, cast, readAsking(input))
  const answer = asked?.answer ?? null
  if (input.action === 'answer') return { action: 'answer', answer }
  const home = palaces.find(({ id, earth }) => id !== 5 && earth.includes(hidingStem(cast.pillar)))
  const chiefDoor = home && palaceOf(home.id).door
  return { action: 'project', answer, details: readPalaces(palaces, { ...cast, chiefDoor }, asked) }
}

function readCast(input: Record<string, unknown>, school: TombSchool): ReadCast {
  const info = isRecord(input.chartInfo) ? input.chartInfo : {}
  const pillar = (name: string) => {
    const read = text(info, `${name}Gan`, '') + text(info, `${name}Zhi`, '')
    if (!pillars60.includes(read)) throw badField('四柱')
    return read
  }
  const hour = pillar('hour')
  return {
    year: pillar('year'),
    month: pillar('month'),
    day: pillar('day'),
    hour,
    standard: isRecord(input.moment) ? readStandardTime(input.moment, input.moment.sunAhead) : undefined,
    pillar: info.keGan ? pillar('ke') : hour,
    school,
    birth: input.contextKind === 'ming' ? readMoment(input.moment, '出生时间') : undefined,
  }
}

const readAsking = (input: Record<string, unknown>): Asking => ({
  question: text(input, 'matter', ''),
  isWoman: genderIfTold(input.gender) === '女',
  moment: isRecord(input.moment) ? readMoment(input.moment, '起局时间') : beijingNow(),
  birthStem: stemOfBirth(text(input, 'birthYearGanzhi', '')),
})

const stemOfBirth = (pillar: string) => (pillars60.includes(pillar) ? pillar[0] : undefined)

/** 飞盘 has a door of the centre, and in 阳遁 three gods of its own. */
const signs = { star: '蓬芮冲辅禽心柱任英', door: '休生伤杜景死惊开中', god: '符蛇阴合虎玄地天勾常朱' }
const stems = /^[乙丙丁戊己庚辛壬癸]{0,2}$/

function readPalace(value: unknown): ReadPalace {
  const raw = asRecord(value)
  const sign = (name: keyof typeof signs) => {
    // The centre has none. 禽 may stand beside the star of its host: 芮禽.
    const read = text(raw, name, '').replace(/(?<=.)禽$/, '')
    if (read.length > 1 || !signs[name].includes(read)) throw badField('盘面')
    return read
  }
  const stemsOf = (name: string) => {
    const read = text(raw, name, '')
    if (!stems.test(read)) throw badField('盘面')
    return read
  }
  return {
    id: readWhole(raw.id, '宫位', 1, 9),
    star: sign('star'),
    door: sign('door'),
    god: sign('god'),
    heaven: stemsOf('stemSky'),
    earth: stemsOf('stemEarth'),
  }
}
