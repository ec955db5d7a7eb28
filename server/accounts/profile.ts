import type { Database } from 'better-sqlite3'
import type { ProfileFields } from '../../contracts/account/calls.ts'
import { branchStartHour, hourToBranch, type ProfileRecord } from '../../contracts/account/account.ts'
import { isoDate, readSolarDate, twoDigits } from '../calendar/moment.ts'
import { badField } from '../frame/call.ts'
import { changesIn, numberIn, textIn, wholeIn } from '../frame/fields.ts'
import { changeRow } from '../frame/rows.ts'
import { refuseForbiddenWords } from './forbidden-words.ts'
import { selfMember } from './groups.ts'
import { uploadedPath } from '../frame/uploads.ts'
import { accountInfo, nameOf, userRow, type UserRow } from './users.ts'

/**
 * The user's own data. Two groups of pages write them in words of their own, birth_date and birth_time or birth_year
 * to birth_minute. There is one record behind both, so that neither sees what the other has left behind.
 */

export function profileRecord(db: Database, id: number): ProfileRecord {
  const user = userRow(db, id)
  const {
    birth_year: year,
    birth_month: month,
    birth_day: day,
    birth_hour: hour,
    birth_minute: minute,
  } = user
  return {
    ...accountInfo(db, id),
    avatar: user.avatar ?? '',
    nick_name: nameOf(db, user),
    self_name: selfMember(db, id)?.name ?? '',
    gender: user.gender ?? 0,
    birth_year: year,
    birth_month: month,
    birth_day: day,
    birth_hour: hour === null ? null : hourToBranch(hour),
    birth_hour_num: hour,
    birth_minute: minute,
    birth_date: year && month && day ? isoDate({ year, month, day }) : '',
    birth_time: hour === null ? '' : `${twoDigits(hour)}:${twoDigits(minute ?? 0)}`,
    province: user.province ?? '',
    city: user.city ?? '',
    district: user.district ?? '',
    birth_longitude: user.birth_longitude,
    tel: user.phone ?? '',
    ...(user.wechat_openid && { wxopenid: true as const }),
    mbti_type: user.mbti_type ?? '',
    mbti_updated_at: user.mbti_updated_at,
  }
}

/** `area` is what older apps call the district. */
type Body = { [Name in keyof ProfileFields | 'area']?: unknown }
type Changes = Partial<UserRow>
type Reader = (body: Body, user: UserRow, db: Database) => Changes

/** Who reads each field: a new one has to be taken up here, or nobody would keep what was typed. */
const readers: Record<keyof Body, Reader | null> = {
  nick_name: nickNameIn,
  avatar: avatarIn,
  gender: genderIn,
  birth_date: birthDateIn,
  birth_year: birthDateIn,
  birth_month: birthDateIn,
  birth_day: birthDateIn,
  birth_time: birthTimeIn,
  birth_hour: birthTimeIn,
  birth_hour_num: birthTimeIn,
  birth_minute: birthTimeIn,
  province: birthPlaceIn,
  city: birthPlaceIn,
  district: birthPlaceIn,
  area: birthPlaceIn,
  birth_longitude: birthPlaceIn,
  // Says what is done with the others.
  sync_to_group: null,
}

/** What a body in either vocabulary changes. */
export function profileChanges(db: Database, user: UserRow, body: Body): Changes {
  const changes: Changes = {}
  for (const read of new Set(Object.values(readers))) if (read) Object.assign(changes, read(body, user, db))
  if (changes.nick_name === null) throw badField('姓名', '不能为空')
  refuseForbiddenWords(db, '姓名', changes.nick_name ?? '')
  return changes
}

/** Forms send back what they were shown. With what older apps show, the end of somebody's phone would become public. */
function nickNameIn(body: Body, user: UserRow, db: Database): Changes {
  const name = textIn(body, 'nick_name', '姓名', 32)
  const shown = [nameOf(db, user), `用户${user.phone?.slice(-4)}`, '微信用户']
  return user.nick_name === null && name && shown.includes(name) ? {} : changesIn({ nick_name: name })
}

function avatarIn(body: Body, { id, avatar }: UserRow, db: Database): Changes {
  const value = textIn(body, 'avatar', '头像', 300)
  if (!value || value === avatar) return {}
  if (/^avatar-(?:0[1-9]|1[0-2])$/.test(value)) return { avatar: value }
  const upload = uploadedPath(db, value, id)
  if (!upload) throw badField('头像')
  return { avatar: upload }
}

/** The app sends 0 when it doesn't know. */
function genderIn(body: Body): Changes {
  return changesIn({ gender: (wholeIn(body, 'gender', '性别', 0, 2) || undefined) as 1 | 2 | undefined })
}

function birthDateIn(body: Body, user: UserRow): Changes {
  const parts = ['birth_year', 'birth_month', 'birth_day'] as const
  // Pages without a date send "": they don't mean to clear it.
  if (body.birth_date) {
    const [, year, month, day] = /^(\d{4})-(\d\d?)-(\d\d?)$/.exec(String(body.birth_date)) ?? []
    if (!year) throw badField('出生日期')
    return birthDate(readSolarDate({ year, month, day }, '出生日期'))
  }
  if (parts.every((name) => body[name] === undefined)) return {}
  const date = parts.map((name) => (body[name] === undefined ? user[name] : body[name] || null))
  if (date.every((part) => part === null)) return { birth_year: null, birth_month: null, birth_day: null }
  const [year, month, day] = date
  return birthDate(readSolarDate({ year, month, day }, '出生日期'))
}

const birthDate = ({ year, month, day }: { year: number; month: number; day: number }): Changes => ({
  birth_year: year,
  birth_month: month,
  birth_day: day,
})

/** An hour that isn't known is null, and then there is no minute either. */
function birthTimeIn(body: Body): Changes {
  if (body.birth_time) {
    const [, hour, minute] = /^(\d\d?):(\d\d)$/.exec(String(body.birth_time)) ?? []
    if (!hour) throw badField('出生时间')
    return changesIn({
      birth_hour: wholeIn({ hour }, 'hour', '出生时间的小时', 0, 23),
      birth_minute: wholeIn({ minute }, 'minute', '出生时间的分钟', 0, 59),
    })
  }
  const minute = wholeIn(body, 'birth_minute', '出生时间的分钟', 0, 59)
  const asBranch = branchStartHour(String(body.birth_hour ?? ''))
  const hour =
    wholeIn(body, 'birth_hour_num', '出生时间的小时', 0, 23) ??
    asBranch ??
    wholeIn(body, 'birth_hour', '出生时间的小时', 0, 23)
  if (hour === null) return { birth_hour: null, birth_minute: null }
  return changesIn({ birth_hour: hour, birth_minute: minute })
}

/** A longitude belongs to its place: one that is left from another place would shift the true solar time. */
function birthPlaceIn(body: Body, user: UserRow): Changes {
  const place = changesIn({
    province: textIn(body, 'province', '省份', 32),
    city: textIn(body, 'city', '城市', 32),
    district: textIn(body, 'district' in body ? 'district' : 'area', '区县', 32),
  })
  const isMoved = (['province', 'city', 'district'] as const).some(
    (name) => name in place && place[name] !== user[name],
  )
  const longitude = numberIn(body, 'birth_longitude', '出生地经度', -180, 180)
  return {
    ...place,
    ...changesIn({ birth_longitude: longitude === undefined && isMoved ? null : longitude }),
  }
}

export function saveProfile(db: Database, id: number, changes: Changes): void {
  changeRow(db, 'users', id, changes)
}
