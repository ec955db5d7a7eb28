import { branches, mod } from '../../calendar/ganzhi.ts'
import type { LiurenLesson } from './lesson.ts'
import type { Luck } from './patterns.ts'
import { elementOf, rules } from './signs.ts'

/** 课体: the class of a lesson, then the names that its transmissions and positions earn it (课经 of 六壬大全). */

export interface LessonName {
  name: string
  luck: Luck
  text: string
}

/** How the first transmission stands against what it lies on, for the classes that are decided by a fight. */
function fightOf({ sent: [first], plate: { lessons } }: LiurenLesson): string {
  const lowers = lessons.filter(({ upper }) => upper === first).map(({ lower }) => lower)
  const robber = lowers.find((lower) => rules(lower, first))
  if (robber) return `${robber}从下面克${first}`
  const robbed = lowers.find((lower) => rules(first, lower))
  return robbed ? `${first}从上面克${robbed}` : ''
}

type ByLesson = (lesson: LiurenLesson) => string

const classes: Record<string, [luck: Luck, text: ByLesson]> = {
  元首: ['吉', (lesson) => `${fightOf(lesson)}，上下有序：名正言顺，先开口、先动手的一方占理。`],
  重审: ['平', (lesson) => `${fightOf(lesson)}：事情由下面或女方引起，要再三斟酌，后动的一方得利。`],
  知一: [
    '平',
    (lesson) => `几处相争，取与日干同类的${lesson.sent[0]}：两条路选近的、熟的那条，同伴之间防嫉妒。`,
  ],
  涉害: ['凶', (lesson) => `几处相争难分，由${lesson.sent[0]}发动：要吃一段苦头，熬过去才有结果。`],
  见机: [
    '平',
    ({ sent: [first], plate }) => `${first}坐在${plate.under(first)}上：情势在变，看准时机就动，别犹豫。`,
  ],
  察微: [
    '平',
    ({ sent: [first], plate }) => `${first}坐在${plate.under(first)}上：祸福藏在小处，细节要看仔细。`,
  ],
  缀瑕: ['凶', () => '几处旗鼓相当：相持不下，拖得久，谁也不容易脱身。'],
  遥克: ['平', () => '四课没有相克，只从远处相争：牵动不深，来得慢。'],
  蒿矢: ['平', ({ sent: [first], stem }) => `${first}从远处克日干${stem}：威胁听着响，落到身上不重。`],
  弹射: ['平', ({ sent: [first], stem }) => `日干${stem}从远处克${first}：机会在远处，把握不大。`],
  昴星: ['凶', () => '四课既不相克也不遥克，只得仰望昴星：前路不明，不宜冒进。'],
  虎视: ['凶', ({ sent: [first] }) => `从酉上的${first}看出去，如虎环视：会有惊吓，坐定不动为好。`],
  冬蛇掩目: ['凶', ({ sent: [first] }) => `从酉下的${first}看出去，如冬蛇闭眼：事情藏着不露，只能等待。`],
  别责: ['平', ({ sent: [first] }) => `四课只有三样，借${first}来凑：条件不齐，要靠别人帮忙才办得成。`],
  八专: ['平', ({ stem, branch }) => `日干${stem}就寄在日支${branch}上，干支同在一处：界限不清，人多嘴杂。`],
  伏吟: ['平', () => '天地盘各守本位：事情停在原地，宜等待。'],
  自任: ['平', ({ sent: [first] }) => `${first}自恃刚强：委托给别人不如自己守着。`],
  自信: ['平', ({ sent: [first] }) => `${first}柔顺自守：别人的话要自己核实过才信。`],
  返吟: ['凶', () => '天地盘处处相冲：来来回回，定了又变。'],
  无依: ['凶', (lesson) => `${fightOf(lesson)}，又坐在对冲之地：旧的靠不住，新的还没来。`],
  井栏射: ['凶', ({ sent: [first] }) => `没有相克，借驿马${first}发动：像隔着井栏射箭，用力而难中。`],
}

type Named = [name: string, luck: Luck, find: (lesson: LiurenLesson) => string | false]

const hasAll = (sent: readonly string[], wanted: string) => [...wanted].every((sign) => sent.includes(sign))
const within = (signs: readonly string[], set: string) => signs.every((sign) => set.includes(sign))

const trine = (name: string, wanted: string, luck: Luck, text: string): Named => [
  name,
  luck,
  ({ sent }) => hasAll(sent, wanted) && `三传${sent.join('')}成${elementOf(wanted[1]!)}局：${text}`,
]

