import type { JiuxingResult, SolutionMethod } from '../../../../contracts/bazi/assist.ts'
import { nayin, nayinElement } from '../../../calendar/ganzhi.ts'
import { lunarAge } from '../../../calendar/lunar-date.ts'
import { firstWorkingAge, say, type Line } from '../../../classics/listener.ts'
import type { Told, ToldReadings } from '../assist.ts'
import { firstToldYear, lifeListener, type BaziCast } from '../cast.ts'
import { elementRelation, type ElementRelation } from '../../../calendar/element-relation.ts'
import { yearPillar } from '../../../calendar/pillars.ts'
import { judge } from '../../judgement/judge.ts'
import { movementText, yearOf } from '../../wuyun/year.ts'
import { nineStarAt, type NineStar } from '../nine-stars.ts'

/** What the year's element does to that of the star, and to that of the person. They are told to people of any age. */
const heaven: Record<ElementRelation, string> = {
  same: '与照命星同气，星的特点格外明显。',
  bears: '生助照命星，星的力量得到发挥。',
  rules: '制住照命星，星的影响减轻，好坏都淡一些。',
  isRuledBy: '受照命星所制，外面的变化影响不大。',
  isBornBy: '由照命星所生，星的力量用得快，中途歇一歇。',
}
const earth: Record<ElementRelation, string> = {
  same: '与本命比和，环境熟悉，多有同伴。',
  bears: '生本命，身边的人肯帮忙，宜进。',
  rules: '克本命，周围的变化多些，宜守。',
  isRuledBy: '为本命所克，肯出力就有收获，宜勤。',
  isBornBy: '泄本命之气，容易累，宜养。',
}
const points: Record<ElementRelation, number> = { same: 0, bears: 1, rules: -1, isRuledBy: 0, isBornBy: -1 }

/** When star and year help, when they hold each other, and when they hinder. */
const sums: Line[] = [
  {
    text: '星与年都肯帮忙，可以把目标定高一点。',
    child: '长得快的一年，多见识、多活动。',
    youth: '进步快的一年，想学的趁早开头。',
    late: '精神好的一年，想做的事可以安排。',
  },
  {
    text: '好坏相抵，做熟悉的事最稳。',
    child: '平稳的一年，作息照常就好。',
    youth: '平稳的一年，照自己的步子学。',
    late: '平稳的一年，照常过日子。',
  },
  {
    text: '阻力多于助力，稳住身体与钱财，等下一程。',
    child: '容易累的一年，大人多陪着些。',
    youth: '容易累的一年，睡够了再用功。',
    late: '容易乏的一年，少操心，多歇息。',
  },
]

function readYear(cast: BaziCast, year: number) {
  const pillar = yearPillar(year)
  const age = lunarAge(cast.lunar, year)
  const listener = { ages: [age], isStudent: age < firstWorkingAge }
  const star = nineStarAt(age, cast.isMale)
  const { child, youth, late } = star
  const tell = (text: string, at: 0 | 1) =>
    say(listener, { text, child: child[at], youth: youth[at], late: late[at] })
  const sound = nayinElement(pillar)
  const [onStar, onPerson] = [
    elementRelation(sound, star.element),
    elementRelation(sound, nayinElement(cast.pillars.year)),
  ]
  const sum = { 吉: 1, 平: 0, 凶: -1 }[star.luck] + points[onPerson]
  return {
    age,
    star: {
      name: star.name,
      luckText: star.luck,
      wuxing: star.element,
      duanyu: { male: tell(star.male, 0), female: tell(star.female, 0), advice: tell(star.advice, 1) },
    },
    liunianNayin: nayin(pillar),
    liunianZhuyun: movementText(yearOf(pillar)),
    tianAnalysis: `流年纳音属${sound}，${heaven[onStar]}`,
    diAnalysis: `流年纳音属${sound}，${earth[onPerson]}`,
    zongheAnalysis: say(listener, sums[sum > 0 ? 0 : sum < 0 ? 2 : 1]!),
  }
}

/** What an element is strengthened by. */
const remedies: Record<string, string> = {
  木: '绿色衣物、花木，多向东走，清晨到林间散步',
  火: '红色或暖光，多向南走，晒太阳、动一动',
  土: '黄色或陶器，家居收拾整齐，饮食定时',
  金: '白色或金属器物，多向西走，把杂物清掉',
  水: '黑色或蓝色，多向北走，多喝水、早些睡',
}

/** Colours and directions are those of the element that helps the person most, as on every other page. */
function solutions({ name, offering }: NineStar, cast: BaziCast): Told<SolutionMethod>[] {
  const { pillars, isMale } = cast
  const { yong } = judge({ pillars, isMale }).useful
  return [
    {
      title: '调和五行',
      desc: `八字里最帮你的是${yong}（用神），星好星坏都用得上：${remedies[yong]}。`,
    },
    {
      title: '祭星旧俗',
      desc: `民间正月初八夜点灯敬星，称为“顺星”，图个一年心安。旧书供${name}面向${offering}。`,
    },
    { title: '行善积福', desc: '善待家人，帮人一把，旧书都说这是最稳的化解。' },
  ].map(({ title, desc }) => ({ title, desc: say(lifeListener(cast), desc) }))
}

function enriched({ alias, luck }: NineStar): JiuxingResult['enriched'] {
  return {
    alias: { alias },
    gejue: '',
    xiangxi: null,
    action: luck === '凶' ? '躲' : '顺',
    duxingText:
      luck === '凶' ? '旧俗遇此星宜“躲”：不抢风头，不走险路。' : '旧俗遇此星宜“顺”：顺着它的长处做事。',
    huajieText: '',
  }
}

export function compute(cast: BaziCast): ToldReadings {
  const { pillars, isMale } = cast
  const thisYear = firstToldYear(cast)
  const star = nineStarAt(lunarAge(cast.lunar, thisYear), isMale)
  return {
    jiuxingResult: {
      ...readYear(cast, thisYear),
      genderText: isMale ? '男' : '女',
      birthNayin: nayin(pillars.year),
      enriched: enriched(star),
    },
    nextYearResult: {
      ...readYear(cast, thisYear + 1),
      year: thisYear + 1,
      yearGanzhi: yearPillar(thisYear + 1),
    },
    solutionMethods: solutions(star, cast),
  }
}
