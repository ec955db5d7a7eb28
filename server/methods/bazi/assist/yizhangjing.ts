import type { YizhangjingResult, YzjCombo } from '../../../../contracts/bazi/yizhangjing.ts'
import { branchElement, branches, mod } from '../../../calendar/ganzhi.ts'
import { say, type Listener, type Said } from '../../../classics/listener.ts'
import type { Told, ToldReadings } from '../assist.ts'
import { lifeListener, type BaziCast } from '../cast.ts'
import { lunarAge } from '../../../calendar/lunar-date.ts'
import { zodiac } from '../chart.ts'
import {
  companions,
  dutyStars,
  elementOrgans,
  hourTexts,
  monthTexts,
  palmChildYears,
  palmLateYears,
  palmRules,
  palmStarTexts,
  palmYouthYears,
  realms,
  realmVerse,
  repeatedStars,
  sexRules,
  starPairs,
} from '../palm-texts.ts'
import { palmPlaces, palmStars } from '../palm.ts'

const starAt = (place: number) => palmStars[place]!
const textAt = (place: number) => palmStarTexts[place]!
const realmAt = (place: number) => realms[place % 6]!

const palaceNames = ['年宫', '月宫', '日宫', '时宫']
const points = { 吉: 2.5, 中: 1.5, 凶: 0.5 }

/** Numbers for each name, in the order in which the names first come. */
function countOf(names: string[]): Record<string, number> {
  const counts: Record<string, number> = {}
  for (const name of names) counts[name] = (counts[name] ?? 0) + 1
  return counts
}

function gradeOf(listener: Listener, places: number[]): NonNullable<Told<YizhangjingResult>['quality']> {
  const lucks = places.map((place) => textAt(place).luck)
  const score = lucks.reduce((sum, luck) => sum + points[luck], 0)
  const counts = countOf(places.map((place) => realmAt(place)[0]))
  const most = Math.max(...Object.values(counts))
  const own = realmAt(places[3]!)[0]
  const level = score >= 8 ? '上' : score >= 5 ? '中' : '下'
  const remarks = {
    上: '多得助力，想做的事可以放手去做',
    中: '有助力也有考验，贵在扬长避短',
    下: '考验在前，靠自己的耐心转好',
  }
  const lucky = lucks.filter((luck) => luck === '吉').length
  return {
    score,
    level,
    desc: say(listener, `四宫之中吉星${lucky}颗，${remarks[level]}。`),
    // Between equals the hour's realm decides, as its star does.
    mainDao: counts[own] === most ? own : Object.keys(counts).find((realm) => counts[realm] === most)!,
  }
}

/** "权" of 天权, by which the tables of neighbours go. */
const signAt = (place: number) => starAt(place).slice(1)

const named = (signs: string[]) => signs.map((sign) => `天${sign}`).join('、')

/** What the stars of the other palaces do to that of the hour, and what stars do to each other. */
function combinations(listener: Listener, places: number[]): Told<YzjCombo>[] {
  const combo = (isGood: boolean, text: string) => ({
    type: isGood ? 'assist' : 'clash',
    text: say(listener, text),
  })
  const signs = places.map(signAt)
  const [year, month, , hour] = signs as [string, string, string, string]
  const others = [...new Set(signs.slice(0, 3))]

  const met = companions[hour]!.flatMap(([stars, isGood, text]) => {
    const here = others.filter((sign) => stars.includes(sign))
    return here.length ? [{ here, ...combo(isGood, `命宫天${hour}逢${named(here)}：${text}。`) }] : []
  })
  const isTold = (sign: string) => met.some(({ here }) => here.includes(sign))
  const pairs = starPairs
    .filter(([pair]) => [...pair].every((sign) => signs.includes(sign)))
    // With the star of the hour the table above has the say.
    .filter(([pair]) => !pair.includes(hour) || !isTold(pair.replace(hour, '')))
    .map(([pair, text]) => combo(false, `${named([...pair])}同见：${text}。`))
  const repeats = [...new Set(places)].flatMap((place) => {
    const [isGood, text] = repeatedStars[place]![count(places, place) - 2] ?? []
    return isGood ? [combo(true, `${starAt(place)}${count(places, place)}重：${text}`)] : []
  })
  return [
    ...met.map(({ type, text }) => ({ type, text })),
    ...pairs,
    ...repeats,
    ...([year, month].every((sign) => '贵寿权'.includes(sign))
      ? [combo(true, `年宫天${year}、月宫天${month}：祖业丰厚，门第光彩。`)]
      : []),
    ...('破刃孤厄'.includes(hour) ? [combo(false, `时宫见天${hour}：与配偶、子女相处要多费心。`)] : []),
  ]
}

