import { growthStage } from '../../../calendar/ganzhi.ts'
import { ageOn, lunarDateAt } from '../../../calendar/lunar-date.ts'
import { beijingNow, type Moment } from '../../../calendar/moment.ts'
import { isBaby, say, type Line, type Listener, type Said } from '../../../classics/listener.ts'
import { isChild } from '../../judgement/judged.ts'
import { otherTimeOf } from '../../judgement/houses-of-life.ts'
import { palaceOf } from '../palaces.ts'
import { houseRing } from '../rings.ts'
import { stemOnBoard } from '../rotating-plate.ts'
import { doorOnHouse, godOfBirth } from './door-places.ts'
import {
  doorsOfLife,
  formationsOfLife,
  godsOfLife,
  marksOfLife,
  mattersOfHouses,
  pairsOfLife,
  stagesOfLife,
  starsOfLife,
  stemsOfLife,
} from './life-senses.ts'
import type { PalaceReading, ReadCast, ReadPalace } from './palace-reading.ts'

/** Those that speak of another time than today to a child or to the old, as 紫微 calls them. */
const lifeHouses: Record<string, string> = {
  相貌: '父母',
  男女: '子女',
  夫妻: '夫妻',
  财帛: '财帛',
  官禄: '官禄',
}

const otherTimeOfHouse = (house: string, listener: Listener) => otherTimeOf(lifeHouses[house] ?? '', listener)

const housesOf = ({ id }: ReadPalace, { hour }: ReadCast, birth: Moment): string[] => {
  const { gongMap } = houseRing(lunarDateAt(birth).month, hour[1]!)
  return palaceOf(id).branches.map((branch) => gongMap[branch]!)
}

/** Which side of a life the palace speaks of, and to a child since when. */
function noteOf(houses: string[], listener: Listener): string {
  const isAhead = (house: string) =>
    listener.ages.some(isChild) && otherTimeOfHouse(house, listener) !== undefined
  const named = (some: string[]) => some.map((house) => mattersOfHouses[house]).join('和')
  const today = named(houses.filter((house) => !isAhead(house)))
  const later = named(houses.filter(isAhead))
  const told = [today && `看${today}`, later && `${today ? '长大以后也看' : '看长大以后的'}${later}`]
  const more = listener.ages.some(isBaby)
    ? '年纪还小，性情要过几年才看得出来。'
    : houses.includes('命宫')
      ? ''
      : '下面说的是这方面的性情。'
  return `这一宫${told.filter(Boolean).join('，')}。${more}`
}

/** What the door does to the houses of a birth in this palace, and what the stem of its year finds here. */
function readHouses(
  houses: string[],
  { door, god, heaven }: ReadPalace,
  { year }: ReadCast,
  listener: Listener,
): PalaceReading['minggongXiangyi'] {
  const told = houses.flatMap((house) => {
    const text = doorOnHouse(door, house)
    return text ? say(listener, `${otherTimeOfHouse(house, listener)?.words ?? ''}${text}。`) : []
  })
  const temper = heaven.includes(stemOnBoard(year)) ? godOfBirth[god] : undefined
  return {
    group: houses.join('、'),
    text: told.join(''),
    ...(temper && { zhi: `生年${year[0]!}`, detail: `${temper}。` }),
  }
}

type Tell = (line: Line | undefined) => Said | ''

type Pattern = NonNullable<PalaceReading['gejuList']>[number]

/** Nobody's life is 凶: a pattern is a strength, has two sides, or is something to mind. */
const naturesOfLife: Record<string, Pick<Pattern, 'type' | 'geju'>> = {
  吉: { type: '长处', geju: '吉' },
  中: { type: '两面' },
  凶: { type: '留心' },
}

const patternOfLife = (
  { comboKey, shortName, name, jigong, geju, miaoshu }: Pattern,
  tell: Tell,
): Pattern => ({
  comboKey,
  // Most others are called by prisons and wounds. Whoever knows them knows them by their stems.
  shortName: geju === '吉' ? shortName : '',
  name,
  jigong,
  ...naturesOfLife[geju!],
  hanyi: tell(comboKey ? pairsOfLife[comboKey.replace('加', '')] : formationsOfLife[name!]),
  miaoshu,
})

