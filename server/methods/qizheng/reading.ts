import type { QizhengBody, QizhengChart } from '../../../contracts/qizheng.ts'
import { ageOn } from '../../calendar/lunar-date.ts'
import { readDateText, type SolarDate } from '../../calendar/moment.ts'
import { instantsOf, offsetAt, offsetText } from '../../calendar/local-time.ts'
import { say, type Line, type Listener, type Said } from '../../classics/listener.ts'
import type { Setting } from '../astrology/setting.ts'
import { isChild } from '../judgement/judged.ts'
import { lodgeRing, palaceRing } from './circle.ts'
import { laterRoles, limitYears, palaceWords, strongRoles } from './palace-words.ts'

type Cast = Omit<QizhengChart, 'reading'> & { listener: Listener }

/** What a palace is about for him. */
const matterOf = ({ listener }: Cast, role: string): Said => say(listener, palaceWords[role]!.matter)

/** "命宫" and "官禄" alike become "…宫". */
const palaceName = (role: string): string => role.replace(/宫$/, '') + '宫'

const isStrong = (role: string): boolean => strongRoles.includes(role)

const bodyOf = ({ bodies }: Cast, short: string): QizhengBody => bodies.find((body) => body.short === short)!

const lodgeText = ({ mansion, mansionDegree }: QizhengBody): string => `${mansion}宿${mansionDegree}度`

/** "官禄宫（酉）昴宿7.1度" */
const placeText = (body: QizhengBody): string =>
  `${palaceName(body.role)}（${body.palace}）${lodgeText(body)}`

const isAtHome = ({ short, palace }: QizhengBody): boolean =>
  palaceRing.find(({ branch }) => branch === palace)!.lord === short

const isEnthroned = ({ short, mansion }: QizhengBody): boolean =>
  lodgeRing.find(({ name }) => name === mansion)!.lord === short

/** 火 presses by day and 土 by night, whatever else they are. */
const isFeared = ({ short }: QizhengBody, daytime: boolean): boolean => short === (daytime ? '火' : '土')

/** Above 0 for a star that helps where it stands. */
function helpOf(body: QizhengBody, daytime: boolean): number {
  if (isFeared(body, daytime)) return -1
  if (body.short === (daytime ? '日' : '月')) return 1
  return { 吉: 1, 凶: -1, 中: 0 }[body.nature]
}

/** `before` is the lord of whom the sentence before spoke. */
function lordText(cast: Cast, title: string, lord: string, before?: string): string {
  const body = bodyOf(cast, lord)
  const honours = [isAtHome(body) && '入垣', isEnthroned(body) && '升殿'].filter(Boolean).join('、')
  const isSame = before && isStrong(bodyOf(cast, before).role) === isStrong(body.role)
  const strength = isStrong(body.role)
    ? isSame
      ? '也属强宫'
      : '属强宫，成事有凭借'
    : isSame
      ? '也属弱宫'
      : '属弱宫，多靠自己一步步来'
  return `${title}${body.name}在${placeText(body)}${honours && `，${honours}`}，${strength}。`
}

function lifeText(cast: Cast): string {
  const { ming, bodies } = cast
  const opposite = bodies.filter(({ role }) => role === '妻妾').map(({ name }) => name)
  return [
    `命度在${ming.palace}宫${ming.mansion}宿${ming.mansionDegree}度。`,
    lordText(cast, '度主', ming.degreeLord),
    ming.palaceLord === ming.degreeLord
      ? '宫主与度主同为一星。'
      : lordText(cast, '宫主', ming.palaceLord, ming.degreeLord),
    opposite.length ? `对宫有${opposite.join('、')}照命。` : '',
  ].join('')
}

const focusOf = ({ listener }: Cast, matter: Said): Said =>
  say(listener, { text: `平日的心思多放在${matter}上`, child: `平日多留意${matter}` })

function selfText(cast: Cast): string {
  const moon = bodyOf(cast, '月')
  const { lord } = lodgeRing.find(({ name }) => name === moon.mansion)!
  const rest = lord === '月' ? '太阴自为身主，升殿。' : lordText(cast, '身主', lord)
  return `太阴为身，在${placeText(moon)}，${focusOf(cast, matterOf(cast, moon.role))}。${rest}`
}

function honoursText({ bodies }: Cast): string {
  const told = (title: string, has: (body: QizhengBody) => boolean) => {
    const found = bodies.filter(has).map((body) => `${body.name}（${body.palace}宫${body.mansion}宿）`)
    return found.length ? `${title}：${found.join('、')}。` : ''
  }
  return told('入垣，在自己的宫', isAtHome) + told('升殿，在自己的宿', isEnthroned)
}

function lightText(cast: Cast): string {
  const { daytime } = cast
  const light = bodyOf(cast, daytime ? '日' : '月')
  const feared = bodyOf(cast, daytime ? '火' : '土')
  return (
    `${daytime ? '昼生以太阳' : '夜生以太阴'}为尊，${light.name}在${placeText(light)}。` +
    `${daytime ? '昼忌火星' : '夜忌土星'}，${feared.name}在${placeText(feared)}，${matterOf(cast, feared.role)}方面宜${daytime ? '防急躁' : '防拖延'}。`
  )
}

