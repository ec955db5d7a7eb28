// @vitest-environment node
import { expect, test } from 'vitest'
import { momentAt } from '../../calendar/moment'
import { xunwuChart } from './chart'
import { things } from './things'

test('a lost thing has one direction and one chance, whichever moment and thing', () => {
  for (let at = 0; at < 400; at += 1) {
    const moment = momentAt(Date.UTC(2025, 0, 1) + at * 37.3 * 3_600_000)
    const chart = xunwuChart(moment, at % things.length)
    const rows = [...chart.zoushiRows, ...chart.xunwuRows].flat()
    const said = rows.map(({ label, value }) => `${label}：${value}`).join(' ')
    const whole = `${said} ${chart.liurenFullText} ${chart.tiangangLostDirection}`
    const directions = whole.match(/正[东南西北]|[东西][南北]/g)!
    expect(new Set(directions).size, whole).toBe(1)
    if (/很难找回来/.test(whole)) expect(whole).not.toMatch(/失而复得|自己回来|能找回来|最有希望/)
    expect(/拿走的人/.test(whole), whole).toBe(/被人拿走了/.test(whole))
  }
})
