import type { ZiweiChartView, ZiweiPalace, ZiweiScopeInfo, ZiweiStar } from '@contracts/ziwei/chart'
import type { ZiweiSayingsPalace, ZiweiSayingsRequest } from '@contracts/ziwei/readings'
import { readGender } from '@/utils/people/genders'

const namesOf = (stars: readonly ZiweiStar[]): string[] => stars.map(({ name }) => name).filter(Boolean)

/** Of those stars alone that have the mark. */
const marksOf = (stars: readonly ZiweiStar[], mark: (star: ZiweiStar) => string): Record<string, string> =>
  Object.fromEntries(stars.filter((star) => star.name && mark(star)).map((star) => [star.name, mark(star)]))

function palaceOf(palace: ZiweiPalace): ZiweiSayingsPalace {
  const { name, majorStars, minorStars, adjectiveStars, heavenlyStem, earthlyBranch, ages } = palace
  const large = [...majorStars, ...minorStars]
  return {
    name,
    majorStars: namesOf(majorStars),
    minorStars: namesOf(minorStars),
    adjectiveStars: namesOf(adjectiveStars),
    starMutagenMap: marksOf(large, ({ mutagen }) => mutagen && `化${mutagen.replace('化', '')}`),
    brightnessMap: marksOf(large, ({ brightness }) => brightness),
    heavenlyStem,
    earthlyBranch,
    isBodyPalace: palace.isBodyBranchPalace,
    ages,
  }
}

const scopeOf = (scope: ZiweiScopeInfo | null) =>
  scope && {
    heavenlyStem: scope.heavenlyStem,
    earthlyBranch: scope.earthlyBranch,
    ...(scope.mutagen.length === 4 ? { mutagen: scope.mutagen } : {}),
  }

/** The chart, as the sayings of its palaces are asked for. */
export function sayingsRequest(view: ZiweiChartView): ZiweiSayingsRequest {
  const { palaces, center, input, calculationProfile } = view
  const { decadal = null, yearly = null, age = null } = view.horoscope ?? {}
  return {
    palaces: palaces.map(palaceOf),
    gender: readGender(center.gender),
    horoscope:
      decadal || yearly
        ? {
            decadal: scopeOf(decadal),
            yearly: scopeOf(yearly),
            age: age?.nominalAge ? { nominalAge: age.nominalAge } : null,
          }
        : null,
    calculationProfile,
    birthYear: Number(/\d{4}/.exec(input.birthDate || center.solarDate)?.[0] ?? 0),
  }
}
