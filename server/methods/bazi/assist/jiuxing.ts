import type { BaziAssistReadings, JiuxingResult, SolutionMethod } from '../../../../contracts/bazi/assist.ts'
import { nayin, nayinElement, stems } from '../../../calendar/ganzhi.ts'
import { lunarAge } from '../../../calendar/lunar-date.ts'
import type { BaziCast } from '../cast.ts'
import { elementRelation, type ElementRelation } from '../../../calendar/element-relation.ts'
import { yearPillar } from '../../../calendar/pillars.ts'
import { judge } from '../../judgement/judge.ts'
import { nineStarAt, type NineStar } from '../nine-stars.ts'

/** 五运: the pairs of stems five apart turn into one element, in excess in yang years and short in yin years. */
function yearMotion(year: number): string {
  const stem = stems.indexOf(yearPillar(year)[0]!)
  return `${[...'土金水木火'][stem % 5]}运${stem % 2 ? '不及' : '太过'}`
}

/** What the year's element does to that of the star, and to that of the person. */
const heaven: Record<ElementRelation, string> = {
  same: '与照命星同气，星的特点格外明显。',
  bears: '生助照命星，星的力量得到发挥。',
  rules: '制住照命星，星的影响减轻，好坏都淡一些。',
  isRuledBy: '受照命星所制，外面的形势跟着自己的节奏走。',
  isBornBy: '由照命星所生，付出多，回报稍晚。',
}
const earth: Record<ElementRelation, string> = {
  same: '与本命比和，环境熟悉，多有同伴。',
  bears: '生本命，得环境扶持，宜进。',
  rules: '克本命，环境有压力，宜守。',
  isRuledBy: '为本命所克，财在用力之后，宜勤。',
  isBornBy: '泄本命之气，操劳多，宜养。',
}
const points: Record<ElementRelation, number> = { same: 0, bears: 1, rules: -1, isRuledBy: 0, isBornBy: -1 }

function readYear(cast: BaziCast, year: number) {
  const pillar = yearPillar(year)
  const star = nineStarAt(lunarAge(cast.lunar, year), cast.isMale)
  const sound = nayinElement(pillar)
  const [onStar, onPerson] = [
    elementRelation(sound, star.element),
    elementRelation(sound, nayinElement(cast.pillars.year)),
  ]
  const sum = { 吉: 1, 平: 0, 凶: -1 }[star.luck] + points[onPerson]
  return {
    age: lunarAge(cast.lunar, year),
    star: {
      name: star.name,
      luckText: star.luck,
      wuxing: star.element,
      duanyu: { male: star.male, female: star.female, advice: star.advice },
    },
    liunianNayin: nayin(pillar),
    liunianZhuyun: yearMotion(year),
    tianAnalysis: `流年纳音属${sound}，${heaven[onStar]}`,
    diAnalysis: `流年纳音属${sound}，${earth[onPerson]}`,
    zongheAnalysis:
      sum > 0
        ? '星与年都肯帮忙，可以把目标定高一点。'
        : sum < 0
          ? '阻力多于助力，稳住身体与钱财，等下一程。'
          : '好坏相抵，做熟悉的事最稳。',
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
function solutions({ name, offering }: NineStar, { pillars, isMale }: BaziCast): SolutionMethod[] {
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
    { title: '行善积福', desc: '孝敬长辈，帮人一把，旧书都说这是最稳的化解。' },
  ]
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

export function compute(cast: BaziCast): Partial<BaziAssistReadings> {
  const { thisYear, pillars, isMale } = cast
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
