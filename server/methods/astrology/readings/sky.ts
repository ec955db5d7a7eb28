import type { AstrologyInterpretationAnswer } from '../../../../contracts/astrology.ts'
import { periodAspects } from './returns.ts'
import { angleNames, atAngles, bodyOf, orbText, placeOf, type Entry, type ReadableChart } from './standing.ts'
import { clockAt, dateText, dayText, instantOf, staysFrom, turnAfter } from './until.ts'
import { needOf } from './words/in-signs.ts'
import { reignIn } from './words/times.ts'

/** The sky of a moment, which belongs to nobody: the mood, who goes backwards, and who meets whom. */
export function skyReading(chart: ReadableChart): AstrologyInterpretationAnswer {
  const now = instantOf(chart)
  const [sun, moon] = [bodyOf(chart, 'Sun'), bodyOf(chart, 'Moon')]
  const middle = Math.floor(moon.longitude / 30) * 30 + 15
  const leaves = staysFrom(now)('Moon', middle, 15).end
  const leaving = `${dayText(chart, leaves)}${clockAt(chart, leaves).hour}时左右`
  const backwards = chart.planets.filter(({ retrograde }) => retrograde)
  // The sun is up there every noon.
  const loud = atAngles(chart, 5).find(({ planet }) => planet.key !== 'Sun')
  const aspects = periodAspects(chart, 5)
  return {
    overview: `太阳在${sun.sign}，月亮在${moon.sign}，${leaving}离开。${aspects[0] ? `最近的相位是${aspects[0].title}。` : ''}${
      backwards.length ? `${backwards.map(({ label }) => label).join('、')}在逆行。` : '没有行星逆行。'
    }`,
    sections: [
      {
        title: `月亮在${moon.sign}`,
        subtitle: `到${leaving}`,
        text: `这段时间大家更看重${needOf(chart.listener, moon)}，约人、谈事顺着这个来。`,
        evidence: [placeOf(moon)],
      },
      ...(loud
        ? [
            {
              title: `${loud.planet.label}正在${angleNames[loud.angle]}`,
              text: `此刻从${chart.moment.placeLabel || '这里'}看，它的影响最大。${reignIn(chart, loud.planet.key)}`,
              evidence: [placeOf(loud.planet), `离${angleNames[loud.angle]}${orbText(loud.orb)}`],
            },
          ]
        : []),
      ...retrogrades(chart, backwards, now),
    ],
    relationships: aspects,
    note: '这是所有人共有的天空。想知道它对你的影响，看行运盘。',
  }
}

const pauses: Partial<Record<string, string>> = {
  Mercury: '消息和约定多确认一遍，旧文件、旧联系人值得翻出来。',
  Venus: '旧人旧事会再出现，买大件、换造型缓一缓再定。',
  Mars: '硬推没有用，换个方法更快。',
  Jupiter: '新机会少一些，适合做好已经答应的事。',
  Saturn: '没做完的责任会回来，规矩可以重新谈。',
  Uranus: '想法在变，还不急着行动。',
  Neptune: '从前不愿面对的事会看明白。',
  Pluto: '该了结的事在心里慢慢了结。',
}

function retrogrades(chart: ReadableChart, bodies: ReturnType<typeof bodyOf>[], now: Date): Entry[] {
  if (!bodies.length) return []
  return [
    {
      title: `逆行：${bodies.map(({ label }) => label).join('、')}`,
      text: bodies
        .map(({ key, label }) => `${label}到${dateText(chart, turnAfter(key, now))}转顺：${pauses[key]}`)
        .join('\n'),
      evidence: bodies.map(({ label, text }) => `${label} ${text}（逆行）`),
    },
  ]
}
