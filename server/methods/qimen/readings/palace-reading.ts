import type { Answer, QuestionKind } from '../../../../contracts/answer.ts'
import type { QimenPalaceDetail } from '../../../../contracts/qimen/palace-detail.ts'
import type { Sparse } from '../../../../contracts/shape.ts'
import { growthStage, horseBranch, stemElement, voidBranches } from '../../../calendar/ganzhi.ts'
import type { Moment } from '../../../calendar/moment.ts'
import { besideAnswer, sayingsBeside } from '../../../classics/beside-answer.ts'
import { hexagramSense } from '../../../classics/hexagram-senses.ts'
import { nobleOf } from '../../../classics/nobles.ts'
import { hexagramOf, trigramNamed } from '../../../classics/zhouyi.ts'
import { isBuried, isPunished, type TombSchool } from '../palace-marks.ts'
import { palaceOf } from '../palaces.ts'
import type { BoardAnswer } from '../questions/answer-question.ts'
import { generalOf, generalRing, nobleRing } from '../rings.ts'
import { doorInPalace } from './door-places.ts'
import { doorSayings } from './door-sayings.ts'
import { formationsOf } from './formations.ts'
import { godWithDoor, type GodDoorPart } from './god-doors.ts'
import { asLife } from './life-reading.ts'
import { doorSenses, godSenses, stageSenses, starSenses, stemTempers, wonderIn } from './sign-senses.ts'
import { homeOfDoor, homeOfStar, standingOfDoor, standingOfStar, supportOf } from './standing.ts'
import { stemPair } from './stem-pairs.ts'

/** What one palace says, for the boards of all schools. What no book tells is left out. */

/** Signs of one character; "" where the palace has none. */
export interface ReadPalace {
  id: number
  star: string
  door: string
  god: string
  /** Two stems where the centre's travels along, the palace's own first. */
  heaven: string
  earth: string
}

export interface ReadCast {
  year: string
  month: string
  day: string
  hour: string
  /** When it was, by standard time: 月将 goes by it. */
  standard?: Moment
  /** The one that turned the plate: void branches and the horse go by it. */
  pillar: string
  school: TombSchool
  /** 值使: its palace speaks for the matter as a whole. */
  chiefDoor?: string
  /** The plate is that of a birth. */
  birth?: Moment
}

export type PalaceReading = Sparse<QimenPalaceDetail>

const directions = ['', '北方', '西南', '东方', '东南', '中央', '西北', '西方', '东北', '南方']

/** All palaces of a board, in the order in which they are given, with what the answer to a question rests on. */
export function readPalaces(
  palaces: readonly ReadPalace[],
  cast: ReadCast,
  asked?: BoardAnswer,
): PalaceReading[] {
  return palaces.map((palace) => {
    const reading = readPalace(palace, cast, asked?.answer.kind)
    if (cast.birth) return asLife(reading, palace, cast, cast.birth)
    if (!asked) return reading
    const part = asked.byPalace.get(palace.id)
    return {
      ...putBeside(reading, asked.answer),
      matter: part && { kind: asked.answer.kind, items: [{ name: part.word, text: part.text }] },
    }
  })
}

const natures: Record<string, string> = { 吉: '本身是吉格，', 凶: '本身是凶格，' }

/** What a palace says in general, next to the answer to a question: it may not speak against it. */
function putBeside(reading: PalaceReading, answer: Answer): PalaceReading {
  const { gejuList = [], yuejiangJianchu = [], star, door, god } = reading
  const left = (text = '') => besideAnswer(text, answer)
  const tell = <Told extends { duanyu?: string }>(told: Told): Told => ({
    ...told,
    duanyu: left(told.duanyu),
  })
  const stem = (place: PalaceReading['stemSkyLuogong']) => place && { ...place, note: left(place.note) }
  const hexagram = <Told extends { text?: string }>(told: Told | null | undefined) =>
    told && { ...told, text: left(told.text) === told.text ? told.text : '' }
  return {
    ...reading,
    // A practitioner looks for each pattern by its name.
    gejuList: gejuList.map((pattern) => ({
      ...pattern,
      hanyi: left(pattern.hanyi) || `${natures[pattern.geju ?? ''] ?? ''}这一问要合全盘看。`,
    })),
    keyingItems: sayingsBeside(reading.keyingItems ?? [], answer),
    // The answer marks its own palaces.
    keyingIsYongshen: false,
    shenmenItems: sayingsBeside(reading.shenmenItems ?? [], answer),
    stemSkyLuogong: stem(reading.stemSkyLuogong),
    stemEarthLuogong: stem(reading.stemEarthLuogong),
    star: star && {
      ...star,
      description: left(star.description),
      luogongZhuangtai: star.luogongZhuangtai && tell(star.luogongZhuangtai),
    },
    door: door && {
      ...door,
      description: left(door.description),
      luogongZhuangtai: door.luogongZhuangtai && tell(door.luogongZhuangtai),
    },
    doorHexie: left(reading.doorHexie),
    god: god && { ...god, xiandaiJiedu: left(god.xiandaiJiedu) },
    xingMenGua: hexagram(reading.xingMenGua),
    menGongGua: hexagram(reading.menGongGua),
    yuejiangJianchu: yuejiangJianchu.map(tell),
  }
}