/** 间传, three branches with one left out between each two. */
const gaps: Record<string, [name: string, luck: Luck, text: string]> = {
  辰午申: ['登三天', '吉', '一步步登高，求名有利，问病问讼会加重'],
  午申戌: ['出三天', '平', '越走越远，出门容易，回头难'],
  申戌子: ['涉三渊', '凶', '眼前有阻，想动又动不了，宜静守'],
  戌子寅: ['入三渊', '凶', '越走越深，险处在前面，及早回头'],
  子寅辰: ['向阳', '吉', '从暗处走向亮处，先难后顺'],
  寅辰午: ['出阳', '平', '亮过了头，太刚直反被聪明误'],
  丑卯巳: ['出户', '平', '宜走出门去办，在家等不来'],
  卯巳未: ['盈阳', '平', '已经到了满处，见好就收'],
  巳未酉: ['变盈', '平', '满而将变，早作准备'],
  未酉亥: ['入冥', '凶', '越走越暗，晚了更难办'],
  酉亥丑: ['凝阴', '凶', '阴冷凝滞，事情放着不动'],
  亥丑卯: ['溟蒙', '平', '雾里行路，看不清先别走快'],
  寅子戌: ['冥阴', '凶', '从亮处退回暗处，防暗中的事'],
  子戌申: ['偃蹇', '凶', '处处不顺手，歇一歇再来'],
  戌申午: ['悖戾', '凶', '逆着来，人事不和，少争一口气'],
  申午辰: ['凝阳', '平', '势头停住，要人推一把'],
  午辰寅: ['顾祖', '吉', '回头找根本，老关系、老办法管用'],
  辰寅子: ['涉疑', '平', '进退都有疑虑，问清楚再定'],
  丑亥酉: ['极阴', '凶', '暗到极处，宜私下祈求，不宜公开'],
  亥酉未: ['时遁', '平', '时机已过，先退一步藏好'],
  酉未巳: ['励明', '吉', '渐渐转亮，努力就有用'],
  未巳卯: ['回明', '吉', '光亮回来，失去的能找回一部分'],
  巳卯丑: ['转悖', '凶', '转来转去越弄越拧，停下来理一理'],
  卯丑亥: ['断涧', '凶', '走到断崖边，换条路'],
}

const pairOfFights = ({ plate: { lessons } }: LiurenLesson) => ({
  above: lessons.filter(({ upper, lower }) => rules(upper, lower)).length,
  below: lessons.filter(({ upper, lower }) => rules(lower, upper)).length,
})

