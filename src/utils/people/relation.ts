import type { DayDate } from '@contracts/calendar'
import {
  areCouple,
  areGenerations,
  isOfFamily,
  pairsOf,
  relationByRole,
  type Relation,
} from '@contracts/relation'
import { ownRole } from './people'

/** What the roles in a group tell of two people. A role says what somebody is to the user himself. */

interface Person {
  /** Empty for somebody who was typed in. */
  role: string
  birth: DayDate
}

const isOneself = ({ role }: Pick<Person, 'role'>) => [ownRole, '命主'].includes(role)

/** Whoever is a client is asked for beside anybody. */
const isKnown = ({ role }: Person) => role !== '客户' && relationByRole(role) !== null

function betweenRoles(one: Person, other: Person): Relation {
  if (areCouple(one.role, other.role)) return 'couple'
  const [first, second] = [one, other].map(({ role }) => relationByRole(role)!) as [Relation, Relation]
  if (!isOfFamily(first) || !isOfFamily(second)) return first === second ? first : 'friend'
  if (first === 'couple' && second === 'couple') return 'couple'
  return areGenerations(one.birth, other.birth) && [first, second].includes('parent') ? 'parent' : 'kin'
}

/** How two people stand to each other; null where their roles don't tell. */
export function relationBetween(one: Person, other: Person): Relation | null {
  if (isKnown(one) && isKnown(other)) return betweenRoles(one, other)
  const [known, beside] = isKnown(other) || isOneself(one) ? [other, one] : [one, other]
  const relation = relationByRole(known.role)
  if (isOneself(beside)) return relation ?? (known.role && !isOneself(known) ? 'friend' : null)
  if (!isKnown(known)) return null
  // Whoever types a birth beside that of his daughter asks for her and her friend, unless he is old enough to be her father.
  return relation === 'parent' && !areGenerations(one.birth, other.birth) ? null : relation
}

/**
 * How each two of several people stand to each other, in the order of `pairsOf`. Somebody typed in beside one's wife is
 * oneself, but not where one stands there already, or where others were typed in too.
 */
export function relationsAmong(people: Person[]): (Relation | null)[] {
  const isStranger = ({ role }: Person) =>
    !role && people.length > 2 && (people.some(isOneself) || people.filter((each) => !each.role).length > 1)
  return pairsOf(people).map(([first, second]) => {
    const [one, other] = [people[first]!, people[second]!]
    return isStranger(one) || isStranger(other) ? null : relationBetween(one, other)
  })
}