interface StemPlace {
  luogong?: PalaceReading['stemSkyLuogong']
  luogongGeju?: PalaceReading['stemSkyLuogongGeju']
}

function stemPlaceOfLife(stem: string, id: number, { luogongGeju }: StemPlace, tell: Tell): StemPlace {
  const stages = palaceOf(id).branches.map((branch) => ({ branch, stage: growthStage(stem, branch) }))
  const states = luogongGeju?.guanxi?.split('、') ?? []
  const isGood = luogongGeju?.jixiong === '吉' && !states.some((state) => /击刑|入墓/.test(state))
  return {
    luogong: {
      note: stages
        .map(({ branch, stage }) => `${branch}位${stage}：${tell(stagesOfLife[stage])}。`)
        .join('\n'),
    },
    luogongGeju: luogongGeju && {
      gejuName: isGood ? luogongGeju.gejuName : '',
      guanxi: luogongGeju.guanxi,
      jixiong: isGood ? '吉' : '',
      duanyu: states.map((state) => tell(marksOfLife[state])).join(''),
    },
  }
}

/**
 * What a palace says on the plate of a birth. Its signs speak of a temper there; what they mean for a question alone, such as
 * where to look for a thief, is left out.
 */
export function asLife(
  reading: PalaceReading,
  palace: ReadPalace,
  cast: ReadCast,
  birth: Moment,
): PalaceReading {
  const { id, heaven, earth } = palace
  const listener = { ages: [ageOn(birth, beijingNow())], hearsWholeLife: true }
  const tell: Tell = (line) => (line ? say(listener, line) : '')
  const place = (stem: string | undefined, told: StemPlace) =>
    stem ? stemPlaceOfLife(stem, id, told, tell) : {}
  const { star, door, god, stemSky, stemEarth, jiGongStemSky, jiGongStemEarth } = reading
  const hosted = (stem: typeof jiGongStemSky) =>
    stem && { char: stem.char, detail: tell(stemsOfLife[stem.char!]), ...place(stem.char, stem) }
  const sky = place(heaven[0], { luogongGeju: reading.stemSkyLuogongGeju })
  const ground = place(earth[0], { luogongGeju: reading.stemEarthLuogongGeju })
  const houses = housesOf(palace, cast, birth)
  const doorState = door?.luogongZhuangtai?.zhuangtai ?? ''
  return {
    ...reading,
    lifeNote: houses.length ? noteOf(houses, listener) : '',
    minggongXiangyi: houses.length ? readHouses(houses, palace, cast, listener) : undefined,
    gejuList: reading.gejuList?.map((pattern) => patternOfLife(pattern, tell)),
    keyingItems: [],
    keyingIsYongshen: false,
    shenmenItems: [],
    stemSky: { char: stemSky?.char, detail: tell(stemsOfLife[heaven[0] ?? '']) },
    stemSkyLuogong: sky.luogong,
    stemSkyLuogongGeju: sky.luogongGeju,
    stemEarth: { char: stemEarth?.char, detail: tell(stemsOfLife[earth[0] ?? '']) },
    stemEarthLuogong: ground.luogong,
    stemEarthLuogongGeju: ground.luogongGeju,
    jiGongStemSky: hosted(jiGongStemSky),
    jiGongStemEarth: hosted(jiGongStemEarth),
    star: star && {
      name: star.name,
      fullName: star.fullName,
      luogongZhuangtai: {
        zhuangtai: star.luogongZhuangtai?.zhuangtai,
        duanyu: tell(starsOfLife[star.name!]),
      },
      yuanming: star.yuanming,
    },
    door: door && {
      name: door.name,
      fullName: door.fullName,
      description: tell(doorsOfLife[door.name!]) + (doorState.endsWith('门迫') ? tell(marksOfLife.门迫) : ''),
      luogongZhuangtai: { zhuangtai: doorState },
    },
    doorHexie: '',
    god: god && { name: god.name, fullName: god.fullName, description: tell(godsOfLife[god.name!]) },
    xingMenGua: reading.xingMenGua && { ...reading.xingMenGua, text: '' },
    menGongGua: reading.menGongGua && { ...reading.menGongGua, text: '' },
    yuejiangJianchu: reading.yuejiangJianchu?.map(({ zhi, yuejiangName, jianchuName }) => ({
      zhi,
      yuejiangName,
      jianchuName,
    })),
  }
}
