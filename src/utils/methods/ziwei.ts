import type { JsonRecord } from '@contracts/read'
import {
  bornOn,
  chapterOfLuck,
  type ZiweiCenter,
  type ZiweiPalace,
  type ZiweiProfile,
} from '@contracts/ziwei/chart'
import type { ZiweiBookChapter } from '@contracts/ziwei/life-book'
import { readingsToShare } from '@/utils/sharing/share-readings'

/** Words and numbers that all Ziwei pages share. */

const branches = [...'子丑寅卯辰巳午未申酉戌亥']

/** The double hour of a clock hour, from 子 (0) to 亥 (11). Nothing calls it yet. */
export const hourIndexOfClock = (hour: number): number => Math.floor(((hour + 1) % 24) / 2)

/** 12, the hour before midnight that still belongs to its day, is 子 too. */
export const hourBranchOf = (index: number): string =>
  Number.isInteger(index) && index >= 0 && index <= 12 ? branches[index % 12]! : '子'

/** Charts call 交友 by its old name. */
export const palaceDisplayName = (name: string): string => name.replace(/^(仆役|奴仆)(?=宫?$)/, '交友') || '—'

interface ChartInWords {
  clientName: string
  sex: string
  birthDate: string
  hourZhi: string
  center: Partial<ZiweiCenter> | null
  palaces: readonly ZiweiPalace[]
  calculationProfile?: Partial<ZiweiProfile> | null
}

/** The chart under the names that people know its parts by. */
export function ziweiWords({
  clientName,
  sex,
  birthDate,
  hourZhi,
  center,
  palaces,
  calculationProfile = null,
}: ChartInWords): JsonRecord {
  const { lunarDate, chineseDate, fiveElementsClass, soul, body } = center ?? {}
  // From 命宫 on, which the others follow backwards.
  const first = palaces.findIndex(({ isSoulPalace }) => isSoulPalace)
  const inOrder = palaces.map((_, at) => palaces[(first - at + palaces.length) % palaces.length]!)
  return {
    姓名: clientName,
    性别: sex,
    时间: `${bornOn(birthDate, calculationProfile)} ${hourZhi}时`,
    农历: lunarDate,
    四柱: chineseDate,
    五行局: fiveElementsClass,
    命主: soul,
    身主: body,
    ...Object.fromEntries(
      inOrder.map(({ name, heavenlyStem, earthlyBranch, majorStars, minorStars }) => {
        const stars = [...majorStars, ...minorStars].map((star) => star.name + star.mutagen)
        return [palaceDisplayName(name), [heavenlyStem + earthlyBranch, ...stars].join(' ')]
      }),
    ),
  }
}

interface ChartForAi {
  clientName: string
  sex: string
  birthDate: string
  hourZhi: string
  center: Partial<ZiweiCenter> | null
  palaces: unknown[]
  horoscope: unknown
  calculationProfile: Partial<ZiweiProfile> | null
}

/** Characters: the chart itself needs the room. */
const mostOfChapter = 400
/** What these ten years and this one are like is asked for most. */
const mostOfLuck = 1500
const mostOfBook = 4000

/** Whole lines. */
const beginningOf = (text: string, most: number): string =>
  text.length <= most ? text : text.slice(0, Math.max(text.lastIndexOf('\n', most), most / 2))

/** The gist of a life book. Its first chapter is left out: it has the person's name, and else only what the chart says. */
function bookInShort([, ...chapters]: readonly ZiweiBookChapter[]): string[] {
  let room = mostOfBook
  return chapters
    .map(({ title, blocks }) => {
      const said = blocks.filter(({ t }) => t !== 'fold').map(({ text }) => text)
      return beginningOf(
        [title, ...said].join('\n'),
        title.endsWith(chapterOfLuck) ? mostOfLuck : mostOfChapter,
      )
    })
    .filter((chapter) => (room -= chapter.length) >= 0)
}

/** The book for a visitor of a shared chart, from its second chapter on as above. */
export const bookToShare = ([, ...chapters]: readonly ZiweiBookChapter[]) =>
  readingsToShare(
    null,
    ...chapters.map(({ title, blocks }) => [title, blocks.map(({ text }) => text).join('\n')] as const),
  )

/** A chart as the AI page takes it, without what a chart page holds besides. */
export function ziweiPanData(chart: ChartForAi, chapters: readonly ZiweiBookChapter[]): JsonRecord {
  const { clientName, sex, birthDate, hourZhi, center, palaces, horoscope, calculationProfile } = chart
  const { lunarDate, soul, body, fiveElementsClass } = center ?? {}
  const { algorithm, dayDivide, fingerprint, displayRows } = calculationProfile ?? {}
  return {
    type: 'ziwei',
    typeName: '紫微斗数',
    name: clientName,
    clientName,
    sex,
    birthDate,
    hourZhi,
    center,
    lunarInfo: lunarDate,
    palaces,
    horoscope,
    mingZhu: soul,
    shenZhu: body,
    wuxingju: fiveElementsClass,
    mingshu: bookInShort(chapters),
    calculationProfile: calculationProfile && { algorithm, dayDivide, fingerprint, displayRows },
  }
}
