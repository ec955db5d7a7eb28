import {
  isOnSide,
  rimStyle,
  type QimenFengshui,
  type QimenYouNianStar,
} from '../../../contracts/qimen/fengshui.ts'
import { branchFrom, branches } from '../../calendar/ganzhi.ts'
import { mountainAt, type BuildingInput } from './mountain-plate.ts'
import { alongRing, palaceOf, palaces } from './palaces.ts'

/** What feng shui reads from the seat and the facing of a building, each by a table or a count of its own. */

// ---- 游年: how each palace stands to the seat ----

/** Of the palaces after the seat's, clockwise. */
const starsAfter: Record<string, string> = {
  乾: '六天五祸绝延生',
  坎: '五天生延绝祸六',
  艮: '六绝祸生延天五',
  震: '延生祸绝五天六',
  巽: '天五六祸生绝延',
  离: '六五绝延祸生天',
  坤: '天延绝生祸五六',
  兑: '生祸延绝六五天',
}

const starNames = {
  吉: { 生: '生气', 天: '天医', 延: '延年' },
  凶: { 五: '五鬼', 六: '六煞', 祸: '祸害', 绝: '绝命' },
}

function nameStar(sign: string): QimenYouNianStar {
  const good = (starNames.吉 as Record<string, string>)[sign]
  return good
    ? { star: good, luck: '吉' }
    : { star: (starNames.凶 as Record<string, string>)[sign]!, luck: '凶' }
}

/** What each is good for, or why it has such a name. */
const starSenses: Record<string, string> = {
  伏位: '平稳，宜静坐歇息',
  生气: '最有生机，宜开门、作书房',
  天医: '养身，宜作卧室、厨房',
  延年: '和睦长久，宜作卧室',
  五鬼: '旧名，指口角多，宜放杂物',
  六煞: '旧名，指人情牵扯多，宜放杂物',
  祸害: '旧名，指小麻烦多，宜放杂物',
  绝命: '旧名，指起落大，与寿命无关，宜放杂物',
}

const explainStars = (stars: Record<number, QimenYouNianStar>) =>
  Object.entries(stars).map(([palace, { star }]) => ({
    star,
    text: `${palaceOf(Number(palace)).trigram}宫 · ${starSenses[star]}`,
  }))

export function wanderingStars(seatPalace: number): Record<number, QimenYouNianStar> {
  const others = [...starsAfter[palaceOf(seatPalace).trigram]!]
  return {
    [seatPalace]: { star: '伏位', luck: '中' },
    ...Object.fromEntries(others.map((sign, at) => [alongRing(seatPalace, at + 1), nameStar(sign)])),
  }
}

// ---- 建除 of the build year ----

const officers = [...'建除满平定执破危成收开闭']

const yearOfficers = (yearBranch: string): Record<string, string> =>
  Object.fromEntries(officers.map((officer, at) => [branchFrom(yearBranch, at), officer]))

// ---- 桃花 and 文昌: where the water of a triad bathes and puts on its cap ----

const triads: Record<string, [blossom: string, learning: string]> = {
  申子辰: ['酉', '戌'],
  寅午戌: ['卯', '辰'],
  巳酉丑: ['午', '未'],
  亥卯未: ['子', '丑'],
}

function blossomAndLearning(branch: string): [blossom: string, learning: string] {
  return triads[Object.keys(triads).find((triad) => triad.includes(branch))!]!
}

// ---- 劫煞 and 黄泉煞 of the seat ----

const robbers =
  `巽未申 癸,辛戌 丑,庚 午,卯艮 丁,甲 丙,壬 申,乾 卯,丙 辛,子癸 巳,巳午 酉,丁酉 寅,坤亥 乙,辰寅 未,乙 申,丑 辰`
    .split(',')
    .map((row) => row.split(' ') as [seats: string, robber: string])

/** The mountain from which a seat is robbed. */
const robberOf = (seat: string): string => robbers.find(([seats]) => seats.includes(seat))![1]

const yellowSprings: Record<string, string> = {
  坎: '辰',
  坤: '卯',
  震: '申',
  巽: '酉',
  乾: '午',
  兑: '巳',
  艮: '寅',
  离: '亥',
}

