import { isRecord, type JsonRecord } from '../../../contracts/read.ts'
import { keLabels, type TiebanCalibrationView } from '../../../contracts/tieban.ts'
import { branches } from '../../calendar/ganzhi.ts'
import { animalOf } from '../naming/zodiac.ts'
import { readBirth } from './birth.ts'

/**
 * The 刻 of a birth. How the old masters settled it by the parents is in no readable book, so it is the clock's, and the
 * parents' signs can only be noted.
 */
export function tiebanGuide(ctx: JsonRecord): TiebanCalibrationView {
  const params = isRecord(ctx.rawParams) ? ctx.rawParams : {}
  const [date = '', time = ''] = String(params.birthTime ?? '').split(' ')
  const { moment, pillars } = readBirth([...date.split('-'), ...time.split(':')].map(Number), params)
  const { year, month, day, hour } = pillars
  // The double hour of 子 begins at 23:00.
  const minutes = ((moment.hour + 1) % 2) * 60 + moment.minute
  const ke = Math.floor(minutes / 15) + 1
  const label = keLabels[ke - 1]!
  const optionsFor = (chosen: unknown) =>
    branches.map((branch, at) => ({
      branch,
      zodiac: animalOf(branch),
      label: animalOf(branch),
      number: String(at + 1),
      selected: branch === chosen,
      suggested: false,
      fallbackSuggested: false,
    }))
  return {
    calibrationGuide: {
      yearBranch: year[1]!,
      yearZodiac: animalOf(year[1]!),
      birth: { timePillar: hour, baziText: [year, month, day, hour].join(' ') },
      calibration: {
        clockKe: ke,
        clockKeLabel: label,
        chosenKe: ke,
        chosenKeLabel: label,
        displayLabel: `${hour[1]}时${label}`,
        displayMethod: '按钟点；属相只作记录',
        routeMethod: '',
        changedByParentZodiac: false,
      },
      father: { options: optionsFor(params.fatherBranch) },
      mother: { options: optionsFor(params.motherBranch) },
      selectedFamilyFacts: {},
    },
    ninetySixKeResult: null,
    liuqinKeFenEntries: [],
    highlightedRange: null,
  }
}
