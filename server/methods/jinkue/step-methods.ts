import type { JinkueDunfaView } from '../../../contracts/jinkue.ts'
import { branches, mod } from '../../calendar/ganzhi.ts'
import { monthGeneralNames } from '../../calendar/month-general.ts'
import { hourPillar } from '../../calendar/pillars.ts'
import { generalNames } from '../../classics/nobles.ts'
import { castLesson } from './cast-lesson.ts'
import type { Cast } from './cast.ts'
import { judge } from './judgement.ts'
import {
  elementOf,
  generalPlace,
  placeKeys,
  spiritPlace,
  strongestElement,
  type PlaceKey,
  type Places,
} from './lesson.ts'
import { weather } from './matter-signs.ts'
import { motionSummary, usedSummary } from './reading.ts'

/**
 * 次客法: lessons for further people who ask within the same double hour and from the same side. The twelfth would be
 * the first again. For 三干再遁 and 双将法 no book gives a rule.
 */

const followers = 11

/** 五子元遁 from the last 人元 instead of the day. */
const nextStem = (stem: string, earth: string) => hourPillar(stem, earth)[0]!

interface Method {
  title: string
  /** The lesson after `count` steps. */
  step: (cast: Cast, first: Places, count: number) => Partial<Places>
  extra?: (cast: Cast, count: number) => { label: string; value: string }[]
}

/** A yang general of the month goes three back, then five on; a yin one three on, then five back. */
function generalAfter({ general }: Cast, count: number): number {
  const at = branches.indexOf(general)
  const direction = at % 2 ? 1 : -1
  const pairs = count >> 1
  return mod(at + direction * (pairs * -2 + (count % 2) * 3), 12)
}

const methods: Record<string, Method> = {
  renyuan: { title: '人元再遁', step: () => ({}) },
  yishen: {
    title: '移神法',
    step: ({ day }, { 神 }, count) => ({ 神: spiritPlace(day, generalNames.indexOf(神.name) + count) }),
  },
  huanjiang: {
    title: '换将法',
    step: (cast, _first, count) => ({
      将: generalPlace(
        cast.day,
        generalAfter(cast, count) + branches.indexOf(cast.earth) - branches.indexOf(cast.hour),
      ),
    }),
    extra: (cast, count) => {
      const at = generalAfter(cast, count)
      return [{ label: '改用月将', value: `${branches[at]}（${monthGeneralNames[at]}）` }]
    },
  },
}

const signOf = ({ stem, branch, name }: Places[PlaceKey]) => stem + branch + (name && `（${name}）`)

function rowsOf(places: Places, before: Places): JinkueDunfaView['result']['keshi'] {
  return placeKeys.map((key) => {
    const [now, then] = [places[key], before[key]]
    return {
      label: key,
      gan: now.stem,
      zhi: now.branch,
      name: now.name,
      wuxing: elementOf(now),
      changed: now.stem !== then.stem,
      note: signOf(now) === signOf(then) ? '' : signOf(then),
    }
  })
}

function viewsOf(key: string, { title, step, extra }: Method, cast: Cast, first: Places) {
  const views: Record<string, JinkueDunfaView> = {}
  let before = first
  for (let count = 1; count <= followers; count++) {
    const stem = nextStem(before.干.stem, cast.earth)
    const places = { ...first, ...step(cast, first, count), 干: { ...first.干, stem } }
    const { headline } = judge(castLesson(cast, places), undefined)
    views[count] = {
      result: {
        title,
        canIterate: true,
        keshi: rowsOf(places, before),
        duanyu: `给这个时辰里第${count + 1}位来问的人：${headline}。用爻：${usedSummary(places)}。${motionSummary(cast.day, places)}。`,
        extra: extra?.(cast, count) ?? [],
      },
      assist: { method: key, iteration: count },
    }
    before = places
  }
  return views
}

/** 测天气: no further lesson, but what the strongest element of this one brings. */
function weatherView(places: Places): JinkueDunfaView {
  const top = strongestElement(places)
  const duanyu = `四位以${top}最旺，不受克制，主${weather[top]}。`
  return {
    result: { title: '测天气', canIterate: false, keshi: [], duanyu, extra: [] },
    assist: { method: 'tianqi', iteration: 1 },
  }
}

export const stepViews = (cast: Cast, places: Places): Record<string, Record<string, JinkueDunfaView>> => ({
  ...Object.fromEntries(
    Object.entries(methods).map(([key, method]) => [key, viewsOf(key, method, cast, places)]),
  ),
  tianqi: { 1: weatherView(places) },
})
