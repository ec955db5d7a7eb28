import { branchesCombine, branchesHarm, punishedBranch, trines } from '../../calendar/branch-relations.ts'
import { seasonalState } from '../../calendar/element-relation.ts'
import { branches, branchFrom, clashBranch, horseBranch, mod, stems } from '../../calendar/ganzhi.ts'
import { hourPillar } from '../../calendar/pillars.ts'
import type { Relative } from '../../classics/hexagram-layout.ts'
import { spiritOf } from '../../classics/spirits.ts'
import { sixPlaces, type LiurenLesson } from './lesson.ts'
import { bears, elementOf, isYang, rules, stageOf } from './signs.ts'

/**
 * The lines of 毕法赋 that a lesson fulfils. The line itself is the title; what it means for this lesson is ours and
 * names the branches that it rests on. Lines that are general advice, or speak of illness alone (67), aren't here.
 */

export type Luck = '吉' | '凶' | '平'

export interface FoundPattern {
  /** Place among the hundred lines. */
  line: number
  title: string
  luck: Luck
  brief: string
  text: string
}

type Pattern = [
  line: number,
  title: string,
  luck: Luck,
  brief: string,
  find: (lesson: LiurenLesson) => string | false,
]

// ---- What the conditions are made of ----

const stepsFrom = (one: string, other: string) => mod(branches.indexOf(other) - branches.indexOf(one), 12)

const everyUpper = ({ uppers, sent }: LiurenLesson) => [...uppers, ...sent]

/** What a branch stands on in the lessons: 干上 stands on the stem itself. */
const below = ({ onStem, stem, plate }: LiurenLesson, branch: string) =>
  branch === onStem ? stem : plate.under(branch)

/** 三合局 of the transmissions: its middle branch, which gives it its element. */
const trineCentre = ({ sent }: LiurenLesson) =>
  trines.find((trine) => [...trine].every((branch) => sent.includes(branch)))?.[1]

/** The element that the transmissions have in common, or make together. */
function commonElement(lesson: LiurenLesson): string | undefined {
  const centre = trineCentre(lesson)
  if (centre) return elementOf(centre)
  const [first, ...others] = lesson.sent.map(elementOf)
  return others.every((element) => element === first) ? first : undefined
}

/** The first two are enough where the book says so. */
function mainElement(lesson: LiurenLesson): string | undefined {
  const [first, middle] = lesson.sent.map(elementOf)
  return commonElement(lesson) ?? (first === middle ? first : undefined)
}

function isAll(lesson: LiurenLesson, relative: Relative): boolean {
  const common = commonElement(lesson)
  if (common && lesson.relative(common) === relative) return true
  return lesson.sent.every((branch) => lesson.relative(branch) === relative)
}

/** "辰丑戌全是", or "酉丑巳合成" where only the three together make it. */
const madeOf = ({ sent, relative }: LiurenLesson, wanted: Relative) =>
  sent.join('') + (sent.every((branch) => relative(branch) === wanted) ? '全是' : '合成')

const oneOf = (lesson: LiurenLesson, places: string[], ...relatives: Relative[]) =>
  places.find((branch) => relatives.includes(lesson.relative(branch)))

const withGeneral = ({ plate }: LiurenLesson, places: string[], general: string) =>
  places.find((branch) => plate.rider(branch) === general)

/** Both 干上 and 支上 at one stage of stem and branch, each at its own or crosswise. */
function isAtStage({ stem, branch, onStem, onBranch }: LiurenLesson, stage: '旺' | '绝' | '死' | '墓') {
  const [ofStem, ofBranch] = [stageOf(stem, stage), stageOf(branch, stage)]
  return (onStem === ofStem && onBranch === ofBranch) || (onStem === ofBranch && onBranch === ofStem)
}

const clashesOrHurts = (one: string, other: string) =>
  clashBranch(one) === other
    ? '冲'
    : branchesHarm(one, other)
      ? '害'
      : punishedBranch(other) === one
        ? '刑'
        : undefined

const wonders = ['甲戊庚', '乙丙丁']

/** 三奇, by the stems of the day's decade or by those of its hours; 亥子丑 count as the wonders of the sky. */
function wondersOf({ sent, stem, decadeStem }: LiurenLesson): string | undefined {
  const hourStem = (branch: string) => hourPillar(stem, branch)[0]!
  // The hours 子 and 丑 at the end of the night belong to the next day and have its stems.
  const lateHourStem = (branch: string) =>
    '子丑'.includes(branch) ? stems[(stems.indexOf(hourStem(branch)) + 2) % 10]! : hourStem(branch)
  for (const stemOf of [decadeStem, hourStem, lateHourStem]) {
    const own = sent.map(stemOf)
    const found = wonders.find((row) => [...row].every((each) => own.includes(each)))
    if (found) return found
  }
  return [...'亥子丑'].every((branch) => sent.includes(branch)) ? '亥子丑' : undefined
}

// ---- The lines ----