/** By the trigram of the seat. */
const yellowSpringOf = (seatPalace: number): string => yellowSprings[palaceOf(seatPalace).trigram]!

// ---- All of it, as it stands around the board ----

const branchDegree = (branch: string) => branches.indexOf(branch) * 30
const palaceWith = (branch: string) => palaces.find((palace) => palace.branches.includes(branch))!.trigram

/** Two marks closer than this would lie on each other. */
const markWidth = 13

/** Gives each mark the free place next to its own direction. Seat and facing are named on the rim as well. */
function placeMarks(taken: number[], marks: { label: string; cls: string; degree: number }[]) {
  const used = [...taken]
  const isFree = (degree: number) =>
    used.every((other) => Math.abs(((degree - other + 540) % 360) - 180) >= markWidth)
  return marks.map(({ label, cls, degree }) => {
    const places = Array.from({ length: 12 }, (_, step) => [degree + step * 5, degree - step * 5]).flat()
    const place = (places.find(isFree) ?? degree) + 360
    used.push(place % 360)
    return { label, cls: isOnSide(place) ? `${cls} fs-outer-side` : cls, posStyle: rimStyle(place) }
  })
}

interface FengshuiInput extends Pick<BuildingInput, 'degree'> {
  yearBranch: string
  /** For which 黄泉煞 is read: "丙午". */
  viewPillar: string
  wants: { blossom: boolean; learning: boolean; robber: boolean }
}

export function readFengshuiOf({
  degree,
  yearBranch,
  viewPillar,
  wants,
}: FengshuiInput): Pick<QimenFengshui, 'display' | 'details'> {
  const [seat, facing] = [mountainAt(degree + 180), mountainAt(degree)]
  const [seatBlossom, seatLearning] = blossomAndLearning(seat.branch)
  const [facingBlossom, facingLearning] = blossomAndLearning(facing.branch)
  const robber = robberOf(seat.name)
  const robberAt = mountainNamed(robber)
  const spring = yellowSpringOf(seat.palace)
  const hasHuangquan = viewPillar[1] === spring
  const mark = (label: string, cls: string, branch: string) => ({ label, cls, degree: branchDegree(branch) })
  return {
    display: {
      arrowHeight: 1,
      huangquanOverlay: {
        hasHuangquan,
        rotationDeg: branchDegree(spring),
        noHitText: `${viewPillar}年不犯黄泉，逢${spring}年才忌`,
      },
      youNianResult: { stars: wanderingStars(seat.palace) },
      jianChuResult: { map: yearOfficers(yearBranch) },
      palaceFsMarks: {},
      outerFsMarks: placeMarks(
        [degree, degree + 180],
        [
          ...(wants.blossom
            ? [mark('山桃', 'fs-outer-th-s', seatBlossom), mark('向桃', 'fs-outer-th-x', facingBlossom)]
            : []),
          ...(wants.learning
            ? [mark('山昌', 'fs-outer-wc-s', seatLearning), mark('向昌', 'fs-outer-wc-x', facingLearning)]
            : []),
          ...(wants.robber ? [{ label: '劫煞', cls: 'fs-outer-js', degree: robberAt.degree }] : []),
        ],
      ),
    },
    details: {
      youNianTexts: explainStars(wanderingStars(seat.palace)),
      huangquanResult: { hasHuangquan, hqZhi: spring },
      huangquanText: `${viewPillar}年正逢，${palaceWith(spring)}宫`,
      taoHuaShan: { zhi: seatBlossom, palaceName: palaceWith(seatBlossom) },
      taoHuaXiang: { zhi: facingBlossom, palaceName: palaceWith(facingBlossom) },
      wenChangShan: { zhi: seatLearning, palaceNames: palaceWith(seatLearning) },
      wenChangXiang: { zhi: facingLearning, palaceNames: palaceWith(facingLearning) },
      shiHuWeiResult: null,
      jieShaResult: { jieShaName: robber, palaceName: palaceOf(robberAt.palace).trigram },
    },
  }
}

function mountainNamed(name: string) {
  const degree = Array.from({ length: 24 }, (_, at) => at * 15).find(
    (each) => mountainAt(each).name === name,
  )!
  return { degree, palace: mountainAt(degree).palace }
}
