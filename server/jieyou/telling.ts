import type {
  JieyouBrief,
  JieyouLiuyaoDisplay,
  JieyouPanBundle,
  JieyouQimenPlateDisplay,
} from '../../contracts/jieyou.ts'
import { palaceOf } from '../methods/qimen/palaces.ts'
import type { ToldChart } from '../readings/order.ts'

/** What a language model is told about the charts of a question: shorter than what the board draws, and by name. */

const joined = (parts: (string | false)[]): string => parts.filter(Boolean).join(' ')

const charsOf = (stems: { char: string }[]) => stems.map(({ char }) => char).join('')

/** By palace: "符 天盘庚 天英星 地盘乙 杜门". */
const tellPlate = ({ palaces }: JieyouQimenPlateDisplay): Record<string, string> =>
  Object.fromEntries(
    palaces.map(({ id, god, star, door, stemSkyList, stemEarthList, showKongWang, menpo }) => [
      palaceOf(id).name,
      joined([
        god,
        stemSkyList.length > 0 && `天盘${charsOf(stemSkyList)}`,
        star && `天${star}星`,
        `地盘${charsOf(stemEarthList)}`,
        door && `${door}门`,
        showKongWang && '空亡',
        menpo && '门迫',
      ]),
    ]),
  )

const tellLine = (line: JieyouLiuyaoDisplay['yaoDisplay'][number]): string =>
  joined([
    `${line.label} ${line.liuQin}${line.tianGan}${line.diZhi}`,
    line.shiYing,
    line.isKong && '旬空',
    line.hasDong && `发动，化${line.bianLiuQin}${line.bianTianGan}${line.bianDiZhi}`,
    line.fuShen && `伏${line.fuShenLiuQin}${line.fuShenGanZhi}`,
  ])

/**
 * The profile is that of the account. Whoever asks as the other sex asks for somebody else, or on somebody else's
 * phone: a stranger's birth says nothing of the question.
 */
function tellNatal({ gender, mingli, display }: JieyouPanBundle): ToldChart[] {
  if (!mingli?.bazi || mingli.gender !== gender) return []
  const pillars = display!.baziCols.map(
    ({ label, gan, zhi, shiShen }) => `${label}${gan}${zhi}（${shiShen}）`,
  )
  const palaces = mingli.ziwei?.astrolabe.palaces.map(({ name, majorStars }) => [
    name,
    majorStars.map((star) => star.name + (star.mutagen && `化${star.mutagen}`)).join(' '),
  ])
  return [
    {
      name: '问事人的命盘，只作参照',
      brief: `${mingli.gender}，${pillars.join(' ')}`,
      pan: palaces && { 紫微: Object.fromEntries(palaces) },
    },
  ]
}

export function tellCharts(bundle: JieyouPanBundle, briefs: readonly JieyouBrief[]): ToldChart[] {
  const { pans, display, liuyaoDisplay } = bundle
  const told: Record<string, unknown> = {
    ...pans,
    qimen: display?.qimen && { ...pans.qimen?.info, 九宫: tellPlate(display.qimen) },
    liuyao: {
      ...pans.liuyao?.paiPan,
      ...(liuyaoDisplay && { ...liuyaoDisplay, yaoDisplay: liuyaoDisplay.yaoDisplay.map(tellLine) }),
    },
  }
  const charts = briefs
    .filter(({ ok }) => ok)
    .map(({ key, name, brief, verdict = '' }) => ({
      name,
      // The sum of all charts counts each by this word.
      brief: brief.startsWith(verdict) ? brief : `${verdict}。${brief}`,
      pan: told[key],
    }))
  return [...charts, ...tellNatal(bundle)]
}
