// @vitest-environment node
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { payment as platform } from '@/host/payment'
import { addSampleGoods } from '../../../server/orders/sample-goods'
import { startApiServer, type ApiCaller, type ApiServer } from '../../../tests/support/api-server'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { buyCartLine, getCart, saveCart, settleCart } from './cart'

const coins = 900_001

let server: ApiServer
let calls: ApiCaller
let addressId: string
/** What the buyer does in the payment's sheet. */
let onSheet: (paymentId: string) => Promise<void>
const undo: (() => void)[] = []

const press = async (id: string) => {
  await server.standIns(`/pay/${id}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ answer: 'allow', notice: false }),
  })
}
const close = async () => {
  throw new Error('cancelled')
}

beforeAll(async () => {
  server = await startApiServer()
  addSampleGoods(server.db)
})
afterAll(() => server.close())

beforeEach(async () => {
  const { id, accessToken } = server.newUser()
  calls = server.as(accessToken)
  const where = {
    name: '王小明',
    phone: '13800138000',
    province: '广东省',
    city: '佛山市',
    detail: '祖庙路1号',
  }
  addressId = String((await calls.post('/order/address', where)).data.id)
  openDeviceAt(server.url)
  signInAs(id)
  safeSet('access_token', accessToken)
  safeSet('cart', [{ id: coins, name: '铜钱', price: 19.9, quantity: 2, colour: '古铜' }])
  undo.push(
    useFake(feedback, {
      toast: () => {},
      showLoading: () => {},
      hideLoading: () => {},
      modal: async () => ({ confirm: true, cancel: false }),
    }),
    useFake(platform, { available: () => true, pay: (_, { prepayid }) => onSheet(String(prepayid)) }),
  )
})
afterEach(() => undo.splice(0).forEach((each) => each()))

const buy = () => buyCartLine(getCart()[0]!, { addressId })
const orders = async (): Promise<{ status: string; quantity: number }[]> =>
  (await calls.get('/order/list')).data.list
const changeQuantity = (quantity: number) => saveCart(getCart().map((line) => ({ ...line, quantity })))

test('what was paid leaves the cart; pieces added meanwhile stay', async () => {
  onSheet = async (id) => {
    changeQuantity(5)
    await press(id)
  }
  await buy()
  expect(safeGet('cart')).toEqual([{ id: coins, name: '铜钱', price: 19.9, quantity: 3, colour: '古铜' }])
  expect(await orders()).toMatchObject([{ status: 'paid', quantity: 2 }])
})

test('money that comes after the sheet was closed takes the goods out of the cart', async () => {
  let payment = ''
  onSheet = (id) => {
    payment = id
    return close()
  }
  await expect(buy()).rejects.toMatchObject({ code: -2 })
  expect(await settleCart()).toBe(false)
  expect(getCart()).toHaveLength(1)
  await press(payment)
  expect(await settleCart()).toBe(true)
  expect(getCart()).toEqual([])
})

test('an unpaid order makes way for another wish, and an expired one for a new order', async () => {
  onSheet = close
  await expect(buy()).rejects.toMatchObject({ code: -2 })
  changeQuantity(3)
  await expect(buy()).rejects.toMatchObject({ code: -2 })
  expect(await orders()).toMatchObject([
    { status: 'pending', quantity: 3 },
    { status: 'cancelled', quantity: 2 },
  ])
  server.passTime(16 * 60_000)
  await settleCart()
  expect((await orders())[0]).toMatchObject({ status: 'cancelled' })
  expect(getCart()).toMatchObject([{ quantity: 3, unpaid: null }])
})

test('a price that was raised meanwhile is charged to nobody who saw the old one', async () => {
  onSheet = press
  const priceIs = (yuan: number) =>
    server.db.prepare('UPDATE products SET price_cents = ? WHERE id = ?').run(yuan * 100, coins)
  priceIs(199)
  await expect(buy()).rejects.toMatchObject({ code: 4092, msg: '现在要付 ¥398.00，请核对后再买' })
  expect(await orders()).toEqual([])
  expect(getCart()).toMatchObject([{ price: 199, quantity: 2 }])
  await buy()
  priceIs(19.9)
  expect(getCart()).toEqual([])
})
