import { emptyBaziAnswer } from '@contracts/bazi/chart'
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import PersonHead from './person-head.vue'
import type { BasicPage } from './props'

const births = [
  ['1990年5月6日 08时30分', ['1990年5月6日 08:30', '农历四月十二']],
  ['农历1990年四月十二 08时30分（公历1990年5月6日）', ['农历1990年四月十二 08:30', '公历1990年5月6日']],
] as const
for (const [birthTime, lines] of births)
  test(`${birthTime} stands there in both calendars, once each`, () => {
    const answer = emptyBaziAnswer()
    const basic = { ...answer.basic, lunarMonth: '四', lunarDay: '十二' }
    const page = { ...answer, basic, birthTime } as unknown as BasicPage
    const when = mount(PersonHead, { props: { page } }).find('.person-when p')
    expect([...when.element.children].map((line) => line.textContent)).toEqual(lines)
  })
