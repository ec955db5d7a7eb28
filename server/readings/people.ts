import { isMbtiType } from '../../contracts/mbti.ts'
import { isRecord, type JsonRecord } from '../../contracts/read.ts'
import { genderIfTold } from '../../contracts/records/gender.ts'
import { joined, records, words } from './fields.ts'

/** Who asks and whose chart it is, without anybody's name. */

export const isPerson = (value: JsonRecord): boolean =>
  ['gender', 'sex', 'birthTime', 'birthDate', 'mbtiType'].some((field) => field in value) ||
  isMbtiType(value.type)

export const namesOfPeople = new Set([
  'name',
  'clientName',
  'customerName',
  'memberName',
  'subject',
  'phone',
  'phoneNo',
  'mobile',
])

/** Words by which people write down whom they mean. They say who it is, and name nobody. */
const isNobodysName = (name: string) =>
  name.length < 2 ||
  /^[\d\s+-]+$/.test(name) ||
  /^([男女甲乙]方|[男女]?命主|本人|自己|TA|[我他她].*|.*(朋友|客户|同事|老板|先生|女士)|[老小]?[公婆弟妹]|(.)\3)$/.test(
    name,
  ) ||
  /^(丈夫|妻子|爱人|对象|父亲|母亲|儿子|女儿|孩子|宝宝|未命名.*)$/.test(name)

/** Every name in a chart, and what stands in its place: two people stay apart. */
export function aliasesIn(chart: JsonRecord): [name: string, alias: string][] {
  const people = new Map<string, string>()
  const look = (value: unknown, depth: number): void => {
    if (depth > 5 || typeof value !== 'object' || value === null) return
    if (isRecord(value) && isPerson(value))
      for (const field of namesOfPeople) {
        const name = words(value, field)
        if (name && !isNobodysName(name) && !people.has(name))
          people.set(name, genderIfTold(value.gender ?? value.sex))
      }
    for (const each of Object.values(value)) look(each, depth + 1)
  }
  look(chart, 0)
  const sexes = [...people.values()]
  const isCouple = sexes.length === 2 && sexes.includes('男') && sexes.includes('女')
  return [...people].map(([name, sex], at) => [
    name,
    people.size === 1 ? '命主' : isCouple ? `${sex}方` : `${'甲乙丙丁戊己庚辛壬癸'[at] ?? '某'}方`,
  ])
}

const birthOf = (person: unknown): string => {
  const [date = '', clock = '', hour = ''] = ['birthDate', 'birthTime', 'hourZhi'].map((name) =>
    words(person, name),
  )
  // Some forms keep the date in both.
  const time = clock.length > 5 ? clock : date && joined([date, clock || (hour && `${hour}时`)])
  return time && `${time}生`
}

/** Two people in one chart: a man and a woman go by that, others by 甲 and 乙. */
export function pairOf(chart: JsonRecord): { persons: JsonRecord[]; sides: string[] } {
  const persons = records(chart, 'persons')
  const sexes = persons.map(({ gender }) => genderIfTold(gender))
  const isCouple = sexes.includes('男') && sexes.includes('女')
  return {
    persons,
    sides: sexes.map((sex, at) => (isCouple ? `${sex}方` : `${'甲乙'[at] ?? ''}方（${sex}）`)),
  }
}

/** The title of the section and its text: a model that isn't told takes the asker for the one whose chart it is. */
export function tellPeople(chart: JsonRecord): [title: string, text: string] {
  const sex =
    ['gender', 'sex', 'center.gender', 'input.gender']
      .map((path) => genderIfTold(words(chart, path)))
      .find(Boolean) ?? ''
  const { persons, sides } = pairOf(chart)
  if (persons.length === 2) {
    const told = persons.map((person, at) => joined([sides[at], birthOf(person)], '，'))
    return ['两个人', `${told.join('；')}。来问的可能是其中一位，也可能是别人。`]
  }
  const { date, time, chartType } = isRecord(chart.input) ? chart.input : {}
  const birth = birthOf(chart) || (chartType !== 'sky' && birthOf({ birthDate: date, birthTime: time }))
  // Who is to get a name may not be born yet.
  if ('surname' in chart && 'names' in chart) return ['要取名的人', joined([sex, birth], '，')]
  if (birth) return ['命主', `${joined([sex, birth], '，')}。来问的可能是本人，也可能是替他问的人。`]
  const helper = genderIfTold(chart.consultantGender)
  return ['问事人', sex && joined([sex, helper && `由咨询师（${helper}）代问`], '，')]
}
