import type { VipReportBoard, VipReportCard } from '../../../contracts/life-report.ts'
import { bodies, signAt } from '../../methods/astrology/zodiac.ts'
import { ascendantAt, longitudeOf } from '../../methods/bazi/sky.ts'
import { moonMoods, starSigns } from '../../methods/bazi/star-signs.ts'
import { birthMoment } from '../../methods/bazi/western-birth.ts'
import { ageIn } from '../../methods/judgement/judged.ts'
import { portrayDay } from '../../methods/judgement/portraits.ts'
import { tellSeat } from '../../methods/judgement/telling.ts'
import { card, palaceCard, section, statementCards } from '../cards.ts'
import type { Person } from '../person.ts'
import { planetCards } from '../planets.ts'

export function boards(person: Person): VipReportBoard[] {
  const { take, rest } = statementCards(person, 'personality')
  return section(
    'self',
    portraitCard(person),
    take('structure', '天性'),
    take('action', '做事的样子'),
    take('social', '和人相处'),
    palaceCard(person, '一生的底色', '命'),
    signsCard(person),
    ascendantCard(person),
    ...planetCards(person),
    rest('性格里的其他几面'),
  )
}

function portraitCard(person: Person): VipReportCard {
  const { pillars, nowYear } = person.judged
  const { xingge, tianfu } = portrayDay(pillars.day, ageIn(person.judged, nowYear))
  return card('你是怎样的人', xingge + tianfu, [`出生那天是${pillars.day}日`, tellSeat(pillars.day)])
}

/** The moon may change its sign within a day, so that it needs the hour. */
function signsCard({ cast, stars }: Person): VipReportCard {
  const signOf = (name: string) => {
    const { body } = bodies.find((each) => each.name === name)!
    const longitude = longitudeOf(body, birthMoment(cast))
    return { at: signAt(longitude), degree: Math.floor(longitude % 30) }
  }
  const sun = signOf('太阳')
  const moon = stars && signOf('月亮')
  const { name, style, strengths } = starSigns[sun.at]!
  const told = (sign: typeof sun) => `${starSigns[sign.at]!.name}${sign.degree}度`
  return card(
    '星座里的你',
    [
      `${name}：${style}。长处是${strengths.join('、')}。`,
      moon && `${moonMoods[moon.at]!}（月亮在${starSigns[moon.at]!.name}）。`,
    ]
      .filter(Boolean)
      .join(''),
    [`出生时太阳在${told(sun)}`, ...(moon ? [`月亮在${told(moon)}`] : [])],
  )
}

/** The sign changes every two hours, and with the place. A double hour alone could miss it. */
function ascendantCard({ cast, place, isMinuteKnown }: Person): VipReportCard | undefined {
  if (!place || !isMinuteKnown) return undefined
  const longitude = ascendantAt(cast.birth, place)
  const sign = signAt(longitude)
  const { name, style } = starSigns[sign]!
  const isAsSun = sign === signAt(longitudeOf(bodies[0].body, cast.birth))
  return card('别人先看到的你', isAsSun ? '第一眼看到的，就是你本来的样子。' : `${style}。`, [
    `出生时东方升起的是${name}${Math.floor(longitude % 30)}度（上升星座）`,
  ])
}
