// @vitest-environment node
import { expect, test } from 'vitest'
import { newPhone, openApp, topPage } from './support/phone'
import { askAsUser, signIn } from './support/sign-in'

const casts = [
  ['pages/qimen/qimen', '阴盘遁甲排盘', '事项', 'qimen'],
  ['pages/qimen-chuantong/qimen-chuantong', '转盘奇门排盘', '事项', 'qimenChuantong'],
  ['pages/bazi/bazi', '开始排盘', '姓名', 'bazi'],
  ['pages/qiazhi/qiazhi?tab=xiaoliuren', '', '事项', 'xiaoliuren'],
] as const
test.each(casts)(
  '%s: a reload finds what was typed on the chart, and typing goes on there',
  async (...cast) => {
    const [route, button, field, type] = cast
    const page = await openApp('', await newPhone({ width: 360 }))
    await signIn(page, route)
    if (button) await topPage(page).getByRole('button', { name: button }).click()
    const words = topPage(page).getByLabel(field, { exact: true })
    await words.fill('求财')
    // Typing is kept once it pauses. Who comes back later finds his cast, not that of the present minute.
    await page.waitForTimeout(700)
    await page.clock.setFixedTime(Date.now() + 120_000)
    await page.reload()
    await expect.poll(() => words.inputValue()).toBe('求财')
    await words.fill('求财求名')
    const kept = async () =>
      (await askAsUser(page, '/paipan/history-sync')).records[type]?.map(
        ({ matter, name }: Record<string, string>) => matter ?? name,
      )
    await expect.poll(kept, { timeout: 10_000 }).toEqual(['求财求名'])
  },
)
