import type { JieyouJinkouRow, JieyouLiurenPan, JieyouQimenPlateDisplay } from '@contracts/jieyou'
import { jinkuePositions, type JinkuePositionKey, type KeshiPosition } from '@contracts/jinkue'
import { branchRimGrid } from '@/components/chart/branch-rim'
import type { Lesson } from '@/components/liuren/four-lessons.vue'
import type { PlateCell } from '@/components/liuren/heavenly-plate.vue'
import type { Transmission } from '@/components/liuren/three-transmissions.vue'
import type { QimenPalace, QimenStemMark } from '@/utils/methods/qimen-chart'

/** Turns stored charts into what the drawings of their methods take. */

const unmarked = (stems: { char: string; color: string }[]): QimenStemMark[] =>
  stems.map((stem) => ({ ...stem, changSheng: '' }))

const charsOf = (stems: { char: string }[]) => stems.map(({ char }) => char).join('')

export const qimenPalaces = ({ palaces }: JieyouQimenPlateDisplay): QimenPalace[] =>
  palaces.map(({ id, god, star, door, doorStyle, menpo, showKongWang, stemSkyList, stemEarthList }) => {
    const problems = { menpo, jixing: false, rumu: false }
    return {
      id,
      god,
      star,
      door,
      doorStyle,
      showKongWang,
      problems,
      stemSky: charsOf(stemSkyList),
      stemEarth: charsOf(stemEarthList),
      stemSkyList: unmarked(stemSkyList),
      stemEarthList: unmarked(stemEarthList),
      surface: { id, problems, colors: {}, branches: [], showKongWang },
      // Nothing of this is drawn on a board that can't be tapped.
      name: '',
      diDoor: '',
      yinGan: '',
      juNum: '',
      yinYangDun: '',
      hasKeZhu: false,
      zibaiFeixing: null,
    }
  })

const horses = { 'top-left': '巳', 'top-right': '申', 'bottom-left': '寅', 'bottom-right': '亥', '': '' }

export const qimenHorse = ({ maPosition }: JieyouQimenPlateDisplay): string => horses[maPosition]

const branches = [...'子丑寅卯辰巳午未申酉戌亥']

interface LiurenLayout {
  plate: PlateCell[][]
  /** The fourth first. */
  lessons: Lesson[]
  transmissions: Transmission[]
}

export function liurenLayout(chart: JieyouLiurenPan): LiurenLayout {
  const { info, pan, siKe, sanChuan, tianJiang, tianGan, liuQin } = chart
  const rider = (branch: string) => tianJiang[branch] ?? ''
  const classOf = (branch: string) => (branch && info.kongWang.includes(branch) ? 'kongwang' : '')
  const cells = branchRimGrid.map((earth): PlateCell => {
    const heavenly = (earth && pan.tianPan[branches.indexOf(earth)]) || ''
    const tone = classOf(heavenly)
    return {
      tianJiang: rider(heavenly),
      tianPan: heavenly,
      tianGan: tianGan[heavenly],
      tianJiangClass: tone,
      tianPanClass: tone,
    }
  })
  const { chuChuan, zhongChuan, moChuan } = sanChuan
  return {
    plate: [0, 4, 8, 12].map((first) => cells.slice(first, first + 4)),
    lessons: siKe
      .map((lesson) => ({ ...lesson, tianjiang: rider(lesson.shang), tianjiangClass: classOf(lesson.shang) }))
      .toReversed(),
    transmissions: [chuChuan, zhongChuan, moChuan].map((branch) => ({
      liuqin: liuQin[branch],
      tiangan: tianGan[branch] === '' ? '〇' : tianGan[branch],
      dizhi: branch,
      tianjiang: rider(branch),
      tianjiangClass: classOf(branch),
    })),
  }
}

const positionOf = (row: JieyouJinkouRow): KeshiPosition => {
  const { gan, zhi, name, wuxing, inner, outer, isYong, isKong, motionTagsArr, shenshaRows } = row
  return {
    gan,
    zhi,
    name,
    wuxing,
    isYong,
    isKong,
    motionTagsArr,
    wuxingStatusInner: inner,
    wuxingStatusOuter: outer,
    shensha: shenshaRows.flat(),
    ganzhi: gan + zhi,
    yinyang: '',
    wuxingStatus: '',
  }
}

/** Null unless all four positions are there. */
export function jinkouLesson(rows: JieyouJinkouRow[]): Record<JinkuePositionKey, KeshiPosition> | null {
  const [renyuan, guishen, jiangshen, difenDisplay] = rows.map(positionOf)
  if (rows.length !== jinkuePositions.length) return null
  return { renyuan: renyuan!, guishen: guishen!, jiangshen: jiangshen!, difenDisplay: difenDisplay! }
}

export const jinkouNatures = (isBad: Record<string, boolean>) =>
  Object.fromEntries(
    Object.entries(isBad).map(([name, bad]) => [
      name,
      bad ? { key: 'xiong', label: '凶煞' } : { key: 'ji', label: '吉神' },
    ]),
  )
