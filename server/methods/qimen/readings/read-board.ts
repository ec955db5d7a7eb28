import { asRecord, isRecord, listOf, text } from '../../../../contracts/read.ts'
import { pillars60 } from '../../../calendar/ganzhi.ts'
import { readMoment, readStandardTime, readWhole } from '../../../calendar/moment.ts'
import { badField } from '../../../frame/call.ts'
import { palaceOf } from '../palaces.ts'
import type { TombSchool } from '../palace-marks.ts'
import { hidingStem } from '../rotating-plate.ts'
import { readPalaces, type PalaceReading, type ReadCast, type ReadPalace } from './palace-reading.ts'

/** What each palace of a board says, in the order in which they are sent. */
export function readBoard(
  input: Record<string, unknown>,
  school: TombSchool,
): { action: 'project'; details: PalaceReading[] } {
  const palaces = listOf(input, 'palaces', readPalace)
  // Each is compared with all others.
  if (palaces.length > 9) throw badField('宫位')
  const cast = readCast(input, school)
  const home = palaces.find(({ id, earth }) => id !== 5 && earth.includes(hidingStem(cast.pillar)))
  const chiefDoor = home && palaceOf(home.id).door
  return { action: 'project', details: readPalaces(palaces, { ...cast, chiefDoor }) }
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
    ...{ year: pillar('year'), month: pillar('month'), day: pillar('day'), hour },
    standard: isRecord(input.moment) ? readStandardTime(input.moment, input.moment.sunAhead) : undefined,
    pillar: info.keGan ? pillar('ke') : hour,
    school,
    question: text(input, 'matter', ''),
    birth: input.contextKind === 'ming' ? readMoment(input.moment, '出生时间') : undefined,
  }
}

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
    ...{ star: sign('star'), door: sign('door'), god: sign('god') },
    ...{ heaven: stemsOf('stemSky'), earth: stemsOf('stemEarth') },
  }
}