function readPalace(palace: ReadPalace, cast: ReadCast, asked?: QuestionKind): PalaceReading {
  const { id, star, door, god, heaven, earth } = palace
  const { name, element, branches } = palaceOf(id)
  const stems = [...heaven, ...earth]
  const voids = voidBranches(cast.pillar)
  const isVoid = branches.some((branch) => voids.includes(branch))
  const [sky, hostedSky] = [...heaven].map((stem) => readStem(stem, id, cast.school))
  const [ground, hostedGround] = [...earth].map((stem) => readStem(stem, id, cast.school))
  return {
    palace: { id, name, fangwei: directions[id]!, wuxing: element },
    hasKongWang: isVoid,
    hasMaXing: branches.includes(horseBranch(cast.pillar[1]!)),
    hasJiXing: stems.some((stem) => isPunished(stem, id)),
    hasRuMu: stems.some((stem) => isBuried(stem, id, cast.school)),
    gejuList: [...readPairs(heaven, earth), ...readFormations(palace, cast)],
    keyingItems: doorSayings(door, palaceOf(id).door, earth),
    shenmenItems: readGodWithDoor(palace, asked),
    keyingIsYongshen: door !== '' && door === cast.chiefDoor,
    stemSky: { char: heaven[0] ?? '', detail: sky?.detail },
    stemSkyLuogong: sky?.luogong,
    stemSkyLuogongGeju: sky?.luogongGeju,
    stemEarth: { char: earth[0] ?? '', detail: ground?.detail },
    stemEarthLuogong: ground?.luogong,
    stemEarthLuogongGeju: ground?.luogongGeju,
    jiGongStemSky: hostedSky,
    jiGongStemEarth: hostedGround,
    star: star ? readStar(star, id) : undefined,
    ...(homeOfDoor(door) && readDoor(door, id)),
    god: god ? readGod(god) : undefined,
    ...readHexagrams(palace),
    yuejiangJianchu: readGenerals(branches, cast),
    liurenGuishen: readNobles(branches, cast),
  }
}

type Pattern = NonNullable<PalaceReading['gejuList']>[number]

/** Each heaven stem over each earth stem. Those of the centre only lodge here. */
const readPairs = (heaven: string, earth: string): Pattern[] =>
  [...heaven].flatMap((above, aboveAt) =>
    [...earth].flatMap((below, belowAt) => {
      const pair = stemPair(above, below)
      if (!pair) return []
      const { name, luck, text } = pair
      return [
        {
          comboKey: `${above}加${below}`,
          shortName: name,
          jigong: aboveAt + belowAt > 0,
          geju: luck,
          hanyi: text,
        },
      ]
    }),
  )

const readFormations = (palace: ReadPalace, cast: ReadCast): Pattern[] =>
  formationsOf(palace, cast).map(({ name, luck, text, basis }) => ({
    name,
    geju: luck,
    hanyi: text,
    miaoshu: `${basis}。`,
  }))

function readStem(char: string, id: number, school: TombSchool) {
  const { branches, trigram } = palaceOf(id)
  const stages = branches.map((branch) => ({ branch, stage: growthStage(char, branch) }))
  const wonder = wonderIn(char, id, school)
  const support = supportOf(char, stemElement(char), id)
  const ills = [
    ...(isPunished(char, id) ? [['击刑', `${char}在${trigram}宫受刑，行事急躁，容易伤到自己。`]] : []),
    ...(isBuried(char, id, school) ? [['入墓', `${char}在${trigram}宫入墓，力量收着，施展不开。`]] : []),
  ]
  return {
    char,
    detail: `性情${stemTempers[char]!}。`,
    luogong: branches.length
      ? {
          name: stages.map(({ stage }) => stage).join('、'),
          note: stages.map(({ branch, stage }) => `${branch}位${stage}：${stageSenses[stage]!}。`).join('\n'),
        }
      : undefined,
    luogongGeju:
      wonder || ills.length
        ? {
            gejuName: wonder?.name ?? '',
            guanxi: ills.map(([ill]) => ill).join('、') || support.state,
            jixiong: wonder?.luck ?? '凶',
            duanyu: ills.map(([, text]) => text).join('') || `${support.text}。`,
          }
        : undefined,
  }
}