const patterns: Pattern[] = [
  [
    1,
    '前后引从升迁吉',
    '吉',
    '前引后从，有人抬举',
    ({ lodge, branch, plate, sent: [first, , last] }) => {
      const between = [lodge, branch].find(
        (place) => plate.under(first) === branchFrom(place, 1) && plate.under(last) === branchFrom(place, -1),
      )
      if (!between) return false
      return between === lodge
        ? `初传${first}在前引路，末传${last}在后跟随，日干夹在中间：利升迁，有人抬举。`
        : `初传${first}在前引路，末传${last}在后跟随，日支夹在中间：利搬迁，住处会更好。`
    },
  ],
  [
    2,
    '首尾相见始终宜',
    '吉',
    '首尾相连，有始有终',
    ({ onStem, onBranch, decadeHead }) => {
      const ends = [decadeHead, branchFrom(decadeHead, 9)]
      if (onStem === onBranch || !ends.includes(onStem) || !ends.includes(onBranch)) return false
      return `干上${onStem}、支上${onBranch}是本旬的一头一尾：事情能从头办到底，只是烦恼也不容易断。`
    },
  ],
  [
    3,
    '帘幕贵人高甲第',
    '吉',
    '贵人在帘后，利考试',
    ({ onStem, sent: [first], nobles, isByDay }) => {
      const hidden = nobles[isByDay ? 1 : 0]!
      if (hidden !== onStem && hidden !== first) return false
      return `${isByDay ? '夜' : '昼'}贵${hidden}现在${hidden === onStem ? '干上' : '初传'}，像隔着帘幕看人：利考试求名，在任的人反有退意。`
    },
  ],
  [
    4,
    '催官使者赴官期',
    '平',
    '白虎催官，任命来得快',
    (lesson) => {
      const found = [lesson.onStem, ...lesson.sent].find(
        (branch) => lesson.relative(branch) === '官鬼' && lesson.plate.rider(branch) === '白虎',
      )
      return !!found && `官鬼${found}乘白虎，是催人上任的信使：求职求官来得快。`
    },
  ],
  [
    5,
    '六阳数足须公用',
    '平',
    '全是阳支，宜公开办',
    (lesson) => everyUpper(lesson).every(isYang) && '四课三传全是阳支：宜光明正大地办公事，不宜私下谋划。',
  ],
  [
    6,
    '六阴相继尽昏迷',
    '平',
    '全是阴支，宜私下办',
    (lesson) => !everyUpper(lesson).some(isYang) && '四课三传全是阴支：私下进行还可以，公开的事昏暗难明。',
  ],
  [
    7,
    '旺禄临身徒妄作',
    '吉',
    '禄在身边，守成为上',
    ({ onStem, stem, isVoid }) =>
      onStem === spiritOf('日禄', stem) &&
      !isVoid(onStem) &&
      `日禄${onStem}就在干上：守住现有的位子和收入，不必另作打算。`,
  ],
  [
    8,
    '权摄不正禄临支',
    '平',
    '禄在别处，权不由己',
    ({ onBranch, stem }) =>
      onBranch === spiritOf('日禄', stem) && `日禄${onBranch}落在支上：权不在自己手里，多是代理或依附别人。`,
  ],
  [
    9,
    '避难逃生须弃旧',
    '平',
    '弃旧就新，投奔养你的',
    (lesson) => {
      const { sent, isHollow, relative, onStem, onBranch, stem, branch, lodge } = lesson
      const isUseless = (sign: string) =>
        isHollow(sign) || ['官鬼', '子孙'].includes(relative(sign)) || rules(below(lesson, sign), sign)
      if (!sent.every(isUseless)) return false
      if (bears(onStem, stem)) return `三传没有一处可靠，只有干上${onStem}生日干：放下旧事，守住眼前的依靠。`
      return (
        onBranch === lodge &&
        bears(branch, stem) &&
        `三传没有一处可靠，日干却去投靠生它的${branch}：放下旧事，换个地方就有活路。`
      )
    },
  ],
  [
    10,
    '朽木难雕别作为',
    '凶',
    '旧路已朽，宜换行当',
    ({ sent: [first], isVoid, plate }) =>
      first === '卯' &&
      isVoid('卯') &&
      '申酉戌'.includes(plate.under('卯')) &&
      `初传卯木落空，又坐在${plate.under('卯')}上：原来的路走不通，宜换行当或换办法。`,
  ],
  [
    11,
    '众鬼虽彰全不畏',
    '吉',
    '鬼多有制，不必害怕',
    (lesson) => {
      const { sent, relative, onStem, onBranch, plate, stem } = lesson
      const ghosts = sent.filter((branch) => relative(branch) === '官鬼').length
      const help = oneOf(lesson, [onStem, onBranch], '子孙', '父母')
      if (help && (ghosts >= 2 || isAll(lesson, '官鬼')))
        return `三传官鬼虽多，${help === onStem ? '干' : '支'}上${help}（${relative(help)}）能化解：看着吓人，其实不怕。`
      return (
        isAll(lesson, '子孙') &&
        sent.every((branch) => rules(plate.rider(branch), stem)) &&
        '三传的天将都来克日干，幸好三传全是子孙，挡得住：有惊无险。'
      )
    },
  ],
  [
    12,
    '虽忧狐假虎威仪',
    '平',
    '借势自保，不宜离位',
    ({ onStem, relative, lodge }) =>
      ['官鬼', '子孙'].includes(relative(onStem)) &&
      rules(lodge, onStem) &&
      `干上${onStem}${relative(onStem) === '官鬼' ? '要克' : '要耗'}日干，却被下面的${lodge}镇住：守在原地才安全，一离开就失了依靠。`,
  ],
  [
    13,
    '鬼贼当时无畏忌',
    '平',
    '鬼旺未发，过季要防',
    (lesson) => {
      const element = commonElement(lesson)
      return (
        !!element &&
        lesson.relative(element) === '官鬼' &&
        seasonalState(element, lesson.pillars.month[1]!) === '旺' &&
        `三传合成官鬼，${element}正当令：眼下还不来害人，过了这个季节要当心。`
      )
    },
  ],
  [
    14,
    '传财太旺反财亏',
    '凶',
    '财太多，贪则有失',
    (lesson) => isAll(lesson, '妻财') && `三传${madeOf(lesson, '妻财')}财：财多身弱，贪多反而有失。`,
  ],
  [
    15,
    '脱上逢脱防虚诈',
    '凶',
    '层层外漏，防受骗',
    ({ stem, onStem, plate }) => {
      const general = plate.rider(onStem)
      if (!bears(stem, onStem) || !(bears(onStem, general) || general === '玄武')) return false
      return `日干生干上${onStem}，${general === '玄武' ? '又乘玄武' : `${onStem}又生${general}`}：一层层往外漏，提防受骗。`
    },
  ],
  [
    16,
    '空上乘空事莫追',
    '凶',
    '空话连篇，不必追',
    ({ onStem, stem, isVoid, plate }) =>
      plate.rider(onStem) === '天空' &&
      (isVoid(onStem) || bears(stem, onStem)) &&
      `干上${onStem}${isVoid(onStem) ? '落空' : '耗日干'}，又乘天空：话说得好听，没有实事，不必追。`,
  ],
  [
    17,
    '进茹空亡宜退步',
    '凶',
    '前面是空，宜退一步',
    ({ sent, isHollow }) =>
      isRow(sent, 1) && sent.every(isHollow) && `三传${sent.join('')}步步向前，却全落空：宜退一步再看。`,
  ],
  [
    18,
    '踏脚空亡进用宜',
    '平',
    '退路踏空，宜往前',
    ({ sent, isHollow }) =>
      (isRow(sent, -1) || isRow(sent, -2)) &&
      isHollow(sent[0]) &&
      isHollow(sent[1]) &&
      `三传${sent.join('')}一步步后退，脚下踏空：退不得，反而应该往前。`,
  ],
  [
    19,
    '胎财生气妻怀孕',
    '吉',
    '胎逢生气，孕事有喜',
    (lesson) => {
      const found = womb(lesson, '生气')
      return !!found && `日干的胎神${found}正是本月生气：问孕事有喜。`
    },
  ],
  [
    20,
    '胎财死气损胎推',
    '凶',
    '胎逢死气，孕事小心',
    (lesson) => {
      const found = womb(lesson, '死气')
      return !!found && `日干的胎神${found}正是本月死气：问孕事要听医生的，按时检查。`
    },
  ],
  [
    21,
    '交车相合交关利',
    '吉',
    '交叉相合，利合作',
    ({ onStem, onBranch, branch, lodge }) =>
      branchesCombine(onStem, branch) &&
      branchesCombine(onBranch, lodge) &&
      `干上${onStem}合日支${branch}，支上${onBranch}合日干所寄的${lodge}：双方都愿意，利合作和交易。`,
  ],
  [
    22,
    '上下皆合两心齐',
    '吉',
    '上下相合，两心齐',
    ({ onStem, onBranch, branch, lodge }) => {
      if (branchesCombine(onStem, onBranch))
        return `干上${onStem}与支上${onBranch}相合：彼此一条心，事情好商量。`
      return (
        branchesCombine(onStem, lodge) &&
        branchesCombine(onBranch, branch) &&
        `干上${onStem}合${lodge}，支上${onBranch}合${branch}：上下同心，事情好商量。`
      )
    },
  ],
  [
    23,
    '彼求我事支传干',
    '吉',
    '别人有求于我',
    ({ onStem, onBranch, branch, lodge, sent: [first, , last] }) => {
      if (onStem === branch && branch !== lodge) return `日支${branch}来到干上：别人找上门来，有求于我。`
      return (
        first === onBranch &&
        last === onStem &&
        first !== last &&
        `三传从支上${first}走到干上${last}：别人有求于我，事情会自己找上门。`
      )
    },
  ],
  [
    24,
    '我求彼事干传支',
    '平',
    '我有求于人，要主动',
    ({ onStem, onBranch, sent: [first, , last] }) =>
      first === onStem &&
      last === onBranch &&
      first !== last &&
      `三传从干上${first}走到支上${last}：是我有求于人，要主动上门，放低身段。`,
  ],
  [
    25,
    '金日逢丁凶祸动',
    '凶',
    '金日逢丁，防突变',
    (lesson) => {
      const found = '庚辛'.includes(lesson.stem) && withFire(lesson)
      return !!found && `${found}带着旬中的丁火，克动${lesson.stem}金：会有突然的变动，防意外。`
    },
  ],
  [
    26,
    '水日逢丁财动之',
    '平',
    '水日逢丁，钱财在动',
    (lesson) => {
      const found = '壬癸'.includes(lesson.stem) && withFire(lesson)
      return !!found && `${found}带着旬中的丁火，是${lesson.stem}水的财：钱要动了，或有婚事、远方汇来的款。`
    },
  ],
  [
    27,
    '传财化鬼财休觅',
    '凶',
    '财里带祸，不宜强求',
    (lesson) => {
      const element = mainElement(lesson)
      const ghost = oneOf(lesson, [lesson.onStem, lesson.onBranch], '官鬼')
      return (
        !!element &&
        !!ghost &&
        lesson.relative(element) === '妻财' &&
        `三传的${element}是财，却去生${ghost === lesson.onStem ? '干' : '支'}上官鬼${ghost}：这笔钱带着麻烦，不宜强求。`
      )
    },
  ],
  [
    28,
    '传鬼化财钱险危',
    '平',
    '险中有财',
    (lesson) => {
      const inside = oneOf(lesson, [...lesson.sent], '妻财')
      if (inside && isAll(lesson, '官鬼')) return `三传合成官鬼，中间夹着财${inside}：钱能到手，但担着风险。`
      const debt = oneOf(lesson, [lesson.onStem, lesson.onBranch], '妻财')
      return !!debt && isAll(lesson, '子孙') && `三传的子孙生出${debt}之财：旧账可以讨回来。`
    },
  ],
  [
    29,
    '眷属丰盈居狭宅',
    '平',
    '人旺屋窄',
    (lesson) => {
      const { stem, branch } = lesson
      const element = mainElement(lesson)
      return (
        !!element &&
        bears(element, stem) &&
        (bears(branch, element) || rules(element, branch)) &&
        `三传的${element}生日干，却${rules(element, branch) ? '克' : '耗'}日支${branch}：人得力，住处（或对方）吃亏。`
      )
    },
  ],
  [
    30,
    '屋宅宽广致人衰',
    '凶',
    '屋宽人衰',
    (lesson) => {
      const { stem, branch } = lesson
      const element = mainElement(lesson)
      return (
        !!element &&
        bears(element, branch) &&
        (bears(stem, element) || rules(element, stem)) &&
        `三传的${element}生日支${branch}，却${rules(element, stem) ? '克' : '耗'}日干：外面体面，人吃力；便宜归了对方。`
      )
    },
  ],
  [
    31,
    '三传递生人举荐',
    '吉',
    '递相生助，有人举荐',
    (lesson) => {
      const chain = chainOf(lesson, bears)
      return !!chain && `${chain.join('生')}，再生日干：一个接一个地引荐，有人提携。`
    },
  ],
  [
    32,
    '三传互克众人欺',
    '凶',
    '递相克伐，众人相欺',
    (lesson) => {
      const chain = chainOf(lesson, rules)
      return !!chain && `${chain.join('克')}，再克日干：几方面一起来压，别硬顶。`
    },
  ],
  [
    33,
    '有始无终难变易',
    '平',
    '生墓相接，始终不同',
    ({ stem, sent: [first, , last] }) => {
      const [birth, grave] = [stageOf(stem, '生'), stageOf(stem, '墓')]
      if (first === birth && last === grave)
        return `初传${first}是日干的长生，末传${last}是墓：开头好，收尾难。`
      return (
        first === grave && last === birth && `初传${first}是日干的墓，末传${last}是长生：先难后易，越走越亮。`
      )
    },
  ],
  [
    34,
    '苦去甘来乐里悲',
    '平',
    '苦乐相倚',
    ({ stem, branch, onStem, onBranch, method, sent: [first, middle, last] }) => {
      if (rules(first, stem) && bears(last, middle) && bears(middle, first) && rules(last, first))
        return `初传${first}克日干，末传${last}又把它克住：先受些苦，后来转好。`
      if (stem === '戊' && method === '伏吟')
        return `末传${last}克日干，却又生初传${first}来帮日干：先受些苦，后来转好。`
      return (
        onStem === stageOf(stem, '生') &&
        onBranch === stageOf(branch, '生') &&
        bears(stem, onBranch) &&
        bears(branch, onStem) &&
        `干上${onStem}、支上${onBranch}都是长生，却又互相耗泄：高兴时留一分小心。`
      )
    },
  ],
  [
    35,
    '人宅受脱俱招盗',
    '凶',
    '人宅俱耗，防失盗',
    ({ stem, branch, onStem, onBranch }) => {
      if (bears(stem, onStem) && bears(branch, onBranch))
        return `干上${onStem}耗日干，支上${onBranch}耗日支：人和家都在破费，防失盗。`
      return (
        bears(branch, onStem) &&
        bears(stem, onBranch) &&
        `干上${onStem}耗日支，支上${onBranch}耗日干：彼此都想占便宜，结果都破费。`
      )
    },
  ],
  [
    36,
    '干支皆败势倾颓',
    '凶',
    '干支皆败，势在下坡',
    ({ stem, branch, onStem, onBranch }) =>
      onStem === stageOf(stem, '败') &&
      onBranch === stageOf(branch, '败') &&
      `干上${onStem}、支上${onBranch}都是败地：势头在走下坡，别去揭人短处，免得牵出自己的。`,
  ],
  [
    37,
    '末助初兮三等论',
    '平',
    '背后有人推动',
    ({ sent: [first, , last], relative }) => {
      if (!bears(last, first)) return false
      const meanings: Partial<Record<Relative, string>> = {
        父母: '暗中有人扶助',
        妻财: '有人在背后送钱送机会',
        官鬼: '背后有人挑拨，先找出这个人',
      }
      const meaning = meanings[relative(first)]
      return !!meaning && `末传${last}生初传${first}（${relative(first)}）：${meaning}。`
    },
  ],
  [
    38,
    '闭口卦体两般推',
    '平',
    '闭口之象，问不出实情',
    ({ plate, decadeHead }) => {
      const above = plate.over(decadeHead)
      const isLast = above === branchFrom(decadeHead, 9)
      return (
        (isLast || plate.rider(above) === '玄武') &&
        `旬首${decadeHead}上是${isLast ? `旬尾${above}` : `玄武所乘的${above}`}：知情的人不肯开口，问话难得实情。`
      )
    },
  ],
  [
    39,
    '太阳照武宜擒贼',
    '吉',
    '贼在明处，可以查到',
    ({ plate, general }) =>
      plate.rider(general) === '玄武' && `玄武落在月将${general}上，像被太阳照着：失物和贼都查得出来。`,
  ],
  [
    40,
    '后合占婚岂用媒',
    '平',
    '私情在先，不用媒人',
    (lesson) => {
      const [bride, match] = ['天后', '六合'].map((general) =>
        withGeneral(lesson, sixPlaces(lesson), general),
      )
      return (
        !!bride && !!match && `天后乘${bride}、六合乘${match}同在课传：男女之间早有情意，婚事用不着媒人。`
      )
    },
  ],
  [
    41,
    '富贵干支逢禄马',
    '吉',
    '禄马相逢，升迁加薪',
    ({ onStem, onBranch, branch, stem }) =>
      onStem === horseBranch(branch) &&
      onBranch === spiritOf('日禄', stem) &&
      `干上${onStem}是驿马，支上${onBranch}是日禄：利升迁加薪；平常人主搬动。`,
  ],
  [
    42,
    '尊崇传内遇三奇',
    '吉',
    '三奇入传，逢凶化吉',
    (lesson) => {
      const found = wondersOf(lesson)
      return !!found && `三传${lesson.sent.join('')}带出${found}三奇：有尊贵之气，小灾小难自己会消。`
    },
  ],
  [
    43,
    '害贵讼直作屈断',
    '凶',
    '有理难伸，不宜告状',
    (lesson) => {
      const { nobles, plate, sent, branch } = lesson
      for (const noble of sixPlaces(lesson).filter((each) => nobles.includes(each))) {
        const harmed = [plate.under(noble), sent[0], branch].find((other) => branchesHarm(noble, other))
        if (harmed) return `贵人${noble}与${harmed}相害：有理也说不清，不宜告状，宁可私下和解。`
      }
      return false
    },
  ],
  [
    44,
    '课传俱贵转无依',
    '凶',
    '贵人太多，无人做主',
    ({ nobles, sent, uppers }) =>
      ([...nobles].every((noble) => sent.includes(noble)) ||
        uppers.every((upper) => nobles.includes(upper))) &&
      `昼贵${nobles[0]}、夜贵${nobles[1]}挤在一起：管事的人太多，反而没人做主。`,
  ],
  [
    45,
    '昼夜贵加求两贵',
    '吉',
    '两位贵人相见',
    ({ nobles, plate }) => {
      const [byDay, byNight] = [nobles[0]!, nobles[1]!]
      if (plate.over(byDay) === byNight) return `夜贵${byNight}加在昼贵${byDay}上：贵人见贵人，可借两处之力。`
      return plate.over(byNight) === byDay && `昼贵${byDay}加在夜贵${byNight}上：贵人见贵人，可借两处之力。`
    },
  ],
  [
    46,
    '贵人差迭事参差',
    '平',
    '贵人错位，答复不一',
    ({ nobles, plate }) =>
      '酉戌亥子丑寅'.includes(plate.under(nobles[0]!)) &&
      '卯辰巳午未申'.includes(plate.under(nobles[1]!)) &&
      `昼贵${nobles[0]}在夜方，夜贵${nobles[1]}在昼方：各人说法不一，求人要认准一个。`,
  ],
  [
    47,
    '贵虽在狱宜临干',
    '吉',
    '贵人临身，肯出力',
    ({ stem, onStem, nobles }) =>
      '乙辛'.includes(stem) &&
      nobles.includes(onStem) &&
      `贵人${onStem}虽坐在狱地，正好临着日干：他自己不得意，却肯为你出力。`,
  ],
  [
    48,
    '鬼乘天乙乃神祇',
    '平',
    '压力来自上面，并无恶意',
    ({ onStem, onBranch, sent: [first], nobles, relative }) => {
      const found = [onStem, onBranch, first].find(
        (branch) => nobles.includes(branch) && relative(branch) === '官鬼',
      )
      return !!found && `官鬼${found}本身就是贵人：压力来自上面，不是恶意，恭敬应对就能化解。`
    },
  ],
  [
    49,
    '两贵受克难干贵',
    '凶',
    '贵人自顾不暇',
    ({ nobles, plate }) =>
      [...nobles].every((noble) => rules(plate.under(noble), noble)) &&
      `昼贵${nobles[0]}、夜贵${nobles[1]}都坐在克自己的地方：自顾不暇，这时候求人没有用。`,
  ],
  [
    50,
    '二贵皆空虚喜期',
    '凶',
    '贵人落空，空欢喜',
    ({ nobles, isHollow }) =>
      [...nobles].every(isHollow) && `昼贵${nobles[0]}、夜贵${nobles[1]}都落空：答应了也是空欢喜。`,
  ],
  [
    51,
    '魁度天门关隔定',
    '凶',
    '关口阻隔',
    ({ sent: [first], plate }) =>
      first === '戌' && plate.under('戌') === '亥' && '戌加在亥上发动：关口有阻，进不去，见不着。',
  ],
  [
    52,
    '罡塞鬼户任谋为',
    '吉',
    '鬼门已塞，可以放手',
    ({ plate }) => plate.over('寅') === '辰' && '辰加在寅上，堵住了鬼门：可以放手去做，没人暗中使坏。',
  ],
  [
    53,
    '两蛇夹墓凶难免',
    '凶',
    '蛇夹日墓，久缠难脱',
    ({ stem, plate }) => {
      const grave = stageOf(stem, '墓')
      return (
        plate.under(grave) === '巳' &&
        plate.rider(grave) === '螣蛇' &&
        `日墓${grave}被上下两重蛇夹住：旧病、旧事缠得久，要下决心了断。`
      )
    },
  ],
  [
    54,
    '虎视逢虎力难施',
    '凶',
    '虎视又逢虎，惊上加惊',
    (lesson) => {
      const found = lesson.method === '昴星' && withGeneral(lesson, sixPlaces(lesson), '白虎')
      return !!found && `本是虎视眈眈的课，又见白虎乘${found}：惊上加惊，不要硬闯。`
    },
  ],
  [
    55,
    '所谋多拙逢罗网',
    '凶',
    '如入罗网，宜守',
    ({ plate, onStem, onBranch }) =>
      plate.offset === 1 &&
      `干上${onStem}、支上${onBranch}都挡在前一位：像进了网，守着不动没事，一动就缠住。`,
  ],
  [
    56,
    '天网自裹己招非',
    '凶',
    '麻烦是自己招的',
    ({ onStem, stem, birth }) =>
      onStem === stageOf(stem, '墓') &&
      onStem === birth[1] &&
      `日墓${onStem}盖在干上，又正是你的本命：麻烦是自己招来的，先从自己改起。`,
  ],
  [
    57,
    '费有余而得不足',
    '凶',
    '付出多，所得少',
    ({ onStem, relative, isVoid }) =>
      relative(onStem) === '父母' && isVoid(onStem) && `生日干的${onStem}落了空：付出多，所得少。`,
  ],
  [
    58,
    '用破身心无所归',
    '凶',
    '财已残破，白忙一场',
    (lesson) => {
      const { sent, relative, isHollow, isVoid } = lesson
      const [first, middle, last] = sent
      const isBroken = rules(below(lesson, first), first) || isHollow(first) || isVoid(last)
      return (
        relative(first) === '妻财' &&
        isBroken &&
        [middle, last].every((branch) => isHollow(branch) || relative(branch) === '官鬼') &&
        `初传${first}是财，却已残破，后面${middle}${last}又没有着落：容易白忙一场。`
      )
    },
  ],
  [
    59,
    '华盖覆日人昏晦',
    '凶',
    '墓神盖日，看不清',
    ({ onStem, stem }) =>
      onStem === stageOf(stem, '墓') && `日墓${onStem}盖在日干上：看不清、说不明，防受冤枉。`,
  ],
  [
    60,
    '太阳射宅屋光辉',
    '吉',
    '太阳照宅',
    ({ onBranch, general }) =>
      onBranch === general && `月将${onBranch}照在日支上：家里亮堂，住处向阳，有喜气。`,
  ],
  [
    61,
    '干乘墓虎无占病',
    '凶',
    '墓虎临身，早点看医生',
    (lesson) => {
      const grave = stageOf(lesson.stem, '墓')
      return (
        [lesson.onStem, ...lesson.sent].includes(grave) &&
        lesson.plate.rider(grave) === '白虎' &&
        `日墓${grave}乘白虎：身上不舒服就早点去看医生，看过就安心。`
      )
    },
  ],
  [
    62,
    '支乘墓虎有伏尸',
    '凶',
    '墓虎临宅，家中不安',
    ({ onBranch, stem, branch, plate }) =>
      [stageOf(stem, '墓'), stageOf(branch, '墓')].includes(onBranch) &&
      plate.rider(onBranch) === '白虎' &&
      `支上${onBranch}是墓，又乘白虎：家中不安宁，有旧事、旧物要清理。`,
  ],
  [
    63,
    '彼此全伤防两损',
    '凶',
    '两边都受伤',
    ({ onStem, onBranch, stem, branch }) =>
      rules(onStem, stem) &&
      rules(onBranch, branch) &&
      `干上${onStem}克日干，支上${onBranch}克日支：两边都受伤，争下去没有赢家。`,
  ],
  [
    64,
    '夫妇芜淫各有私',
    '凶',
    '各怀心思',
    ({ onStem, onBranch, stem, branch }) => {
      if (rules(onBranch, stem) && rules(onStem, branch))
        return `支上${onBranch}克日干，干上${onStem}克日支：彼此各怀心思，先答应的后来会变。`
      return (
        rules(stem, onBranch) &&
        rules(branch, onStem) &&
        `日干克支上${onBranch}，日支克干上${onStem}：彼此各怀心思，关系有散开的趋势。`
      )
    },
  ],
  [
    65,
    '干墓并关人宅废',
    '凶',
    '墓与关并，宜休整',
    ({ sent: [first], stem, pillars }) =>
      first === stageOf(stem, '墓') &&
      first === '丑辰未戌'[Math.floor(mod(branches.indexOf(pillars.month[1]!) - 2, 12) / 3)] &&
      `初传${first}是日墓，又是本季的关神：人和家都在走弱，宜休整，不宜扩张。`,
  ],
  [
    66,
    '支坟财并旅程稽',
    '凶',
    '货压路阻',
    ({ sent: [first], onBranch, branch, relative }) => {
      const grave = stageOf(branch, '墓')
      return (
        [first, onBranch].includes(grave) &&
        relative(grave) === '妻财' &&
        `${grave}是财，又是日支的墓：买卖压货，行程耽搁。`
      )
    },
  ],
  [
    68,
    '制鬼之位乃良医',
    '吉',
    '有制有解',
    (lesson) => {
      const ghost = oneOf(lesson, sixPlaces(lesson), '官鬼')
      const healer = oneOf(lesson, [lesson.onStem, lesson.onBranch], '子孙')
      return (
        !!ghost &&
        !!healer &&
        `官鬼${ghost}虽现，${healer === lesson.onStem ? '干' : '支'}上子孙${healer}能制住它：有良医，有解法。`
      )
    },
  ],
  [
    69,
    '虎乘遁鬼殃非浅',
    '凶',
    '暗处有伤',
    (lesson) => {
      const tiger = withGeneral(lesson, everyUpper(lesson), '白虎')
      const hidden = tiger && lesson.decadeStem(tiger)
      return (
        !!hidden &&
        rules(hidden, lesson.stem) &&
        `白虎所乘的${tiger}暗带${hidden}，克日干：伤害来自暗处，要多留心。`
      )
    },
  ],
  [
    70,
    '鬼临三四讼灾随',
    '凶',
    '官非病痛相随',
    ({ uppers, relative }) =>
      relative(uppers[2]!) === '官鬼' &&
      relative(uppers[3]!) === '官鬼' &&
      `第三、四课的${uppers[2]}${uppers[3]}都是官鬼：麻烦容易一件接一件，挑最急的先办。`,
  ],
  [
    71,
    '病符克宅全家患',
    '凶',
    '病符入宅，留意家人健康',
    ({ onBranch, branch, pillars }) =>
      onBranch === spiritOf('病符', pillars.year[1]!) &&
      rules(onBranch, branch) &&
      `支上${onBranch}是今年的病符，又克日支：家里人容易一个接一个累着，大家都早些休息。`,
  ],
  [
    72,
    '丧吊全逢挂缟衣',
    '凶',
    '丧吊全逢，多看望老人',
    ({ onStem, onBranch, pillars }) => {
      const pair = (['丧门', '吊客'] as const).map((name) => spiritOf(name, pillars.year[1]!))
      return (
        onStem !== onBranch &&
        pair.includes(onStem) &&
        pair.includes(onBranch) &&
        `干上${onStem}、支上${onBranch}是今年的丧门和吊客：旧名吓人，只说多去看望老人。`
      )
    },
  ],
  [
    73,
    '前后逼迫难进退',
    '凶',
    '进退两难',
    (lesson) => {
      const [first] = lesson.sent
      const [under, over] = [below(lesson, first), lesson.plate.over(first)]
      return (
        rules(under, first) &&
        rules(over, first) &&
        `初传${first}坐着受${under}克，回到本位又受${over}克：进退两难，宜停下来等。`
      )
    },
  ],
  [
    74,
    '空空如也事休追',
    '平',
    '三传皆空，好坏都没有',
    ({ sent, isHollow }) =>
      sent.every(isHollow) && `三传${sent.join('')}全落空：好事成不了，坏事也就过去了。`,
  ],
  [
    75,
    '宾主不投刑在上',
    '凶',
    '相刑不和',
    ({ onStem, onBranch, sent }) => {
      if (onStem !== onBranch && punishedBranch(onStem) === onBranch && punishedBranch(onBranch) === onStem)
        return `干上${onStem}与支上${onBranch}相刑：彼此失礼，话不投机。`
      if ([onStem, onBranch].every((branch) => punishedBranch(branch) === branch))
        return `干上${onStem}、支上${onBranch}都是自刑：各人跟自己过不去，谈不拢。`
      return (
        ['寅巳申', '丑戌未'].some((row) => [...row].every((branch) => sent.includes(branch))) &&
        `三传${sent.join('')}连环相刑：恩情容易变成怨气，先把话说清。`
      )
    },
  ],
  [
    76,
    '彼此猜忌害相随',
    '凶',
    '互相猜忌',
    ({ onStem, onBranch, lodge, branch }) => {
      const isHarmful =
        branchesHarm(onStem, onBranch) ||
        (branchesHarm(onStem, lodge) && branchesHarm(onBranch, branch)) ||
        (branchesHarm(onStem, branch) && branchesHarm(onBranch, lodge))
      return isHarmful && `干上${onStem}、支上${onBranch}带着六害：彼此猜忌，有话当面说。`
    },
  ],
  [
    77,
    '互生俱生凡事益',
    '吉',
    '互相生助',
    ({ onStem, onBranch, stem, branch }) => {
      if (bears(onStem, stem) && bears(onBranch, branch))
        return `干上${onStem}生日干，支上${onBranch}生日支：两边都得益。`
      return (
        bears(onStem, branch) &&
        bears(onBranch, stem) &&
        `干上${onStem}生日支，支上${onBranch}生日干：你帮我，我帮你，两边都得益。`
      )
    },
  ],
  [
    78,
    '互旺皆旺坐谋宜',
    '吉',
    '彼此都旺，坐着等',
    (lesson) => {
      const { stem, branch, lodge, onStem, onBranch } = lesson
      // Earth has no peak of its own.
      const hasPeaks = elementOf(stem) !== '土' && elementOf(branch) !== '土' && lodge !== branch
      return (
        hasPeaks &&
        isAtStage(lesson, '旺') &&
        `干上${onStem}、支上${onBranch}都在旺地：坐在原位就能兴旺，不必到外面去求。`
      )
    },
  ],
  [
    79,
    '干支值绝凡谋决',
    '平',
    '宜了结旧事',
    (lesson) =>
      isAtStage(lesson, '绝') &&
      `干上${lesson.onStem}、支上${lesson.onBranch}都是绝地：宜了结旧事，不宜开新头。`,
  ],
  [
    80,
    '人宅皆死各衰羸',
    '凶',
    '气数将尽，宜歇息',
    (lesson) =>
      isAtStage(lesson, '死') &&
      `干上${lesson.onStem}、支上${lesson.onBranch}都是死地（说气的强弱）：精力用尽，歇一歇。`,
  ],
  [
    81,
    '传墓入墓分憎爱',
    '平',
    '初传入墓',
    ({ sent: [first, ...later], relative }) => {
      const grave = stageOf(first, '墓')
      if (elementOf(first) === '土' || !later.includes(grave)) return false
      const isWelcome = ['官鬼', '子孙'].includes(relative(first))
      return `初传${first}（${relative(first)}）后来走进墓地${grave}：${isWelcome ? '烦恼自己会收场' : '好事到后来会停住'}。`
    },
  ],
  [
    82,
    '不行传者考初时',
    '平',
    '后路落空，只看开头',
    ({ sent: [first, middle, last], isHollow }) =>
      !isHollow(first) &&
      isHollow(middle) &&
      isHollow(last) &&
      `中传${middle}、末传${last}都落空：事情走不远，只看初传${first}就够了。`,
  ],
  [
    83,
    '万事喜忻三六合',
    '吉',
    '三合带六合，事易成',
    (lesson) => {
      const { sent, onStem, onBranch } = lesson
      if (!trineCentre(lesson)) return false
      const found = [onStem, onBranch].find((upper) => sent.some((branch) => branchesCombine(upper, branch)))
      return (
        !!found &&
        `三传${sent.join('')}成三合，${found === onStem ? '干' : '支'}上${found}又来六合：众人齐心，事情能成。`
      )
    },
  ],
  [
    84,
    '合中犯煞蜜中砒',
    '凶',
    '合中有刺',
    (lesson) => {
      const { sent, onStem, onBranch } = lesson
      const centre = trineCentre(lesson)
      if (!centre) return false
      const found = [onStem, onBranch].find((upper) => clashesOrHurts(upper, centre))
      if (!found) return false
      const place = `${found === onStem ? '干' : '支'}上${found}`
      const hurt =
        found === centre
          ? `${place}又与${centre}自刑`
          : `${place}却${clashesOrHurts(found, centre)}着${centre}`
      return `三传${sent.join('')}成三合，${hurt}：说得甜，里面有刺，防人中途变卦。`
    },
  ],
  [
    85,
    '初遭夹克不由己',
    '凶',
    '上下夹克，身不由己',
    (lesson) => {
      const [first] = lesson.sent
      const [under, general] = [below(lesson, first), lesson.plate.rider(first)]
      return (
        rules(under, first) &&
        rules(general, first) &&
        `初传${first}下被${under}克，上被${general}克：身不由己，受人驱使。`
      )
    },
  ],
  [
    86,
    '将逢内战所谋危',
    '凶',
    '内部先乱',
    ({ sent: [first], plate }) =>
      rules(first, plate.rider(first)) &&
      `初传${first}克着自己所乘的${plate.rider(first)}：问题出在内部，快成的时候会有人搅局。`,
  ],
  [
    87,
    '人宅坐墓甘招晦',
    '凶',
    '自己走进暗处',
    ({ plate, lodge, stem, branch }) => {
      const seats = [plate.under(lodge), plate.under(branch)]
      const graves = [stageOf(stem, '墓'), stageOf(branch, '墓')]
      return (
        (seats.join() === graves.join() || seats.toReversed().join() === graves.join()) &&
        `日干所寄的${lodge}坐在${seats[0]}上，日支${branch}坐在${seats[1]}上，都是墓地：不顺是自己选的，也能自己走出来。`
      )
    },
  ],
  [
    88,
    '干支乘墓各昏迷',
    '凶',
    '彼此都糊涂',
    (lesson) =>
      isAtStage(lesson, '墓') &&
      `干上${lesson.onStem}、支上${lesson.onBranch}都是墓：两边都在雾里，先弄清楚再决定。`,
  ],
  [
    89,
    '任信丁马须言动',
    '平',
    '伏而终动',
    ({ method, sent, decadeStem, branch }) => {
      if (method !== '伏吟') return false
      const found = sent.find((each) => decadeStem(each) === '丁' || each === horseBranch(branch))
      return (
        !!found &&
        `伏吟本来不动，但传中${found}是${found === horseBranch(branch) ? '驿马' : '旬丁'}：静不下来，终究要动。`
      )
    },
  ],
  [
    90,
    '来去俱空岂动宜',
    '平',
    '来去皆空，动不了',
    ({ method, sent, isHollow }) =>
      method === '返吟' &&
      sent.every(isHollow) &&
      `返吟主来回走动，三传${sent.join('')}却全落空：看着要动，其实动不了。`,
  ],
  [
    91,
    '虎临干鬼凶速速',
    '凶',
    '白虎带鬼，来势急',
    (lesson) => {
      const found = withGeneral(lesson, sixPlaces(lesson), '白虎')
      return (
        !!found && lesson.relative(found) === '官鬼' && `白虎乘官鬼${found}来克日干：麻烦来得快，先避开风头。`
      )
    },
  ],
  [
    92,
    '龙加生气吉迟迟',
    '吉',
    '福气来得慢而稳',
    ({ onStem, stem, plate, pillars }) =>
      bears(onStem, stem) &&
      plate.rider(onStem) === '青龙' &&
      onStem === spiritOf('生气', pillars.month[1]!) &&
      `干上${onStem}生日干，乘青龙，又是本月生气：福气来得慢，但稳当。`,
  ],
  [
    95,
    '六爻现卦防其克',
    '平',
    '一类独旺，另一类受损',
    (lesson) => {
      const hurt: Record<Relative, string> = {
        妻财: '长辈的事要多留心',
        父母: '晚辈的事要多留心',
        子孙: '工作、功名受影响',
        官鬼: '自己和兄弟要多保重',
        兄弟: '钱财和伴侣受影响',
      }
      const found = (Object.keys(hurt) as Relative[]).find((relative) => isAll(lesson, relative))
      return !!found && `三传${madeOf(lesson, found)}${found}：${hurt[found]}。`
    },
  ],
]

