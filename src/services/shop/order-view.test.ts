import { expect, test } from 'vitest'
import { normalizeOrder } from './order-view'

const orders = [
  ['goods that were paid wait for shipment', { status: 'paid', type: 'product' }, { statusText: '待发货' }],
  ['a paid class waits for none', { status: 'paid', type: 'course' }, { statusText: '已支付', hint: '' }],
  ['the server’s own words win', { status: 'paid', statusText: '备货中' }, { statusText: '备货中' }],
  [
    'money on its way back says why',
    { status: 'refunding', close_reason: '名额已满，已原路退款' },
    { statusText: '退款中', hint: '名额已满，已原路退款' },
  ],
  ['an unknown status is shown as it came', { status: 'onhold' }, { statusText: 'onhold' }],
  [
    'what cost nothing isn’t taken for missing',
    { total_price: 0, totalPrice: 5, finalPrice: 3 },
    { totalPrice: '0.00', finalPrice: '3.00' },
  ],
  [
    'an order without details',
    { id: 7, quantity: 0 },
    { items: [{ productId: '7', name: '商品', cover: '', price: '0.00', quantity: 1 }], logistics: null },
  ],
  ['a time in another zone', { created_at: '2025-03-01T00:05:00Z' }, { createTimeStr: '2025年3月1日 08:05' }],
  ['a time that nobody can read', { created_at: '昨天' }, { createTimeStr: '昨天' }],
] as const
for (const [what, answer, shown] of orders)
  test(what, () => expect(normalizeOrder(answer)).toMatchObject(shown))
