import type { LunduanSection, LunduanTone } from '../../../../contracts/bazi/lunduan.ts'
import { stemsCombine, trines } from '../../../calendar/branch-relations.ts'
import { elementBornBy, elementRelation, seasonalState } from '../../../calendar/element-relation.ts'
import { branchElement, nayin, nayinElement, stemElement } from '../../../calendar/ganzhi.ts'
import { lineOf } from '../../../classics/listener.ts'
import { specialPillars } from '../../bazi/chart.ts'
import { calledPillars, classicItem, type ClassicLine, type ClassicTopics } from '../classic-item.ts'
import type { Judged } from '../judged.ts'
import { tellSelf } from '../plain-words.ts'
import { standingOf } from '../standing.ts'
import { tellWeight, tellWhere } from '../telling.ts'

/**
 * 玉照定真经 takes the year's pillar for the person, listens to the sounds of the pillars (纳音), and counts the month of
 * conception (胎元) among them. Its commentary gives a chart to most lines, by which they are tested.
 */

interface Pillar {
  /** 年柱, 月柱, 日柱, 时柱 or 胎元. */
  name: string
  pillar: string
  stem: string
  branch: string
  /** The element of its sound. */
  sound: string
}

interface Chart {
  /** From the year to the hour, as far as they are known. */
  pillars: Pillar[]
  conception: Pillar
  year: Pillar
  month: Pillar
  /** The day, and the hour when it is known. */
  later: Pillar[]
}

/** The pillars that meet a condition, or none. */
type Met = Pillar[] | undefined

function chartOf({ pillars }: Judged): Chart {
  const read = (name: string, pillar: string): Pillar => ({
    name,
    pillar,
    stem: pillar[0]!,
    branch: pillar[1]!,
    sound: nayinElement(pillar),
  })
  const known = calledPillars(pillars).map(([name, pillar]) => read(name, pillar))
  const [year, month, ...later] = known as [Pillar, Pillar, ...Pillar[]]
  return { pillars: known, year, month, later, conception: read('胎元', specialPillars({ pillars }).taiYuan) }
}

const every = (...parts: Met[]): Met =>
  parts.every((part) => part) ? [...new Set(parts.flatMap((part) => part!))] : undefined

const some = (found: Pillar[], least = 1): Met => (found.length >= least ? found : undefined)
const when = (is: boolean, ...pillars: Pillar[]): Met => (is ? pillars : undefined)

const withStem = (pillars: Pillar[], stems: string) => pillars.filter(({ stem }) => stems.includes(stem))
const withBranch = (pillars: Pillar[], branches: string) =>
  pillars.filter(({ branch }) => branches.includes(branch))

/** Each of these branches, in any pillar. */
const allBranches = (pillars: Pillar[], branches: string): Met =>
  every(...[...branches].map((branch) => some(withBranch(pillars, branch))))
const allStems = (pillars: Pillar[], stems: string): Met =>
  every(...[...stems].map((stem) => some(withStem(pillars, stem))))
const bothPillars = ({ pillars }: Chart, one: string, other: string): Met =>
  every(
    some(pillars.filter(({ pillar }) => pillar === one)),
    some(pillars.filter(({ pillar }) => pillar === other)),
  )

const rules = (one: string, other: string) => elementRelation(one, other) === 'rules'

/** The three branches of an element together; earth has its four, of which three are enough. */
function fullGroup(pillars: Pillar[], element: string): Met {
  const trine = trines.find((each) => branchElement(each[1]!) === element)
  if (trine) return allBranches(pillars, trine)
  const stores = withBranch(pillars, '辰戌丑未')
  return new Set(stores.map(({ branch }) => branch)).size > 2 ? stores : undefined
}

/** Two stems that turn into an element, in a month that lets it thrive. */
const changed = ({ pillars, month }: Chart, stems: string, element: string): Met =>
  every(allStems(pillars, stems), when('旺相'.includes(seasonalState(element, month.branch)), month))

interface Line extends Pick<ClassicLine, 'id' | 'topic' | 'tone' | 'quote' | 'sense' | 'condition'> {
  met(chart: Chart): Met
}

const line = (
  id: string,
  topic: string,
  tone: LunduanTone,
  quote: string,
  sense: string,
  condition: string,
  met: Line['met'],
): Line => ({ id, topic, tone, quote, sense: lineOf(sense), condition, met })

