import { branches, mod } from '../../../calendar/ganzhi.ts'
import { say } from '../../../classics/listener.ts'
import type { ToldReadings } from '../assist.ts'
import { lifeListener, type BaziCast } from '../cast.ts'
import { elementRelation, type ElementRelation } from '../../../calendar/element-relation.ts'
import { bodies, signAt } from '../../astrology/zodiac.ts'
import { longitudeOf } from '../sky.ts'
import { starSigns } from '../star-signs.ts'

/** 七政四余: the twelve palaces of the sky by their branches, and the lord of each from 子 on. */
const lords = [...'土土木火金水日月水金火木']

const lordTexts: Record<string, string> = {
  日: '命主太阳：心胸光明，重名声，忌事事争先。做看得见的事最合适。',
  月: '命主太阴：心思柔细，善体人意，忌随情绪起伏。和人相处的事最合适。',
  木: '命主木星：宽厚好学，多得人照应，忌过于随和。教人与经营最合适。',
  火: '命主火星：敏捷有胆，敢为人先，忌性急伤人。要动手、要闯的事最合适。',
  土: '命主土星：稳重耐劳，成就来得晚而牢，忌固守不变。长久的事最合适。',
  金: '命主金星：重情义、有品位，忌贪图享受。艺术与待人接物最合适。',
  水: '命主水星：机敏善谋，学得快，忌心思太散。文书与生意最合适。',
}

/** What the lord of the sun's palace does for the lord of the life. */
const support: Record<ElementRelation, string> = {
  same: '两宫之主同气，表里一致，认定的事容易做成。',
  bears: '太阳宫主生助命主，常有人在关键时扶一把。',
  rules: '太阳宫主克制命主，外面的要求多，早年受些约束，也因此成器。',
  isRuledBy: '命主制住太阳宫主，自己拿主意，得财靠用力。',
  isBornBy: '命主生太阳宫主，为名声与他人付出多，记得留力给自己。',
}

const elementOf = (lord: string) => ({ 日: '火', 月: '水' })[lord] ?? lord

export function compute(cast: BaziCast): ToldReadings {
  const { pillars, birth } = cast
  if (!pillars.hour) return {}
  const sun = longitudeOf(bodies[0].body, birth)
  const degree = Math.floor(sun % 30)
  // The signs run against the branches: 白羊座 is 戌, 金牛座 酉.
  const sunPlace = mod(10 - signAt(sun), 12)
  const hour = pillars.hour[1]!
  // The hour is laid on the sun's palace and counted on to 卯, where the sun rises: that palace is the life.
  const lifePlace = mod(sunPlace + 3 - branches.indexOf(hour), 12)
  const [sunBranch, lifeBranch] = [branches[sunPlace]!, branches[lifePlace]!]
  const [lord, sunLord] = [lords[lifePlace]!, lords[sunPlace]!]
  const listener = lifeListener(cast)
  const signOf = (place: number) => starSigns[mod(10 - place, 12)]!
  return {
    gongduResult: {
      gong: lifeBranch,
      du: degree,
      lord,
      mansion: '',
      sun: { gong: sunBranch, du: degree },
      steps: [
        `出生时太阳在${sunBranch}宫${degree}度（${signOf(sunPlace).name}）`,
        `按时辰粗推：以${hour}时加在${sunBranch}宫，顺数到卯，落在${lifeBranch}宫，即为命宫`,
        `命度与太阳同度：${lifeBranch}宫${degree}度，${lifeBranch}宫之主为${lord}`,
      ],
      sections: [
        { title: '命宫', text: `命在${lifeBranch}宫，待人处事${signOf(lifePlace).style}。` },
        { title: '命主', text: lordTexts[lord]! },
        {
          title: '太阳',
          text: `太阳在${sunBranch}宫，心里向往的是${signOf(sunPlace).strengths.join('、')}。`,
        },
        { title: '两宫之主', text: support[elementRelation(elementOf(sunLord), elementOf(lord))] },
      ].map(({ title, text }) => ({ title, text: say(listener, text) })),
    },
  }
}