function readStar(star: string, id: number): PalaceReading['star'] {
  const { element, name } = homeOfStar(star)!
  const { state, text } = standingOfStar(star, id)
  const { fits, people } = starSenses[star]!
  return {
    name: star,
    fullName: `天${star}星`,
    luogongZhuangtai: { zhuangtai: state, duanyu: text },
    yuanming: `${element}星，本位在${name}。`,
    description: `${fits}。`,
    renwu: `${people}。`,
  }
}

function readDoor(door: string, id: number): Pick<PalaceReading, 'door' | 'doorHexie'> {
  const { state, text } = standingOfDoor(door, id)
  const told = doorInPalace(door, id)
  return {
    door: {
      name: door,
      fullName: `${door}门`,
      description: `${doorSenses[door]!.fits}。`,
      luogongZhuangtai: { zhuangtai: state, duanyu: told },
    },
    doorHexie: text,
  }
}

const sentence = (parts: string[]) => (parts.length ? `${parts.join('；')}。` : '')

function readGod(god: string): PalaceReading['god'] {
  const { fullName, people, things, good, bad } = godSenses[god]!
  const told = (label: string, text: string) => (text && text !== '-' ? [`${label}${text}`] : [])
  return {
    name: god,
    fullName,
    description: sentence([...told('人物：', people), ...told('物品：', things)]),
    xiandaiJiedu: sentence([...told('旺相时主', good), ...told('休囚时主', bad)]),
  }
}

/** Of these a god with its door tells by another rule, and may say the opposite or name another direction. */
const answeredParts: [GodDoorPart, QuestionKind[]][] = [
  ['天气', ['天气']],
  ['寻人寻物', ['失物', '走失', '行人', '消息', '见人']],
  ['行事', ['失物', '走失', '行人', '出行', '合作', '买卖', '生意', '官司', '比赛', '运势', '其他']],
]

function readGodWithDoor({ god, door }: ReadPalace, asked?: QuestionKind): PalaceReading['shenmenItems'] {
  const without = answeredParts.flatMap(([part, kinds]) => (asked && kinds.includes(asked) ? part : []))
  const duanyu = godWithDoor(god, door, without)
  return duanyu ? [{ name: `${godSenses[god]!.fullName}${door}门`, duanyu }] : []
}

function hexagramFrom(upper: string, lower: string) {
  const { name, number } = hexagramOf([...trigramNamed(lower).lines, ...trigramNamed(upper).lines])
  return { guaName: name, text: `${hexagramSense(number)}。` }
}

/** 星门卦 and 门宫卦: the trigrams of the homes, the former above. The centre has none. */
function readHexagrams({ id, star, door }: ReadPalace): Pick<PalaceReading, 'xingMenGua' | 'menGongGua'> {
  const doorHome = homeOfDoor(door)
  if (!doorHome || id === 5) return {}
  const starHome = homeOfStar(star)
  const here = palaceOf(id)
  return {
    xingMenGua:
      starHome && starHome.id !== 5
        ? {
            ...hexagramFrom(starHome.trigram, doorHome.trigram),
            xingMen: `天${star}在${starHome.trigram}，${door}门在${doorHome.trigram}`,
          }
        : undefined,
    menGongGua: {
      ...hexagramFrom(doorHome.trigram, here.trigram),
      menGong: `${door}门在${doorHome.trigram}，落${here.trigram}宫`,
    },
  }
}

const luckOfOfficer = (officer: string) =>
  '除危定执成开'.includes(officer) ? '吉' : '破闭'.includes(officer) ? '凶' : '中'

const readGenerals = (
  branches: string[],
  { month, hour, standard }: ReadCast,
): PalaceReading['yuejiangJianchu'] => {
  const ring = generalRing(generalOf(month[1]!, standard), hour[1]!)
  const { yuejiangMap, jianchuMap, tianmenNames, dihuNames } = ring
  return branches.map((zhi) => {
    const general = yuejiangMap[zhi]!
    const officer = jianchuMap[zhi]!
    const [isTianmen, isDihu] = [tianmenNames.includes(general), dihuNames.includes(officer)]
    return {
      zhi,
      yuejiangName: general,
      isTianmen,
      jianchuName: officer,
      isDihu,
      jianchuLuck: luckOfOfficer(officer),
      duanyu: isTianmen || isDihu ? '此方适合出门、起步和避开麻烦。' : '',
    }
  })
}

function readNobles(branches: string[], { day, hour }: ReadCast): PalaceReading['liurenGuishen'] {
  const { shenMap } = nobleRing(nobleOf(day[0]!, hour[1]!))
  return branches.map((branch) => ({ name: shenMap[branch]!, info: { gainian: `贵神临${branch}位` } }))
}
