import type { MemberPick } from './people'

export interface MemberPlace {
  name: string
  longitude: number
  /** Only of a place that the tables know. */
  latitude?: number
  province?: string
}

/** Where somebody was born. Null when nobody has said so, or in words that name no place. */
export async function findMemberPlace(
  member: Pick<MemberPick, 'birthPlace' | 'birthLongitude'>,
): Promise<MemberPlace | null> {
  const { birthPlace, birthLongitude } = member
  if (!birthPlace && birthLongitude === null) return null
  // The tables of all districts.
  const { resolveMemberBirthPlace } = await import('./places-on-demand')
  return resolveMemberBirthPlace({ birthPlace, birthLongitude })
}