function isRow(sent: readonly string[], steps: number): boolean {
  return [0, 1].every((at) => stepsFrom(sent[at]!, sent[at + 1]!) === mod(steps, 12))
}

/** 胎神, when the month gives it life or takes it. For 甲 to 丁 the sources disagree. */
function womb(lesson: LiurenLesson, breath: '生气' | '死气'): string | undefined {
  const found = stageOf(lesson.stem, '胎')
  const counts = '戊己庚辛壬癸'.includes(lesson.stem) && sixPlaces(lesson).includes(found)
  return counts && found === spiritOf(breath, lesson.pillars.month[1]!) ? found : undefined
}

/** 旬丁 among the lessons and transmissions. */
const withFire = (lesson: LiurenLesson) =>
  everyUpper(lesson).find((branch) => lesson.decadeStem(branch) === '丁')

/** The transmissions in the order in which each acts on the next, and the last on the day's stem. */
function chainOf(
  { sent, stem }: LiurenLesson,
  acts: (one: string, other: string) => boolean,
): string[] | undefined {
  return [[...sent], sent.toReversed()].find(
    (chain) => acts(chain[0]!, chain[1]!) && acts(chain[1]!, chain[2]!) && acts(chain[2]!, stem),
  )
}

export function findPatterns(lesson: LiurenLesson): FoundPattern[] {
  return patterns.flatMap(([line, title, luck, brief, find]) => {
    const text = find(lesson)
    return text ? [{ line, title, luck, brief, text }] : []
  })
}