const named: Named[] = [
  [
    '玄胎',
    '平',
    ({ sent }) => within(sent, '寅申巳亥') && `三传${sent.join('')}都是四孟：新的事情在孕育，问孕有喜。`,
  ],
  trine('曲直', '亥卯未', '平', '先弯后直，慢慢伸展。'),
  trine('炎上', '寅午戌', '平', '来得明亮热闹，去得也快。'),
  trine('从革', '巳酉丑', '平', '旧的要改，新的要立。'),
  trine('润下', '申子辰', '平', '像水往下流，连着不断，人情往来多。'),
  [
    '稼穑',
    '平',
    ({ sent }) => within(sent, '辰戌丑未') && `三传${sent.join('')}全是土：慢而沉，像种地，急不来。`,
  ],
  [
    '连茹',
    '平',
    ({ sent }) => {
      const steps = [0, 1].map((at) => mod(branches.indexOf(sent[at + 1]!) - branches.indexOf(sent[at]!), 12))
      if (steps[0] !== steps[1] || (steps[0] !== 1 && steps[0] !== 11)) return false
      return `三传${sent.join('')}一个连着一个${steps[0] === 1 ? '往前' : '往回'}：一件事牵出另一件。`
    },
  ],
  ['铸印', '吉', ({ sent }) => sent.join('') === '巳戌卯' && '三传巳戌卯，炉火铸印：利求官、考试、签约。'],
  ['轩盖', '吉', ({ sent }) => sent.join('') === '午卯子' && '三传午卯子，如乘高车：利求官、远行。'],
  [
    '斫轮',
    '吉',
    ({ sent: [first], plate }) =>
      first === '卯' &&
      '申酉戌'.includes(plate.under('卯')) &&
      `卯木加在${plate.under('卯')}上，像斧子砍木成轮：费力而成器。`,
  ],
  [
    '斩关',
    '平',
    ({ onStem, onBranch }) => {
      const found = [onStem, onBranch].find((upper) => '辰戌'.includes(upper))
      return (
        !!found && `${found}压在${found === onStem ? '日干' : '日支'}上，像关门：要闯过去才行，利出走、躲避。`
      )
    },
  ],
  [
    '励德',
    '平',
    ({ plate }) =>
      '卯酉'.includes(plate.under(plate.noble)) &&
      `贵人${plate.noble}站在${plate.under(plate.noble)}门上：有德有位的人升，底下的人不安。`,
  ],
  [
    '三交',
    '凶',
    ({ branch, sent }) =>
      within([branch, ...sent], '子午卯酉') &&
      `日支${branch}和三传${sent.join('')}都是四仲：牵扯不清，多有隐情。`,
  ],
  [
    '龙战',
    '凶',
    ({ branch, sent: [first] }) =>
      within([branch, first], '卯酉') && `日支${branch}、初传${first}都在日月之门：心意不定，走留两难。`,
  ],
  [
    '泆女',
    '凶',
    ({ plate, sent: [first, , last] }) =>
      plate.rider(first) === '天后' &&
      plate.rider(last) === '六合' &&
      `初传${first}乘天后，末传${last}乘六合：女方主动，感情上有隐情。`,
  ],
  [
    '狡童',
    '凶',
    ({ plate, sent: [first, , last] }) =>
      plate.rider(first) === '六合' &&
      plate.rider(last) === '天后' &&
      `初传${first}乘六合，末传${last}乘天后：男方主动，感情上有隐情。`,
  ],
  [
    '不备',
    '平',
    ({ uppers, method }) =>
      new Set(uppers).size === 3 &&
      method !== '别责' &&
      `四课的上神只有${[...new Set(uppers)].join('')}三样：总差一件，不够周全。`,
  ],
  [
    '乱首',
    '凶',
    ({ stem, branch, lodge, onStem, onBranch }) =>
      rules(branch, stem) &&
      lodge !== branch &&
      (onBranch === lodge || onStem === branch) &&
      `日支${branch}克日干${stem}，又与它相加：下犯上，晚辈和下属不服管。`,
  ],
  [
    '赘婿',
    '平',
    ({ stem, branch, lodge, onStem, onBranch }) =>
      rules(stem, branch) &&
      lodge !== branch &&
      (onBranch === lodge || onStem === branch) &&
      `日干${stem}克日支${branch}，又与它相加：寄人篱下，要看别人脸色。`,
  ],
  [
    '无禄',
    '凶',
    (lesson) => pairOfFights(lesson).above === 4 && '四课全是上克下：下面的人受不了，防断了收入。',
  ],
  [
    '绝嗣',
    '凶',
    (lesson) =>
      pairOfFights(lesson).below === 4 && '四课全是下克上：旧名吓人，与子女无关，只说长辈受累、晚辈不听话。',
  ],
  [
    '度厄',
    '凶',
    (lesson) => {
      const { above, below } = pairOfFights(lesson)
      if (above !== 3 && below !== 3) return false
      return above === 3 ? '三处上克下：晚辈有难处，家里要多体谅。' : '三处下克上：长辈有难处，家里要多照应。'
    },
  ],
  [
    '六仪',
    '吉',
    ({ sent: [first], decadeHead }) => first === decadeHead && `初传${first}是本旬之首：坏事会转好，病有救。`,
  ],
  [
    '孤寡',
    '凶',
    ({ sent: [first], isVoid }) => isVoid(first) && `初传${first}旬空：一时没有帮手，先答应的不算数。`,
  ],
  ['四绝', '平', ({ plate }) => plate.offset === 7 && '子午卯酉都坐在绝地：旧事到此了结，不宜开新头。'],
  [
    '回环',
    '平',
    ({ uppers, sent, plate }) =>
      plate.offset % 6 !== 0 &&
      sent.every((branch) => uppers.includes(branch)) &&
      `三传${sent.join('')}都没离开四课：转一圈又回到原处，守旧为宜。`,
  ],
]

export function nameLesson(lesson: LiurenLesson): LessonName[] {
  const { method, subtype, sent } = lesson
  // The general names of these two rules say less than their finer ones.
  const own = ['贼克', '比用'].includes(method) ? [subtype] : [method, subtype]
  const names = own.filter(Boolean).map((name): LessonName => {
    const [luck, text] = classes[name]!
    return { name, luck, text: text(lesson) }
  })
  for (const [name, luck, find] of named) {
    const text = find(lesson)
    if (text) names.push({ name, luck, text })
  }
  const gap = gaps[sent.join('')]
  if (gap) names.push({ name: gap[0], luck: gap[1], text: `三传${sent.join('')}隔位而行：${gap[2]}。` })
  return names
}
