import type { Database } from 'better-sqlite3'
import type { Context } from 'hono'
import { html, raw } from 'hono/html'
import { standInPayPath, type PayReply } from '../../contracts/shop/payment.ts'
import { yuanOf } from '../../contracts/shop/money.ts'
import type { OutsideServices, PaymentState } from '../frame/outside.ts'
import { standInPage } from '../frame/stand-in-page.ts'
import type { StandIn } from '../frame/stand-ins.ts'
import { takeMoney } from '../orders/payments.ts'

/** 本机支付: plays a payment service. No money moves; what it calls paid counts as paid on this machine. */

interface Payment {
  id: string
  title: string
  cents: number
  state: 'open' | 'paid' | 'closed' | 'refunded'
}

const stateNames = { open: '待付款', paid: '已付款', closed: '已关闭', refunded: '已退款' }

const find = (db: Database, id: string) =>
  db.prepare('SELECT id, title, cents, state FROM stand_in_payments WHERE id = ?').get(id) as
    | Payment
    | undefined

const change = (db: Database, id: string, from: Payment['state'], to: Payment['state']): boolean =>
  db.prepare('UPDATE stand_in_payments SET state = ? WHERE id = ? AND state = ?').run(to, id, from).changes >
  0

function stateOf(db: Database, id: string): PaymentState {
  const payment = find(db, id)
  if (!payment) return { state: 'open', cents: 0 }
  const { state, cents } = payment
  return { state: state === 'refunded' ? 'paid' : state, cents: state === 'open' ? 0 : cents }
}

const services = (db: Database): OutsideServices => ({
  async startPayment({ id, cents, title }) {
    db.prepare(
      'INSERT OR IGNORE INTO stand_in_payments (id, title, cents, created_at) VALUES (?, ?, ?, ?)',
    ).run(id, title, cents, Date.now())
    return { paymentProvider: 'wechat', payment: { prepayid: id } }
  },
  findPayment: async (id) => stateOf(db, id),
  async closePayment(id) {
    change(db, id, 'open', 'closed')
    const { state, cents } = stateOf(db, id)
    // One that was never started can't be paid any more either.
    return { state: state === 'open' ? 'closed' : state, cents }
  },
  async refundPayment({ id }) {
    change(db, id, 'paid', 'refunded')
  },
})

const sumOf = ({ cents }: Payment) => `¥${yuanOf(cents).toFixed(2)}`

const question = (payment: Payment, query: string) =>
  html`<p>${payment.title}</p>
    <h2>${sumOf(payment)}</h2>
    <p>${stateNames[payment.state]}</p>
    <form method="post" action="${standInPayPath}/${payment.id}?${query}">
      <button name="answer" value="allow">付款</button>
      <button name="answer" value="refuse">拒绝</button>
    </form>`

export const standIn: StandIn = {
  title: '本机支付',
  path: standInPayPath,
  isFramed: true,
  services,
  routes(app, { db, appOrigins, now = Date.now }) {
    const payments = () =>
      db
        .prepare('SELECT id, title, cents, state FROM stand_in_payments ORDER BY created_at DESC LIMIT 200')
        .all() as Payment[]

    /** The script that tells the app, where the app frames this page. Nothing in it can end the script. */
    function reply(c: Context, isPaid: boolean) {
      const { nonce = '', origin = '' } = c.req.query()
      if (!appOrigins.includes(origin) || !/^[\w-]{16,64}$/.test(nonce)) return ''
      const message: PayReply = { standIn: 'pay', nonce, isPaid }
      return raw(`<script>parent.postMessage(${JSON.stringify(message)}, ${JSON.stringify(origin)})</script>`)
    }

    app.use(`${standInPayPath}/*`, async (c, next) => {
      await next()
      c.header('Content-Security-Policy', `frame-ancestors ${appOrigins.join(' ')}`)
    })
    app.get(`${standInPayPath}.json`, (c) => c.json(payments()))
    app.get(standInPayPath, (c) => {
      const rows = payments().map(
        (payment) =>
          html`<li>
            <a href="${standInPayPath}/${payment.id}">${payment.title}</a><br />
            ${sumOf(payment)} ${stateNames[payment.state]}
          </li>`,
      )
      const list = rows.length
        ? html`<ul>
            ${rows}
          </ul>`
        : html`<p>还没有付款。在应用里购买时，会在这里付款。</p>`
      return c.html(standInPage('本机支付', list))
    })
    app.get(`${standInPayPath}/:id`, (c) => {
      const payment = find(db, c.req.param('id'))
      if (!payment) return c.html(standInPage('本机支付', html`<p>没有这笔付款。</p>`), 404)
      const { searchParams } = new URL(c.req.url)
      return c.html(standInPage('本机支付', question(payment, searchParams.toString())))
    })
    app.post(`${standInPayPath}/:id`, async (c) => {
      const id = c.req.param('id')
      const isScript = c.req.header('content-type')?.includes('json')
      const said = isScript ? await c.req.json() : await c.req.parseBody()
      const wantsToPay = said.answer === 'allow'
      if (wantsToPay) change(db, id, 'open', 'paid')
      const payment = find(db, id)
      const isPaid = wantsToPay && payment?.state === 'paid'
      // A real service sends its notice on a way of its own, again and again, and sometimes it gets lost.
      if (isPaid && said.notice !== false)
        await takeMoney({ db, outside: services(db), now }, id, payment.cents)
      if (isScript) return c.json({ state: payment?.state ?? 'unknown', isPaid })
      const text = isPaid ? '已付款' : wantsToPay ? '这笔付款已关闭' : '未付款'
      return c.html(
        standInPage(
          '本机支付',
          html`<p>${text}</p>
            ${reply(c, isPaid)}`,
        ),
      )
    })
  },
}
