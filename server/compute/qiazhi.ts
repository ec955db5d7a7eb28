import type { QiazhiAnswers } from '../../contracts/qiazhi.ts'
import type { JsonRecord } from '../../contracts/read.ts'
import type { Sparse } from '../../contracts/shape.ts'
import { branches } from '../calendar/ganzhi.ts'
import { actionIn, badField, type Compute } from '../frame/call.ts'
import { castFourTimes, castLifePalace } from '../methods/qiazhi/life-palace.ts'
import { readPalmMoment } from '../methods/qiazhi/moment.ts'
import { fortuneLevels, palacesFrom } from '../methods/qiazhi/palm.ts'
import { castSmallSixRen } from '../methods/qiazhi/small-six-ren.ts'

type Actions = { [Action in keyof QiazhiAnswers]: (input: JsonRecord) => Sparse<QiazhiAnswers[Action]> }

const actions: Actions = {
  meta: () => ({ fortuneLevel: fortuneLevels() }),
  minggong: (input) => castLifePalace(readPalmMoment(input)),
  sishi: (input) => castFourTimes(readPalmMoment(input), input.gender !== 'female'),
  xiaoliuren(input) {
    const { lunar, hour } = readPalmMoment(input)
    const cast = castSmallSixRen(lunar, hour)
    return {
      ok: true,
      hourShiChen: cast.hourNumber,
      hourName: cast.hourName,
      bodyPalaceName: cast.body,
      bodyDuanyu: cast.verdict,
      rijiashiDuanyu: cast.course,
      liushenDuanyu: cast.spirit,
      liuqinDuanyu: cast.relatives,
      dayPalaceName: cast.day,
      daochuanKeshi: { monthGong: cast.month, dayGong: cast.day, hourGong: cast.body },
      enrichment: {},
      gongwei: cast.palaces,
    }
  },
  palaces({ baseName }) {
    if (typeof baseName !== 'string' || !branches.includes(baseName)) throw badField('宫位')
    return { palaces: palacesFrom(baseName) }
  },
}

/** 掐指速占. */
export const compute: Compute = (input) => actions[actionIn(input, actions)](input)