const lines: Line[] = [
  line(
    'priest',
    'career',
    'zhong',
    '丙戊丁甲时运戌亥道士僧人',
    '喜清静，研究、宗教、哲学、公益这类离热闹远一点的事，最能安下心来做。 | 喜清静，一个人也玩得住。 | 喜清静，离热闹远一点的事，最能安下心来做。',
    '四柱天干有两个在甲丙丁戊之中，地支有三个是戌亥',
    ({ pillars }) => every(some(withStem(pillars, '甲丙丁戊'), 2), some(withBranch(pillars, '戌亥'), 3)),
  ),
  line(
    'road',
    'career',
    'zhong',
    '寅申庚甲商路吏人',
    '坐不住办公室也没关系，贸易、物流、外勤、跑公务的工作正合适。 | 坐不住，总想往外跑，将来到处走动的工作正合适。 | 坐不住，年轻时在外面跑的日子最有劲。',
    '四柱有甲有庚，有寅有申',
    ({ pillars }) => every(allStems(pillars, '甲庚'), allBranches(pillars, '寅申')),
  ),
  line(
    'own-group',
    'career',
    'ji',
    '全逢本卦相应而出自尊颜',
    '身边的人和环境都在往同一处使劲，做本行容易受人敬重。 | 身边的人都向着你，学什么都有人帮。 | 身边的人都向着你，老本行受人敬重。',
    '与年柱纳音同五行的三合局齐全，月令又属这一行',
    ({ pillars, year, month }) =>
      every(fullGroup(pillars, year.sound), when(branchElement(month.branch) === year.sound, month, year)),
  ),
  line(
    'against',
    'career',
    'xiong',
    '返战无功定出军人作贼',
    '对手多，硬碰硬费力不讨好；放到军警、安保、工程这类讲纪律的行业，是长处。 | 爱较劲，硬碰硬费力不讨好；讲规矩的游戏里，这股劲是长处。 | 爱较劲，硬碰硬费力不讨好；守纪律是一辈子的长处。',
    '克年柱纳音的三合局齐全',
    ({ pillars, year }) => {
      const ruler = [...'木火土金水'].find((element) => rules(element, year.sound))!
      return every(fullGroup(pillars, ruler), [year])
    },
  ),
  line(
    'still-water',
    'career',
    'zhong',
    '壬多艮坎道士须尊',
    '有悟性，也耐得住寂寞，做学问、传统技艺或心理咨询会受人尊重。 | 有悟性，也坐得住，一样东西能琢磨很久。 | 有悟性，也耐得住寂寞，肚子里的学问受人尊重。',
    '四柱有两个壬，又有子有丑',
    ({ pillars }) => every(some(withStem(pillars, '壬'), 2), allBranches(pillars, '子丑')),
  ),
  line(
    'four-gates',
    'career',
    'ji',
    '四仲见之有旺则门主生贵',
    '四面都通，见过大场面，适合站到前面去负责。 | 人多的地方不怯场，愿意站到前面去。 | 四面都通，见过大场面，说话有人听。',
    '子午卯酉齐全',
    ({ pillars }) => allBranches(pillars, '子午卯酉'),
  ),
  line(
    'three-punish',
    'career',
    'xiong',
    '带刑全申巳寅定有官刑嗔讼',
    '工作里的文书和口舌要当心，签字之前多看一遍，争执请懂规矩的人来调解。 | 容易和人争起来，请大人来评一评就好。 | 口舌要当心，签字之前多看一遍，争执请懂规矩的人来调解。',
    '寅巳申齐全',
    ({ pillars }) => allBranches(pillars, '寅巳申'),
  ),
  line(
    'metal-voice',
    'career',
    'ji',
    '乙庚旺方外声名',
    '名声会传到外地去，出差、展会、对外的场合多争取。 | 走到哪里都有人夸，多出去见识。 | 名声传到过外地，老朋友哪里都有。',
    '天干有乙有庚，月令使金旺相',
    (chart) => changed(chart, '乙庚', '金'),
  ),
  line(
    'fire-manners',
    'career',
    'ji',
    '戊癸炎轮多生礼德',
    '待人周到，靠口碑和礼数做成的事比别人多。 | 待人有礼，大人孩子都喜欢。',
    '天干有戊有癸，月令使火旺相',
    (chart) => changed(chart, '戊癸', '火'),
  ),
  line(
    'earth-trust',
    'career',
    'ji',
    '甲己同交交之有信',
    '说话算数，别人愿意把长久的事托付给你。 | 说话算数，小伙伴都信你。',
    '天干有甲有己，月令使土旺相',
    (chart) => changed(chart, '甲己', '土'),
  ),
  line(
    'skilled',
    'study',
    'ji',
    '癸壬亥子工巧之人',
    '手巧，心思细，学手艺和技术比别人快。',
    '四柱天干有两个壬癸，地支有两个亥子',
    ({ pillars }) => every(some(withStem(pillars, '壬癸'), 2), some(withBranch(pillars, '亥子'), 2)),
  ),
  line(
    'fields',
    'wealth',
    'ji',
    '土居四季见全而多有田林',
    '和土地、房子有缘，踏实置业比追热点更适合你。 | 爱搭东西，也爱种花草。 | 和土地、房子有缘，守住家里的东西最踏实。',
    '四柱与胎元之中有三种辰戌丑未',
    ({ pillars, conception }) => fullGroup([...pillars, conception], '土'),
  ),
  line(
    'downhill',
    'wealth',
    'xiong',
    '上来生下身贫贱',
    '习惯先顾别人，自己留得少；每月先存后用，日子就不紧。 | 好东西先让给别人，自己也要留一份。 | 习惯先顾别人，自己留得少；手头先留够自己用的。',
    '纳音由年生月、月生日、日生时',
    ({ pillars }) =>
      when(
        pillars.length > 3 &&
          pillars.slice(1).every(({ sound }, at) => elementBornBy(pillars[at]!.sound) === sound),
        ...pillars,
      ),
  ),
  line(
    'two-bonds',
    'marriage',
    'zhong',
    '合逢四位后来妻再立儿郎',
    '感情不怕慢，年纪长些遇到的人更合得来。',
    '四柱天干两两相合',
    ({ pillars }) => {
      const [one, ...others] = pillars
      const partner = others.find(({ stem }) => stemsCombine(one!.stem, stem))
      const [third, fourth] = others.filter((each) => each !== partner)
      return when(!!partner && !!fourth && stemsCombine(third!.stem, fourth.stem), ...pillars)
    },
  ),
  line(
    'parted',
    'marriage',
    'xiong',
    '隔合居中妻子财门见破',
    '两个人之间容易隔着工作或长辈，重要的话当面说。 | 将来两个人之间容易隔着工作或长辈，重要的话当面说。 | 两个人之间隔过不少事，心里的话当面说。',
    '年干与日干相合，中间隔着月干',
    ({ year, month, later: [day] }) => when(stemsCombine(year.stem, day!.stem), year, month, day!),
  ),
  line(
    'yang-many',
    'family',
    'xiong',
    '四阳俱立定知难有阴尊',
    '家里做主的多是男性长辈，母亲和祖母的操劳值得记着。',
    '四柱与胎元的五个天干里有四个属阳',
    ({ pillars, conception }) => {
      const yang = withStem([...pillars, conception], '甲丙戊庚壬')
      return when(yang.length === 4 && pillars.length === 4, ...yang)
    },
  ),
  line(
    'yin-many',
    'family',
    'xiong',
    '阴覆全逢不见阳尊老寿',
    '家里女性长辈说话有分量，父亲的心事不挂在嘴上。',
    '四柱与胎元的五个天干里有四个属阴',
    ({ pillars, conception }) => {
      const yin = withStem([...pillars, conception], '乙丁己辛癸')
      return when(yin.length === 4 && pillars.length === 4, ...yin)
    },
  ),
  line(
    'own-house',
    'family',
    'zhong',
    '岁日朝时自身舍立',
    '家业靠自己一手立起来，守着祖业的少。 | 将来家业靠自己一手立起来。 | 家业是自己一手立起来的。',
    '年干与日干或时干相合',
    ({ year, later }) => every([year], some(later.filter(({ stem }) => stemsCombine(year.stem, stem)))),
  ),
  line(
    'kin-house',
    'family',
    'zhong',
    '月胎岁合祖立他门',
    '祖上搬过家或换过行当，家风里有一股闯劲。',
    '年干与月干或胎元的天干相合',
    ({ year, month, conception }) =>
      every([year], some([month, conception].filter(({ stem }) => stemsCombine(year.stem, stem)))),
  ),
  line(
    'eyes',
    'health',
    'xiong',
    '丙丁岁日癸壬眼目之灾',
    '用眼要节制，屏幕看久了就歇一歇，定期查一查视力。',
    '年干为丙丁，日干或时干为壬癸',
    ({ year, later }) => every(some(withStem([year], '丙丁')), some(withStem(later, '壬癸'))),
  ),
  line(
    'head',
    'health',
    'xiong',
    '甲乙居前见庚辛忌为头面',
    '头部怕碰怕吹风，骑车戴好头盔，睡眠要足。 | 头部怕碰怕吹风，出门戴顶帽子，睡眠要足。 | 头部怕碰怕吹风，出门戴顶帽子，睡眠要足。',
    '年干或日干为甲乙，其后的日干或时干为庚辛',
    ({ year, later: [day, hour] }) => {
      const found = [
        [year, day],
        [year, hour],
        [day, hour],
      ].find(([one, other]) => one && other && '甲乙'.includes(one.stem) && '庚辛'.includes(other.stem))
      return found as Met
    },
  ),
  line(
    'liver',
    'health',
    'xiong',
    '甲申乙酉小儿风多病肝经',
    '底子偏弱一些，少熬夜、少生闷气，就养得住。 | 体质弱一些，吃好睡好，慢慢就壮实了。 | 小时候体质弱一些，如今早些睡、少生闷气，肝就养得住。',
    '四柱同有甲申与乙酉',
    (chart) => bothPillars(chart, '甲申', '乙酉'),
  ),
  line(
    'bones',
    'health',
    'xiong',
    '辛卯庚寅尤忌大人劳骨病',
    '筋骨容易劳损，搬重物量力而行，拉伸比硬练有用。 | 筋骨还嫩，跑跳之前先活动开。 | 筋骨容易劳损，重东西请人搬，每天慢慢活动。',
    '四柱同有辛卯与庚寅',
    (chart) => bothPillars(chart, '辛卯', '庚寅'),
  ),
  line(
    'breath',
    'health',
    'xiong',
    '水土同来寅卯平生隔气风痰',
    '呼吸道和消化怕凉，换季时添一件衣，饭后走一走。',
    '年柱纳音属水或土，地支有寅有卯',
    ({ year, pillars }) => every(when('水土'.includes(year.sound), year), allBranches(pillars, '寅卯')),
  ),
  line(
    'limbs',
    'health',
    'xiong',
    '丑逢戌未犯支刑肢病难痊',
    '手脚关节的小毛病早看早好，运动前热身。',
    '丑戌未齐全',
    ({ pillars }) => allBranches(pillars, '丑戌未'),
  ),
  line(
    'stem-hurt',
    'health',
    'xiong',
    '干伤定头面之灾',
    '压力容易积在头和脸上，头痛、牙痛、上火都是该休息的提醒。 | 累了容易上火，头痛、牙痛都是该休息的提醒。',
    '日干或时干克年干',
    ({ year, later }) =>
      every([year], some(later.filter(({ stem }) => rules(stemElement(stem), stemElement(year.stem))))),
  ),
  line(
    'sound-hurt',
    'health',
    'xiong',
    '音损者四肢为患',
    '累的时候先酸在手脚，久坐久站都要换姿势。 | 累的时候先酸在手脚，跑多了就坐一会儿。',
    '日柱或时柱的纳音克年柱的纳音',
    ({ year, later }) => every([year], some(later.filter(({ sound }) => rules(sound, year.sound)))),
  ),
]

