// @vitest-environment node
import { expect, test } from 'vitest'
import { newPhone, openApp, topPage } from './support/phone'
import { signIn } from './support/sign-in'

const chartOf = (clock: string) =>
  `pages/bazi-result/bazi-result?timestamp=641954000000&gender=1&name=%E6%9E%97&birthClock=${encodeURIComponent(clock)}`

test('a chart that was seen opens again without a network, one that wasn’t says why not', async () => {
  const phone = await newPhone()
  const app = await openApp('', phone)
  await signIn(app, chartOf('1990-05-06 08:30'))
  const page = topPage(app)
  const stems = page.locator('.pillars-sign').first()
  await expect.poll(() => stems.innerText()).toMatch(/庚\s*辛\s*辛\s*壬/)

  await phone.setOffline(true)
  await page.getByRole('button', { name: '下一个时辰' }).click()
  // The device may need a moment to notice that it is offline.
  await page.getByText(/当前网络不可用|网络连接失败/).waitFor()
  expect(await stems.count()).toBe(0)

  await app.evaluate((route) => (location.hash = `#/${route}&dst=1`), chartOf('1990-05-06 08:30'))
  await topPage(app).getByText('当前离线，显示上次保存的排盘结果').waitFor()
  expect(await topPage(app).locator('.pillars-sign').first().innerText()).toMatch(/庚\s*辛\s*辛\s*壬/)
})

test('somebody who wants to compare sees the chosen luck period beside the pillars', async () => {
  const app = await openApp()
  await signIn(app, chartOf('1990-05-06 08:30'))
  const page = topPage(app)
  await page.getByRole('button', { name: '岁运' }).click()
  // Born in the year 庚午, a man goes on from the month 辛巳: 壬午 first, then 癸未.
  await page.getByRole('region', { name: '大运' }).getByRole('button', { name: '癸' }).click()
  const column = () => page.locator('.pillars-sign td:nth-of-type(5)').allInnerTexts()
  await expect.poll(column).toEqual(['癸', '未'])

  const first = (row: string) => page.getByRole('region', { name: row }).getByRole('button').first()
  await first('流月').click()
  // A month begins on the day of its solar term.
  const begins = /\d+\/\d+/.exec(await first('流月').innerText())![0]
  await expect.poll(() => first('流日').innerText()).toMatch(new RegExp(`^${begins}\\s`))
})

test('河洛推命 leads on to 河洛理数 of the same pillars', async () => {
  const app = await openApp()
  await signIn(app, chartOf('1990-05-06 08:30'))
  await topPage(app).getByRole('tab', { name: '辅助论断' }).click()
  await topPage(app).getByRole('button', { name: '河洛推命', exact: true }).click()
  await topPage(app).getByRole('button', { name: '河洛理数', exact: true }).click()
  for (const pillar of ['庚午', '辛巳', '辛未', '壬辰'])
    await topPage(app).getByRole('cell', { name: pillar, exact: true }).waitFor()
})

test('a chart closes when somebody else signs in, also below another page', async () => {
  const phone = await newPhone()
  const app = await openApp('', phone)
  await signIn(app, chartOf('1990-05-06 08:30'))
  await app.getByRole('button', { name: 'AI解析' }).click()
  await app.locator('[data-route="pages/ai-chat/ai-chat"]').waitFor()

  await signIn(await openApp('', phone))
  await app.locator('[data-route="pages/bazi-result/bazi-result"]').waitFor({ state: 'detached' })
})

test('what was unfolded in a method stays while the user looks at others, and not beyond the tab', async () => {
  const app = await openApp()
  await signIn(app, chartOf('1990-05-06 08:30'))
  const page = topPage(app)
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).click()
  const tab = (name: string) => page.getByRole('tab', { name }).click()
  const moon = page.getByText('情绪与安全感：气氛不对你最先感到')

  await tab('辅助论断')
  await tap('星座解读')
  await tap('出生星图')
  await moon.waitFor()
  await tap('九星照命')
  await tap('明年运势')
  await tap('化解方案')
  await page.getByRole('heading', { name: '化解方案' }).waitFor()
  expect(await page.getByRole('heading', { name: '年运势预测' }).count()).toBe(0)
  await tap('星座解读')
  await moon.waitFor()

  await tab('基本信息')
  await tab('辅助论断')
  await page.getByText('金牛座').first().waitFor()
  expect(await moon.count()).toBe(0)
})
