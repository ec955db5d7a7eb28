import type {
  JieyouBrief,
  JieyouCastRequest,
  JieyouLiuyaoDisplay,
  JieyouPanBundle,
  JieyouPanDisplay,
  JieyouPans,
} from '../../contracts/jieyou.ts'
import { jieyouDisplayVersion } from '../../contracts/jieyou.ts'
import { isoDate, twoDigits, type Moment } from '../calendar/moment.ts'
import { fourPillars } from '../calendar/pillars.ts'
import { castCharts } from './charts.ts'
import { castNatal, type Person } from './natal.ts'
import { signsOf } from './qimen-plate.ts'

export interface JieyouCast {
  briefs: JieyouBrief[]
  bundle: JieyouPanBundle
}

/**
 * All charts of one question, cast for the same minute, each as its method's own page casts it without further
 * settings. `person` is null when the asker's profile doesn't tell enough.
 */
export function castQuestion(
  { question, gender, ziweiOptions }: JieyouCastRequest,
  moment: Moment,
  person: Person | null,
): JieyouCast {
  const { charts, briefs } = castCharts({ moment, question, isMale: gender === '男' })
  const natal = person && castNatal(person, moment, ziweiOptions)
  const pan = <Key extends keyof JieyouPans>(key: Key) => (charts.get(key)?.pan ?? null) as JieyouPans[Key]
  const display = <Display>(key: keyof JieyouPans) => (charts.get(key)?.display ?? null) as Display | null
  return {
    briefs,
    bundle: {
      question,
      gender,
      castTime: `${isoDate(moment)}T${twoDigits(moment.hour)}:${twoDigits(moment.minute)}`,
      zoneAhead: moment.sunAhead ?? 0,
      ganzhi: signsOf(fourPillars(moment)),
      pans: {
        qimen: pan('qimen'),
        liuyao: pan('liuyao'),
        liuren: pan('liuren'),
        jinkou: pan('jinkou'),
        qiazhi: pan('qiazhi'),
        zhuge: pan('zhuge'),
      },
      natalQimen: natal?.natalQimen ?? null,
      mingli: natal?.mingli ?? null,
      display: {
        version: jieyouDisplayVersion,
        errors: [],
        baziCols: natal?.baziCols ?? [],
        qimen: display<JieyouPanDisplay['qimen']>('qimen'),
        natal: natal?.plate ?? null,
        jinkou: display<JieyouPanDisplay['jinkou']>('jinkou'),
      },
      liuyaoDisplay: display<JieyouLiuyaoDisplay>('liuyao'),
    },
  }
}
