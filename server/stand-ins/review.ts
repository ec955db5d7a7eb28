import type { Context } from 'hono'
import { html } from 'hono/html'
import { Refusal } from '../frame/call.ts'
import { loadAreas } from '../frame/registry.ts'
import type { Review, ReviewItem } from '../frame/reviews.ts'
import { standInPage } from '../frame/stand-in-page.ts'
import type { StandIn } from '../frame/stand-ins.ts'

/** 本机审核: where whoever sits at this machine decides what the maker would. */

const path = '/review'

const allReviews = async (): Promise<Review[]> => (await loadAreas()).flatMap(({ reviews = [] }) => reviews)

const row = (
  { kind, hint }: Review,
  { id, title, lines = [], pictures = [] }: ReviewItem,
  [appOrigin]: string[],
) =>
  html`<li>
    <strong>${title}</strong>
    ${lines.map((line) => html`<br />${line}`)}
    ${pictures.map((path) => html`<img src="${appOrigin}${path}" alt="" loading="lazy" />`)}
    <form method="post" action="${path}/${kind}/${id}">
      <input type="hidden" name="seen" value="${title}" />
      <label><input type="text" name="reason" maxlength="200" placeholder="${hint ?? '理由'}" /></label>
      <button name="approve" value="1">通过</button>
      <button name="approve" value="">驳回</button>
    </form>
  </li>`

export const standIn: StandIn = {
  title: '本机审核',
  path,
  routes(app, { db, appOrigins, outside = {}, now = Date.now }) {
    async function page(c: Context, message = '') {
      const waiting = (await allReviews())
        .map((review) => ({ review, items: review.waiting(db, now()) }))
        .filter(({ items }) => items.length)
      const lists = waiting.map(
        ({ review, items }) =>
          html`<h2>${review.title}</h2>
            <ul>
              ${items.map((item) => row(review, item, appOrigins))}
            </ul>`,
      )
      const said = message && html`<p><strong>${message}</strong></p>`
      const body = html`${said}${lists.length ? lists : html`<p>没有等待处理的内容。</p>`}`
      return c.html(standInPage('本机审核', body), message ? 400 : 200)
    }

    app.get(path, (c) => page(c))
    app.get(`${path}.json`, async (c) =>
      c.json(
        (await allReviews()).flatMap((review) =>
          review.waiting(db, now()).map(({ id, title }) => ({ kind: review.kind, id, title })),
        ),
      ),
    )
    app.post(`${path}/:kind/:id`, async (c) => {
      const isScript = c.req.header('content-type')?.includes('json')
      const said = isScript ? await c.req.json() : await c.req.parseBody()
      const review = (await allReviews()).find(({ kind }) => kind === c.req.param('kind'))
      const id = Number(c.req.param('id'))
      try {
        // A page that stood open for long may ask for what was decided since.
        const item = review?.waiting(db, now()).find((each) => each.id === id)
        if (!review || !item) throw new Refusal('这一项已处理')
        // A sum may have changed meanwhile, and what is sent has to be what is written down.
        if (said.seen && said.seen !== item.title) throw new Refusal(`已变为“${item.title}”，请核对后再决定`)
        await review.decide({ db, outside, now }, id, Boolean(said.approve), String(said.reason ?? '').trim())
      } catch (error) {
        if (!(error instanceof Refusal)) throw error
        return isScript ? c.json({ ok: false, msg: error.message }, 400) : page(c, error.message)
      }
      return isScript ? c.json({ ok: true }) : c.redirect(path)
    })
  },
}
