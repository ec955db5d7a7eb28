import type {
  QimenAnswerInfo,
  QimenAnswerPalace,
  QimenChartAnswer,
  QimenFlyingStar,
  QimenGrowthStages,
} from '@contracts/qimen/chart'
import type { QimenPalaceSurface } from '@contracts/qimen/layers'

/** A Qimen chart as pages hold, draw and save it, laid out from the server's answer. */

export interface QimenChartInfo extends Omit<QimenAnswerInfo, 'ganzhi' | 'xunShouStem'> {
  yearGan: string
  yearZhi: string
  monthGan: string
  monthZhi: string
  dayGan: string
  dayZhi: string
  hourGan: string
  hourZhi: string
  /** Only on a 刻盘. */
  keGan: string
  keZhi: string
  /** "甲子戊" */
  xunShouDisplay: string
  /** Digits. */
  juNum: string
  yinYangDun: string
  /** "天蓬星1宫" */
  zhiFuDisplay: string
  /** "休" */
  zhiShiDoor: string
  /**
   * "休门": the door that stands where 值使 is. On 飞盘 it may be 中, for which `zhiShi` names another, since readings
   * know eight doors only.
   */
  zhiShiDisplay: string
  kongWangDisplay: string
}

export interface QimenStemMark {
  char: string
  color: string
  /** The stem's growth stages at the branches of its palace, "养长生"; "" in the centre. */
  changSheng: string
}

export interface QimenDoorStyle {
  color: string
  fontStyle: string
}

export interface QimenPalace extends QimenAnswerPalace {
  surface: QimenPalaceSurface
  /** Hidden stems. */
  yinGan: string
  problems: QimenPalaceSurface['problems']
  showKongWang: boolean
  stemSkyList: QimenStemMark[]
  stemEarthList: QimenStemMark[]
  doorStyle: QimenDoorStyle
  hasKeZhu: boolean
  juNum: string
  yinYangDun: string
  zibaiFeixing: QimenFlyingStar | null
  /** On the traditional boards it says what stands in the palace. */
  starColor?: string
}

/** The hidden stems around the board; the lists from top to bottom. */
export interface QimenOuterLabels {
  top: string
  bottom: string
  left: string
  right: string
  leftArr: string[]
  rightArr: string[]
}

export interface QimenChartRecord {
  chartInfo: QimenChartInfo
  palaces: QimenPalace[]
  outerLabels: QimenOuterLabels
  sihai: Record<string, string>
  /** On the flying star in the centre. */
  koujue: string
  changSheng: QimenGrowthStages
}

export const emptyOuterLabels = (): QimenOuterLabels => outerLabelsOf([])

function outerLabelsOf(palaces: readonly Pick<QimenPalace, 'id' | 'yinGan'>[]): QimenOuterLabels {
  const at = (id: number) => palaces.find((palace) => palace.id === id)?.yinGan ?? ''
  return {
    top: at(9),
    bottom: at(1),
    left: '',
    right: '',
    leftArr: [4, 3, 8].map(at),
    rightArr: [2, 7, 6].map(at),
  }
}

const black = '#000000'

/** A door that presses its palace (门迫) is red and slanted. */
export const menpoTextStyle = (menpo: boolean): QimenDoorStyle =>
  menpo ? { color: 'var(--color-danger)', fontStyle: 'italic' } : { color: black, fontStyle: 'normal' }

