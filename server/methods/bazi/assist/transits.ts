import { mod } from '../../../calendar/ganzhi.ts'
import { lunarAge } from '../../../calendar/lunar-date.ts'
import { solarText } from '../../../calendar/moment.ts'
import { say } from '../../../classics/listener.ts'
import type { ToldReadings } from '../assist.ts'
import type { BaziCast } from '../cast.ts'
import { bodies, signAt } from '../../astrology/zodiac.ts'
import { isChild, isRetired } from '../../judgement/judged.ts'
import { aspectBetween, isRetrograde, longitudeOf, type Aspect } from '../sky.ts'
import { houseFieldsAt, starSigns } from '../star-signs.ts'
import { birthMoment } from '../western-birth.ts'

/** For how long a passing planet is felt, and what to do while nothing presses, while it helps and while it hinders. */
const passages: Record<string, [lasts: string, alone: string, easy: string, hard: string]> = {
  太阳: [
    '约一个月',
    '把注意力放在这里，会看到进展。',
    '想让人看见的事，这阵子拿出来。',
    '精力有起落，少揽一件事。',
  ],
  月亮: ['两三天', '照顾好心情，不急着决定。', '心里松快，去见想见的人。', '情绪来得急，过一晚再回话。'],
  水星: ['几周', '多问，多写，多听。', '想说的话说得通，可以去谈。', '话容易听岔，重要的写下来。'],
  金星: ['约一个月', '添一点美和体贴，相处更顺。', '约人、送礼都合适。', '看中的东西，隔几天再买。'],
  火星: ['一两个月', '精力用在正事上。', '拖着的事可以一口气做完。', '火气上来时，走开一会儿再说。'],
  木星: ['约一年', '放宽眼界，多见识一点新鲜的。', '机会来了就接，量力而行。', '答应之前，数一数手上的事。'],
  土星: [
    '两三年',
    '慢慢打基础，不求速成。',
    '适合把一件要紧的事安排好，照着做。',
    '少揽新责任，把旧的做扎实。',
  ],
  天王星: [
    '约七年',
    '照旧办法走不通的，换一种试试。',
    '新办法试得通，不必守着老样子。',
    '变动来得突然，安排上多留一天。',
  ],
  海王星: [
    '十多年',
    '想得美不要紧，定下来以前核对一遍。',
    '想象力用得上，帮人也顺手。',
    '听着太好的事，多核对一遍。',
  ],
  冥王星: [
    '十多年',
    '不再需要的旧东西，可以放下了。',
    '老习惯改得掉，趁现在动手。',
    '放不下的事，一次只理一样。',
  ],
}

/** What a planet asks for that seems to go back. */
const returns: Record<string, string> = {
  水星: '逆行中，说过的话和文件再核对一遍。',
  金星: '逆行中，旧人旧事会回来，不急着定新的。',
  火星: '逆行中，力气先用在收尾上。',
  木星: '逆行中，好事来得慢些，不着急。',
  土星: '逆行中，以前答应的事要再理一遍。',
  天王星: '逆行中，变化先在心里，不急着动。',
  海王星: '逆行中，看得清一些，适合对一对事实。',
  冥王星: '逆行中，以为过去了的事会再想起。',
}

const heavy = ['火星', '土星', '冥王星']

function adviceOn(name: string, aspect: Aspect | undefined, isHard: boolean): string {
  const [, alone, easy, hard] = passages[name]!
  return !aspect ? alone : isHard ? hard : easy
}

export function compute(cast: BaziCast): ToldReadings {
  const { now } = cast
  const age = lunarAge(cast.lunar, cast.thisYear)
  if (isChild(age)) return {}
  const listener = { ages: [age] }
  const houseFields = houseFieldsAt(age)
  const sun = longitudeOf(bodies[0].body, birthMoment(cast))
  const ownSign = signAt(sun)
  return {
    transitProfile: {
      note: `${solarText(now)}的星空，按北京时间推算。没有出生地点，宫位从太阳所在的${starSigns[ownSign]!.name}起算。`,
      // Nobody of eighty wants to hear what will last ten years.
      planets: bodies.slice(0, isRetired(age) ? 6 : undefined).map(({ body, name, symbol, field }) => {
        const longitude = longitudeOf(body, now)
        const sign = signAt(longitude)
        const house = mod(sign - ownSign, 12)
        const aspect = aspectBetween(sun, longitude, 5)
        const isHard = !!aspect && (aspect.isHard || (aspect.angle === 0 && heavy.includes(name)))
        const retrograde = isRetrograde(body, now)
        return {
          symbol,
          name,
          position: `${starSigns[sign]!.name} ${Math.floor(mod(longitude, 30))}°`,
          house: `第${house + 1}宫`,
          aspect: aspect ? { name: aspect.name, isHard } : null,
          retrograde,
          brief: `${field}：重心在${houseFields[house]}`,
          detail: say(
            listener,
            `影响${passages[name]![0]}${aspect ? `，与你的太阳成${aspect.name}相，${isHard ? '容易有拉扯' : '彼此配合'}` : ''}。`,
          ),
          retrogradeNote: (retrograde && returns[name]) || '',
          advice: say(listener, adviceOn(name, aspect, isHard)),
        }
      }),
    },
  }
}