/** The year's branch, and then that of the day or the hour. */
const meetings: [branches: string, quote: string, tone: LunduanTone, sense: string][] = [
  ['子丑', '子来合丑宫观闲人', 'zhong', '喜静，需要一个不被打扰的角落，独处时最有想法。'],
  [
    '丑子',
    '丑到子乡复为真吉',
    'ji',
    '踏实的人遇到灵活的搭档，事情越做越顺。 | 做事踏实，有个机灵的伙伴就更好玩。 | 踏实的人遇到灵活的人，两个人正好互补。',
  ],
  [
    '亥寅',
    '亥朝寅位滋养外人',
    'zhong',
    '常替外人出力，先把自己人照顾好再伸手。 | 爱帮别人，自己的事也要做完。',
  ],
  [
    '寅亥',
    '寅入天宫显然之兆',
    'ji',
    '有人在后面滋养你，努力很快就看得见成果。 | 有人在后面疼你，学什么都长进快。 | 有人在后面疼你，心里踏实。',
  ],
  [
    '戌卯',
    '天魁到卯破败土田',
    'xiong',
    '房产和祖产上的事，合同多看一遍，不急着转手。 | 爱惜东西，旧玩具也舍不得丢。 | 房产和祖产上的事不急着转手，和家里人商量着办。',
  ],
  [
    '酉辰',
    '酉朝罡上金土两和',
    'ji',
    '合作起来彼此放心，钱和事都谈得拢。 | 和小伙伴处得来，东西肯换着玩。 | 和人来往彼此放心，话也谈得拢。',
  ],
  [
    '辰酉',
    '罡到金中和中有讼',
    'zhong',
    '先和气后争执，开头就把约定写下来。 | 玩着玩着会争起来，开头就说好谁先谁后。 | 先和气后争执，要紧的事开头就讲清楚。',
  ],
  [
    '巳申',
    '巳刑传送道路长行',
    'zhong',
    '出远门的机会多，在路上能遇到转机。 | 出门的机会多，在路上学得最多。 | 出远门的时候多，见识都是路上长的。',
  ],
  [
    '午丑',
    '午逢丑位久病内气之灾',
    'xiong',
    '有心事多说说，慢性的不舒服早些去查。 | 闹情绪时抱一抱，不舒服就早些看医生。',
  ],
  ['子未', '子临井宿须生脾胃之殃', 'xiong', '脾胃娇气，三餐定时，少吃凉的。'],
]

