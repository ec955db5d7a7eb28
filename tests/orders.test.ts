import { expect, inject, test } from 'vitest'
import { addSampleGoods } from '../server/orders/sample-goods'
import { openStore } from '../server/frame/store'
import { openApp, topPage, waitForNextTap } from './support/phone'
import { askAsUser, signIn } from './support/sign-in'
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

test('whoever comes back from an unpaid order finds its address and his words', async () => {
  const page = await openApp()
  const { id } = await signIn(page)
  const home = {
    name: '王小明',
    phone: '13800138000',
    province: '广东省',
    city: '佛山市',
    detail: '祖庙路1号',
  }
  await askAsUser(page, '/order/address', { ...home, isDefault: true })
  await askAsUser(page, '/order/address', { ...home, detail: '季华路9号' })
  await writeStored(page, `account_data_v1:${id}:cart`, [
    { id: 900_001, name: '铜钱', price: 19.9, quantity: 1 },
  ])
  const desk = topPage(page)
  await page.evaluate(() => (location.hash = '#/pages/order/order?mode=checkout'))
  await desk.getByText('祖庙路1号').click()
  await page.getByRole('button', { name: '季华路9号' }).click()
  await desk.getByPlaceholder('选填，请输入备注信息').fill('请用纸盒')
  await waitForNextTap(page)
  await desk.getByRole('button', { name: '提交订单' }).click()
  await page.getByRole('button', { name: '确认支付' }).click()
  await page.frameLocator('iframe').getByRole('button', { name: '拒绝' }).click()
  await desk.getByText('订单已生成，尚未完成支付').waitFor()
  await page.reload()
  await desk.getByText('季华路9号').waitFor()
  expect(await desk.getByPlaceholder('选填，请输入备注信息').inputValue()).toBe('请用纸盒')
})