/** What the book looks for in a man's chart, or in a woman's. */
function readingsForSex(listener: Listener, places: number[], isMale: boolean): Said[] {
  const signs = places.map(signAt)
  const sex = isMale ? 'man' : 'woman'
  const met = (stars: string) => [...new Set(signs)].filter((sign) => stars.includes(sign))
  const told = sexRules[sex].filter(({ stars, with: helpers, without, twice }) => {
    if (twice) return signs.filter((sign) => sign === stars).length > 1
    return met(stars).length && (!helpers || met(helpers).length) && (!without || !met(without).length)
  })
  const feared = sexRules[sex][0]!.stars
  return [
    ...(met(feared).length ? [] : [sexRules.clear[sex]]),
    ...told.map(({ stars, text }) => text(named(met(stars)))),
  ].map((text) => say(listener, text))
}

/** Without what it was good for. */
const asPast = (period: string): string => period.replace(/，(?:[宜忌]|适合).*/, '。')

/** What a period brings: posts and contracts to those who work. */
function periodText(place: number, startAge: number, isOver: boolean) {
  const { summary, period, advice } = textAt(place)
  const own =
    startAge < 10 ? palmChildYears : startAge < 20 ? palmYouthYears : startAge > 60 ? palmLateYears : null
  // Three years on, most of the seven are told rightly.
  const listener = { ages: [startAge + 3] }
  const [told, toldLater = told] = own ? own[place]!.split(' | ') : [period, asPast(period)]
  return {
    summary: own ? '' : summary,
    detail: say(listener, (isOver ? toldLater : told)!),
    advice: say(listener, own || isOver ? '' : advice),
  }
}

const count = (places: number[], place: number) => places.filter((each) => each === place).length

const yearsOfPeriod = 7