/** One line for a palace: what stands in it or, if nothing does, where its lord is. */
function palaceText(cast: Cast, { role, branch }: QizhengChart['palaces'][number]): string {
  const { listener, bodies, daytime } = cast
  const { helped, pressed } = palaceWords[role]!
  const matter = matterOf(cast, role)
  const head = `${palaceName(role)}（${branch}）：`
  const inside = bodies.filter((body) => body.role === role)
  if (!inside.length) {
    const lord = bodyOf(cast, palaceRing.find((palace) => palace.branch === branch)!.lord)
    const isGood = isStrong(lord.role) && !isFeared(lord, daytime)
    return `${head}无星，看宫主${lord.name}在${palaceName(lord.role)}。${say(listener, isGood ? helped : pressed)}。`
  }
  const helps = inside.map((body) => helpOf(body, daytime))
  const [isHelped, isPressed] = [helps.some((help) => help > 0), helps.some((help) => help < 0)]
  const told: Line =
    isHelped && isPressed
      ? { text: `${matter}有助力也有牵制，顺的时候多留余地`, child: `${matter}有顺有不顺，慢慢来` }
      : isHelped
        ? helped
        : isPressed
          ? pressed
          : { text: `${matter}平稳，看自己怎样安排`, child: `${matter}平平稳稳` }
  return `${head}${inside.map(({ name, retrograde }) => name + (retrograde ? '逆' : '')).join('、')}。${say(listener, told)}。`
}

/** "82岁半" */
const ageText = (age: number): string => `${Math.floor(age)}岁${age % 1 ? '半' : ''}`

function limitsText(cast: Cast, age: number): string {
  let start = 1
  const limits = limitYears.map(([role, years]) => {
    const limit = { role, start, end: start + years }
    start += years
    return limit
  })
  const current = age < 1 ? undefined : limits.find(({ end }) => age < end)
  const list = limits.map(({ role, start }) => `${palaceName(role)}${ageText(start)}起`).join('，')
  if (!current) return `${list}。`
  const { branch } = cast.palaces.find(({ role }) => role === current.role)!
  const lord = bodyOf(cast, palaceRing.find((palace) => palace.branch === branch)!.lord)
  const inside = cast.bodies.filter(({ role }) => role === current.role).map(({ name }) => name)
  return (
    `今年虚岁${age}，行${palaceName(current.role)}限（${branch}），主${matterOf(cast, current.role)}。` +
    `限主${lord.name}在${placeText(lord)}，${inside.length ? `限内遇${inside.join('、')}` : '限内无星'}。\n` +
    `各限按虚岁：${list}。`
  )
}

/** What happened to the clock on the day of birth. */
function clockNotes({ input }: Cast, { zone, instant, skippedTo }: Setting): string[] {
  const year = instant.getUTCFullYear()
  const offset = offsetAt(zone, instant)
  const standard = Math.min(...[0, 6].map((month) => offsetAt(zone, new Date(Date.UTC(year, month, 1)))))
  const isTwice = instantsOf(zone, input.date, input.time).length > 1
  return [
    ...(offset > standard
      ? [`出生时当地行夏令时（UTC${offsetText(zone, instant)}），已自动换算，不用再减一小时。`]
      : []),
    ...(skippedTo ? [`当地时钟拨快时跳过了所填的时间，按${skippedTo}排盘。`] : []),
    ...(isTwice ? ['当天时钟拨回，所填的时间出现过两次，按较早的一次排盘。'] : []),
  ]
}

export function readingOf(
  chart: Omit<QizhengChart, 'reading'>,
  setting: Setting,
  today: SolarDate,
): QizhengChart['reading'] {
  const { ming, input, daytime, palaces } = chart
  const age = ageOn(readDateText(input.date, '出生日期'), today)
  const cast = { ...chart, listener: { ages: [age], hearsWholeLife: true } }
  const grownUp = { ...chart, listener: { ages: [] } }
  const first = palaces.findIndex(({ role }) => role === '命宫')
  const inOrder = [...palaces.slice(first), ...palaces.slice(0, first)]
  const isYoung = isChild(age)
  const sections = [
    { title: '命度与主星', text: lifeText(cast) },
    { title: '身星', text: selfText(cast) },
    { title: '入垣升殿', text: honoursText(cast) },
    { title: '昼夜喜忌', text: lightText(cast) },
    {
      title: '十二宫',
      text: [
        ...(isYoung ? [`年纪还小，${laterRoles.join('、')}六宫说的是长大以后。`] : []),
        ...inOrder.map((palace) =>
          palaceText(isYoung && laterRoles.includes(palace.role) ? grownUp : cast, palace),
        ),
      ].join('\n'),
    },
    { title: '洞微大限', text: limitsText(cast, age) },
  ]
  return {
    overview:
      `${daytime ? '昼' : '夜'}生，命立${ming.palace}宫${ming.mansion}宿。` +
      `先看度主${bodyOf(cast, ming.degreeLord).name}，次看宫主${bodyOf(cast, ming.palaceLord).name}，再看身星太阴。`,
    sections: sections.filter(({ text }) => text),
    notes: [
      ...clockNotes(cast, setting),
      input.ketuMode === 'apogee'
        ? '计都取月球远地点，与月孛同在一处；改选降交点，则与罗睺相对。'
        : '计都取月球降交点，与罗睺相对；改选远地点，则与月孛同在一处。',
      '命度取出生地的上升点。古法从太阳所在的宫数到卯时，有时会差一宫。',
    ],
    disclaimer:
      '宫、度与强弱依《张果星宗》，断语为今人转述，供了解传统星命参考，不能代替医生、律师等专业意见。',
  }
}
