import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { payment as platform } from '@/host/payment'
import { runtime } from '@/host/runtime'
import { cleanPaymentMessage } from './pay-messages'
import { paymentService } from './payment'

const toasts: string[] = []
let answerOfModal = true
const asked: string[] = []
let undo: (() => void)[] = []

beforeEach(() => {
  vi.useFakeTimers()
  toasts.length = asked.length = 0
  answerOfModal = true
  undo = [
    useFake(feedback, {
      toast: (text) => void toasts.push(typeof text === 'string' ? text : text.title),
      showLoading: () => {},
      hideLoading: () => {},
      modal: async ({ title }) => {
        asked.push(title ?? '')
        return { confirm: answerOfModal, cancel: !answerOfModal }
      },
    }),
    useFake(platform, { available: () => true, pay: async () => {} }),
  ]
})
afterEach(() => {
  undo.forEach((each) => each())
  vi.useRealTimers()
})

const says = (data: unknown, code = 0, msg = ''): ScriptedAnswer => ({
  status: code ? 400 : 200,
  body: { code, msg, data },
})
const made = says({ orderId: 7, finalPrice: 9.9 })
const started = says({
  status: 'pending',
  paymentProvider: 'wechat',
  payment: { prepayid: 'p' },
  amount: 9.9,
})

function serve(...answers: ScriptedAnswer[]) {
  const server = scriptedHttp(...answers)
  undo.push(useFake(http, server))
  return server
}

/** How a purchase ended, with all its waiting passed. */
async function ended<T>(purchase: Promise<T>) {
  const end = purchase.then(
    (result) => ({ result, error: undefined }),
    (error) => ({ result: undefined, error }),
  )
  await vi.runAllTimersAsync()
  return end
}

const buy = () => ended(paymentService.buyPost({ id: 3, title: '一例' }))

test('a purchase is over when the server has the money, however long its notices take', async () => {
  const server = serve(made, started, says(null, 429), says({ status: 'pending' }), says({ status: 'paid' }))
  const { result } = await buy()
  expect(result).toMatchObject({ code: 0, data: { status: 'paid' } })
  expect(toasts).toEqual(['支付成功'])
  expect(server.sent.map(({ url }) => url.replace(/^.*\/api/, ''))).toEqual([
    '/order',
    '/order/7/pay',
    '/order/7',
    '/order/7',
    '/order/7',
  ])
})

test('whoever closes the payment after paying has bought; whoever didn’t pay hears nothing more', async () => {
  undo.push(
    useFake(platform, { available: () => true, pay: async () => Promise.reject(new Error('cancelled')) }),
  )
  serve(made, started, says({ status: 'paid' }))
  expect((await buy()).result).toBeDefined()
  serve(made, started, says({ status: 'pending' }))
  expect((await buy()).error).toMatchObject({ code: -2 })
})

test('whoever comes back from the page of the payment without paying isn’t kept waiting', async () => {
  const outside = { payScene: 'wap', paymentProvider: 'wechat', payment: { wapUrl: 'https://pay.example/7' } }
  undo.push(
    useFake(runtime, {
      isWebPage: () => true,
      openExternal: async () => true,
      onVisibility(tell) {
        setTimeout(() => tell(false), 1000)
        setTimeout(() => tell(true), 20_000)
        return () => {}
      },
    }),
  )
  const start = Date.now()
  serve(made, says({ status: 'pending', ...outside }), says({ status: 'pending' }))
  expect((await buy()).error).toMatchObject({ code: -1, msg: '尚未收到付款，如已付款请稍后刷新查看' })
  expect(Date.now() - start).toBeLessThan(40_000)
})

test('a second purchase moments later asks first', async () => {
  const repeated = says(null, 4091, '您刚刚已购买过该商品，确定要再买一份吗？')
  const server = serve(repeated, made, says({ status: 'paid' }))
  expect((await buy()).result).toBeDefined()
  expect(asked).toEqual(['已购买过'])
  expect(server.sent[1]!.body).toMatchObject({ confirmRepeat: true })
  answerOfModal = false
  serve(repeated)
  expect((await buy()).error).toMatchObject({ code: -2, msg: '已取消' })
})

test('nobody is told that he paid where nothing can be paid', async () => {
  undo.push(useFake(platform, { available: () => false }))
  serve(made, started)
  expect((await buy()).error).toMatchObject({ code: -1, msg: '当前环境无法付款' })
  expect(asked).toEqual([])
})

test('money on its way back says why; an order that is gone is not waited for', async () => {
  serve(made, started, says({ status: 'refunded', close_reason: '名额已满，已原路退款' }))
  expect((await buy()).error).toMatchObject({ code: -1, msg: '名额已满，已原路退款' })
  const server = serve(made, started, says(null, 404, '订单不存在'))
  expect((await buy()).error).toMatchObject({ msg: '订单不存在' })
  expect(server.sent).toHaveLength(3)
  for (const [purchase, place] of [
    [buy, '已购内容'],
    [() => ended(paymentService.buyProduct({ id: 3 })), '订单'],
    [() => ended(paymentService.rechargeBalance(50)), '我的余额'],
  ] as const) {
    serve(made, started, says({ status: 'pending' }))
    expect((await purchase()).error).toMatchObject({ msg: `支付确认超时，请稍后在${place}中查看` })
  }
})

test('nothing is ordered with 支付宝, or without saying what', async () => {
  const server = serve(made)
  expect((await ended(paymentService.buyPost({ id: 3 }, { payType: 'alipay' }))).error.code).toBe(-2)
  expect((await ended(paymentService.buyPost({ title: '一例' }))).error.msg).toBe('参数不完整')
  expect(server.sent).toHaveLength(0)
})

test.each([
  ['库存不足，仅剩1件', '库存不足，仅剩1件'],
  ['该商户未开通此功能', '支付通道暂时不可用，请稍后重试或联系客服'],
  ['invalid sign', '创建失败'],
  ['{"code":1}', '创建失败'],
  ['长'.repeat(41), '创建失败'],
  [undefined, '创建失败'],
])('buyers read sentences: %s', (message, shown) => {
  expect(cleanPaymentMessage(message, '创建失败')).toBe(shown)
})