export function compute(cast: BaziCast): ToldReadings {
  const { year, month, day, hour } = palmPlaces(cast)
  if (hour === null) return {}
  const { lunar, isMale, pillars } = cast
  const places = [year, month, day, hour]
  const listener = lifeListener(cast)
  const age = lunarAge(lunar, cast.thisYear)
  const tell = (text: string) => say(listener, text)
  const quality = gradeOf(listener, places)
  const step = (from: number, count: number) => mod(from + (isMale ? count : -count), 12)
  const way = isMale ? '顺' : '逆'
  const hourSign = pillars.hour[1]!
  /** The luck begins beside the hour's palace and moves on every seven years, each year of it by one place. */
  const luckAt = (age: number) => {
    const period = Math.floor((age - 1) / yearsOfPeriod)
    return step(hour, 1 + period + ((age - 1) % yearsOfPeriod))
  }
  const lunarMonth = `${lunar.isLeap ? '闰' : ''}${lunar.month}`
  const counts = countOf(places.map(starAt))
  const landing = (place: number) => `落在${branches[place]}宫，得${starAt(place)}星（${realmAt(place)[0]}）`
  const element = branchElement(branches[hour]!)
  const [organs, care] = elementOrgans[element]!
  // The head of the chart changes the animal at 立春.
  const isOtherYear = branches[year] !== pillars.year[1]
  const yearNote = isOtherYear ? `一掌经从正月初一算年，这里属${zodiac[year]}。` : ''
  const [dutyStar, dutyText] = dutyStars[(lunar.day - 1) % dutyStars.length]!

  return {
    yizhangjingResult: {
      quality,
      genderLabel: isMale ? '乾造' : '坤造',
      direction: `${way}行`,
      course: places.map((place, at) => ({
        label: `${palaceNames[at]}（${['祖上', '父母', '夫妻', '子女'][at]}）`,
        star: starAt(place),
        zhi: branches[place]!,
        dao: realmAt(place)[0],
        posDetail: tell(['', textAt(place).month, textAt(place).day, ''][at]!),
      })),
      mingGong: {
        star: starAt(hour),
        gongZhi: branches[hour]!,
        dao: realmAt(hour)[0],
        starVerse: '',
        starDetail: tell(textAt(hour).hour),
        starNature: textAt(hour).nature,
      },
      starDetails: Object.fromEntries(
        palmStars.map((star, place) => {
          const { detail, luck } = textAt(place)
          return [star, { verse: '', detail: tell(detail), luck }]
        }),
      ),
      starCounts: counts,
      derivation: {
        yearStep: `${branches[year]}年生，${landing(year)}`,
        monthStep: `从年宫起正月，${way}数到${lunar.isLeap ? '闰' : ''}${'正二三四五六七八九十冬腊'[lunar.month - 1]}月${lunar.isLeap && lunar.day > 15 ? '（十五日后作下月）' : ''}，${landing(month)}`,
        dayStep: `从月宫起初一，${way}数到第${lunar.day}日，${landing(day)}`,
        hourStep: `从日宫起子时，${way}数到${hourSign}时，${landing(hour)}`,
        mingGongStep: `生时所落之宫即是命宫，${landing(hour)}`,
      },
      daoCounts: countOf(places.map((place) => realmAt(place)[0])),
      sixDaoVerse: realmVerse,
      daoDetail: { detail: tell(realms.find(([realm]) => realm === quality.mainDao)![1]) },
      yearZhi: branches[year]!,
      yearInfo: { animal: zodiac[year]!, detail: tell(yearNote + textAt(year).year) },
      yearGong: { star: starAt(year), dao: realmAt(year)[0] },
      comboResults: combinations(listener, places),
      lunarMonth,
      monthInfo: { verse: '', detail: tell(monthTexts[lunar.month - 1]!) },
      lunarDay: String(lunar.day),
      dayStarInfo: { name: dutyStar, detail: tell(dutyText) },
      hourInfo: { time: `${hourSign}时`, detail: tell(hourTexts[branches.indexOf(hourSign)]!) },
      dayunList: Array.from({ length: 12 }, (_, at) => {
        const startAge = at * yearsOfPeriod + 1
        const place = luckAt(startAge)
        const { luck } = textAt(place)
        const [gongZhi, star] = [branches[place]!, starAt(place)]
        return {
          startAge,
          endAge: startAge + yearsOfPeriod - 1,
          gongZhi,
          star,
          luck,
          ...periodText(place, startAge, age >= startAge + yearsOfPeriod),
        }
      }),
      xiaoyunList: Array.from({ length: 30 }, (_, at) => {
        const place = luckAt(at + 1)
        return { age: at + 1, gongZhi: branches[place]!, star: starAt(place), luck: textAt(place).luck }
      }),
      // What the four palaces say of the family stands with the year, month, day and hour.
      liuqinAnalysis: [],
      mainGong: { star: starAt(hour) },
      diseaseInfo: `时宫在${branches[hour]}，五行属${element}，传统上配${organs}：${care}。身体不适请及时就医。`,
      applicableMisc: readingsForSex(listener, places, isMale),
      fortuneRules: palmRules,
      // Where a star gets better by standing twice, the combinations say so.
      chongfanSong: palmStars.flatMap((star, place) => {
        const [isGood, text] = repeatedStars[place]![(counts[star] ?? 0) - 2] ?? []
        return isGood === false ? [tell(`${star}犯${counts[star]}重：${text}`)] : []
      }),
    },
  }
}
