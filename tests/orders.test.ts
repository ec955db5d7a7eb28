import { expect, inject, test } from 'vitest'
import { addSampleGoods } from '../server/orders/sample-goods'
import { openStore } from '../server/frame/store'
import { openApp, topPage, waitForNextTap } from './support/phone'
import { signIn } from './support/sign-in'
import { writeStored } from './support/stored-data'

test('a buyer pays what is in the cart, finds the order, and each step back is one page', async () => {
  const store = openStore(inject('dataDir'))
  addSampleGoods(store)
  store.close()
  const page = await openApp()
  const { id } = await signIn(page)
  const line = { id: 900_001, name: '铜钱', price: 19.9, quantity: 2 }
  await writeStored(page, `account_data_v1:${id}:cart`, [line])
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).last().click()
  const title = () => topPage(page).locator('.page-bar-title').innerText()

  await page.evaluate(() => (location.hash = '#/pages/cart/cart'))
  await topPage(page).getByText('¥39.80').waitFor()
  await tap('去结算')
  await topPage(page).getByText('请选择收货地址').click()
  await tap('+ 新增收货地址')
  await page.getByPlaceholder('请输入收货人姓名').fill('王小明')
  await page.getByPlaceholder('请输入手机号').fill('13800138000')
  await page.getByText('请选择省市').click()
  await tap('确定')
  await page.getByPlaceholder('街道、门牌号等').fill('祖庙路1号')
  await tap('保存地址')
  // The new address is taken at once. Its town says no more than its province.
  await topPage(page).locator('.chosen-address', { hasText: '北京市东城区祖庙路1号' }).waitFor()
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  expect(await title()).toBe('确认订单')

  await tap('提交订单')
  await tap('确认支付')
  await page.frameLocator('iframe').getByRole('button', { name: '付款' }).click()
  await topPage(page).getByText('待发货').last().waitFor()
  await tap('查看详情')
  await topPage(page).getByText('祖庙路1号').waitFor()
  await waitForNextTap(page)
  await page.goBack()
  await expect.poll(title).toBe('我的订单')
  await waitForNextTap(page)
  await page.goBack()
  await expect.poll(title).toBe('购物车')
  await topPage(page).getByText('示例商品模块已下线').waitFor()
})