const meetingLines: Line[] = meetings.map(([branches, quote, tone, sense]) =>
  line(
    `meeting-${branches}`,
    'basis',
    tone,
    quote,
    sense,
    `年支为${branches[0]}，日支或时支为${branches[1]}`,
    ({ year, later }) => every(some(withBranch([year], branches[0]!)), some(withBranch(later, branches[1]!))),
  ),
)

const topics: ClassicTopics = {
  career: ['事业', '经文说的是气质与机缘，行当有古今之别，不必照字面选。'],
  wealth: ['财运', '经文不说数目，手头宽紧还看怎样安排。'],
  marriage: ['婚恋', '经文说的是相处的难处，不是结局。'],
  family: ['六亲', '经文说的是家里谁出力多，不说寿数。'],
  study: ['学业', '有长处，还要肯花时间。'],
  health: ['健康', '说的是体质偏向，不是诊断；不舒服请看医生。'],
  basis: ['年支往来', '只看年支与日时两支，要与全盘合看。'],
}

/** What strength, pattern and stars say beside a line. */
function contextOf(judged: Judged, topic: string): string[] {
  const { pattern, special, useful, isMale } = judged
  const day = tellSelf(judged)
  const beside: Record<string, () => string[]> = {
    career: () => [special ? special.name : `${pattern.name}，${pattern.grade}`, day],
    wealth: () => [`${tellWeight(judged, '财')}，${day}`],
    marriage: () => tellWhere(judged, isMale ? '财' : '官', 1),
    family: () => [
      ...standingOf(judged, '偏财').basis.slice(0, 1),
      ...standingOf(judged, '正印').basis.slice(0, 1),
    ],
    study: () => tellWhere(judged, '印', 1),
    health: () => [`${day}，用神为${useful.yong}`],
  }
  return beside[topic]?.() ?? [day]
}

