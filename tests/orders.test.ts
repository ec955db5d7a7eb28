import type { Page } from 'playwright-core'
import { expect, inject, test } from 'vitest'
import { addSampleGoods } from '../server/orders/sample-goods'
import { openStore } from '../server/frame/store'
import { openApp, topPage, waitForNextTap } from './support/phone'
import { askAsUser, signIn } from './support/sign-in'
import { writeStored } from './support/stored-data'

const go = (page: Page, route: string) =>
  page.evaluate((route) => {
    location.hash = `#/${route}`
  }, route)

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

  await go(page, 'pages/cart/cart')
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
  await go(page, 'pages/order/order?mode=checkout')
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

test('an order is cancelled, received or given back once the server agrees; the oldest one is reached too', async () => {
  const page = await openApp()
  const { id } = await signIn(page)
  const store = openStore(inject('dataDir'))
  const add = store.prepare(
    `INSERT INTO orders (order_no, user_id, type, item_id, title, cover, quantity, unit_cents, final_cents, share_percent, is_once, remark, status,
       created_at) VALUES (@no, @id, 'product', '900001', @title, '', 1, 1990, 1990, 0, 0, '', @status, @at)`,
  )
  const titles = ['最早的一单', ...Array.from({ length: 20 }, (_, index) => `铜钱${index}`)]
  const acts = [
    ['罗盘', 'pending', '取消订单', '取消订单', 'cancel', 'cancelled'],
    ['卦筒', 'shipped', '确认收货', '确定', 'confirm', 'completed'],
    ['签筒', 'paid', '申请退款', '确定', 'refund', 'refunding'],
  ] as const
  const now = Date.now()
  for (const [index, title] of titles.entries())
    add.run({ no: `${id}-${index}`, id, title, status: 'completed', at: now - 1000 })
  for (const [title, status] of acts) add.run({ no: `${id}-${title}`, id, title, status, at: now })
  store.close()

  await go(page, 'pages/order/order?mode=list')
  const orders = topPage(page)
  for (const [title, status, button, yes, path, after] of acts) {
    const card = orders.locator('.order-frame', { hasText: title })
    const statusOf = async () =>
      (await askAsUser(page, '/order/list')).list.find(
        (each: { item_name: string }) => each.item_name === title,
      ).status
    const tap = async () => {
      await card.getByRole('button', { name: button }).click()
      if (path === 'refund') await page.getByPlaceholder('请说明退款原因').fill('买错了')
      await page.getByRole('button', { name: yes, exact: true }).last().click()
    }
    const refusal = { status: 500, json: { code: 500, success: false, msg: '服务器忙' } }
    await page.route(`**/api/order/*/${path}`, (call) => call.fulfill(refusal), { times: 1 })
    if (status === 'pending') {
      await card.getByRole('button', { name: '去支付' }).click()
      await page.getByRole('dialog').getByText('¥19.90').waitFor()
      await page.getByRole('button', { name: '取消', exact: true }).last().click()
      await waitForNextTap(page)
    }
    const before = await statusOf()
    await tap()
    await page.getByText('服务器忙').waitFor()
    expect(await statusOf()).toBe(before)
    await waitForNextTap(page)
    await tap()
    await expect.poll(statusOf).toBe(after)
    await card.getByRole('button', { name: button }).waitFor({ state: 'detached' })
    await waitForNextTap(page)
  }
  await orders.getByRole('button', { name: '加载更多' }).click()
  await orders.locator('.order-frame', { hasText: '最早的一单' }).getByText('查看详情').click()
  await orders.getByText(`${id}-0`).waitFor()
})