export function layChartInfo(info: QimenAnswerInfo): QimenChartInfo {
  const { ganzhi, xunShouStem, ...rest } = info
  const [year = '', month = '', day = '', hour = '', ke = ''] = ganzhi.split(' ')
  const signs = (pillar: string) => [pillar[0] ?? '', pillar[1] ?? ''] as const
  const [[yearGan, yearZhi], [monthGan, monthZhi]] = [signs(year), signs(month)]
  const [[dayGan, dayZhi], [hourGan, hourZhi], [keGan, keZhi]] = [signs(day), signs(hour), signs(ke)]
  return {
    ...rest,
    yearGan,
    yearZhi,
    monthGan,
    monthZhi,
    dayGan,
    dayZhi,
    hourGan,
    hourZhi,
    keGan,
    keZhi,
    xunShouDisplay: (info.xunShou || info.xun || '甲子戊').slice(0, 2) + xunShouStem,
    juNum: /(\d+)局/.exec(info.ju)?.[1] ?? '1',
    yinYangDun: info.ju.includes('阳遁') ? '阳遁' : '阴遁',
    zhiFuDisplay: `天${info.zhiFu}星${info.zhiFuPalace || ''}宫`,
    zhiShiDoor: info.zhiShi.replace('门', ''),
    zhiShiDisplay: info.zhiShi,
    kongWangDisplay: info.kongWang.replace('空亡', ''),
    panType: info.panType || '阴盘',
  }
}

/** By what it marks. The last one wins where several stand in one palace. */
const starColors = {
  zhiFu: 'var(--color-danger)',
  zhiShi: 'var(--chart-water)',
  geng: 'var(--color-info)',
  maXing: 'var(--chart-metal)',
}

export const starMarks = [
  { label: '值符', color: starColors.zhiFu },
  { label: '值使', color: starColors.zhiShi },
  { label: '庚', color: starColors.geng },
  { label: '马星', color: starColors.maXing },
]

const starColorOf = (siHai: Record<string, string>, name: string) =>
  Object.entries(starColors).findLast(([mark]) => siHai[mark] === name)?.[1]

/** `surface`: the marks of each palace. */
export function layChart(answer: QimenChartAnswer, surface: readonly QimenPalaceSurface[]): QimenChartRecord {
  const chartInfo = layChartInfo(answer.info)
  const chief = answer.palaces.find(({ id }) => id === answer.info.zhiShiPalace)?.door
  if (chief) chartInfo.zhiShiDisplay = `${chief}门`
  const { juNum, yinYangDun, keGan } = chartInfo
  const palaces = answer.palaces.map((palace): QimenPalace => {
    const marks = surface.find(({ id }) => id === palace.id)
    if (!marks) throw new Error(`No marks for palace ${palace.id}`)
    const stemMark = (char: string): QimenStemMark => ({
      char,
      color: marks.colors[char] || black,
      changSheng: answer.changSheng.map[palace.id]?.[char] ?? '',
    })
    return {
      ...palace,
      surface: marks,
      yinGan: answer.yinGan[palace.id] ?? '',
      problems: marks.problems,
      showKongWang: marks.showKongWang,
      stemSkyList: [...palace.stemSky].map(stemMark),
      stemEarthList: [...palace.stemEarth].map(stemMark),
      doorStyle: menpoTextStyle(marks.problems.menpo),
      hasKeZhu: keGan !== '',
      juNum,
      yinYangDun,
      zibaiFeixing: answer.flying?.map[palace.id] ?? null,
      starColor: starColorOf(answer.info.siHai, palace.name),
    }
  })
  return {
    chartInfo,
    palaces,
    outerLabels: outerLabelsOf(palaces),
    sihai: answer.info.siHai,
    koujue: answer.flying?.koujue ?? '',
    changSheng: answer.changSheng,
  }
}

export const emptyChartInfo = (): QimenChartInfo => ({
  ...layChartInfo({
    ganzhi: '',
    ju: '',
    xun: '',
    xunShou: '',
    xunShouStem: '',
    kongWang: '',
    zhiFu: '',
    zhiFuPalace: 0,
    zhiShi: '',
    zhiShiPalace: 0,
    maXing: '',
    panType: '',
    siHai: {},
    sizhu: {},
  }),
  xunShouDisplay: '',
  juNum: '',
  yinYangDun: '',
  zhiFuDisplay: '',
})

const stemNames = ['yearGan', 'monthGan', 'dayGan', 'hourGan', 'keGan'] as const

/** All that the six relations go by. */
export const stemOnlyChartInfo = (info: Partial<QimenChartInfo> | null | undefined): Record<string, string> =>
  Object.fromEntries(stemNames.flatMap((name) => (info?.[name] === undefined ? [] : [[name, info[name]]])))