const principles: LunduanSection['principles'] = [
  {
    title: '四柱各管一段',
    text: '胎元管到十五岁，月柱管到二十五岁，日柱管到五十岁，以后看时柱。年柱是自己，贯穿始终。',
    basis: ['三限见详于四柱', '在胎主小年，月主初年，日主中道，时为末也'],
  },
  {
    title: '干为头面，音为身',
    text: '天干受克，应在头脸与名声；纳音受克，应在身体与手脚，分量更重。',
    basis: ['干伤定头面之灾，音损者四肢为患'],
  },
  {
    title: '太多与太少',
    text: '一种五行太多要有东西管，太少要有东西扶；均平的最长久。',
    basis: ['盛则太过，少则不及', '三命复元推之正道'],
  },
]

function overviewOf({ pillars, year, conception }: Chart, found: { topic: string }[]): string[] {
  const counts = Object.entries(topics)
    .map(([topic, [title]]) => [title, found.filter((each) => each.topic === topic).length] as const)
    .filter(([, count]) => count)
    .map(([title, count]) => `${title}${count}条`)
  return [
    counts.length ? `本盘与经文相应的有${counts.join('、')}。` : '经文各有所指，没有相应的条目并无不好。',
    `年柱${year.pillar}代表自己，纳音${nayin(year.pillar)}；胎元${conception.pillar}，纳音${nayin(conception.pillar)}。`,
    `其余各柱的纳音：${pillars
      .slice(1)
      .map(({ name, pillar }) => `${name}${nayin(pillar)}`)
      .join('，')}。`,
  ]
}

export function section(judged: Judged): LunduanSection {
  const chart = chartOf(judged)
  const found = [...lines, ...meetingLines].flatMap((each) => {
    const met = each.met(chart)
    return met ? [{ ...each, met }] : []
  })
  return {
    key: 'dingzhenjing',
    title: '定真经',
    description: '以年柱为自己，听各柱的纳音，看它们怎样往来。',
    overview: overviewOf(chart, found),
    principles,
    items: found
      .map(({ met, id, ...rest }): ClassicLine => ({
        ...rest,
        id: `dzj-${id}`,
        evidence: met.map(({ name, pillar }) => `${name}${pillar}，纳音${nayin(pillar)}`),
        context: contextOf(judged, rest.topic),
      }))
      .map(classicItem(topics, judged)),
  }
}
