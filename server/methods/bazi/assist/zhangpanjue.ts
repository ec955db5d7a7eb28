import { say } from '../../../classics/listener.ts'
import type { ToldReadings } from '../assist.ts'
import { lifeListener, type BaziCast } from '../cast.ts'
import { repeatedStars } from '../palm-texts.ts'
import { palmPlaces, palmStars } from '../palm.ts'

/** What each star of the palm stands for, and what it means for somebody who meets it once. */
const meanings: [basic: string, once: string][] = [
  ['天贵主尊重', '自重而有志气，能得人敬。'],
  ['天厄主磨炼', '早年多波折，离乡反能安身。'],
  ['天权主掌事', '有主见，能担当，适合带人。'],
  ['天破主更新', '财来财去，破旧方能立新。'],
  ['天奸主机变', '心思灵巧，善于应变。'],
  ['天文主文采', '聪明好学，宜读书写作。'],
  ['天福主安稳', '心宽福厚，衣食不缺。'],
  ['天驿主奔走', '在外活动多，动中得利。'],
  ['天孤主独立', '喜清静，凡事靠自己。'],
  ['天刃主刚强', '果断有胆，能成难事。'],
  ['天艺主技艺', '手巧多能，一技足以养身。'],
  ['天寿主平和', '心性慈和，做事有始有终。'],
]

export function compute(cast: BaziCast): ToldReadings {
  const { year, month, day, hour } = palmPlaces(cast)
  if (hour === null) return {}
  const places = [year, month, day, hour]
  const counts = palmStars.map((_, place) => places.filter((each) => each === place).length)
  return {
    zpjStarBasic: Object.fromEntries(palmStars.map((star, at) => [star, meanings[at]![0]])),
    zhangpanjueResult: {
      genderLabel: cast.isMale ? '男命' : '女命',
      qualityInfo: null,
      stars: palmStars,
      starCounts: Object.fromEntries(
        palmStars.map((star, at) => [star, counts[at]!]).filter(([, count]) => count),
      ) as Record<string, number>,
      yearStar: palmStars[year]!,
      monthStar: palmStars[month]!,
      dayStar: palmStars[day]!,
      hourStar: palmStars[hour]!,
      interpretations: [...new Set(places)].map((place) => ({
        star: palmStars[place]!,
        degreeVerse: say(
          lifeListener(cast),
          repeatedStars[place]![counts[place]! - 2]?.[1] ?? meanings[place]![1],
        ),
      })),
    },
  }
}
