// @vitest-environment node
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { startApiServer, type ApiCaller, type ApiServer } from '../../tests/support/api-server'
import { buy, decide, waitingReviews } from '../../tests/support/buying'
import { eraseAccount, mergeAccounts } from '../accounts/merge'
import { loadAreas } from '../frame/registry'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())
beforeEach(() => void server.db.exec('DELETE FROM tries'))

function newMember(name: string): ApiCaller & { id: number } {
  const { id, accessToken } = server.newUser()
  server.db.prepare('UPDATE users SET nick_name = ? WHERE id = ?').run(name, id)
  return { id, ...server.as(accessToken) }
}

const newMembers = <Names extends string[]>(...names: Names) =>
  names.map(newMember) as { [At in keyof Names]: ReturnType<typeof newMember> }

const secret = '此局值符落坎宫'
const article = (begin = secret) => begin + '伤官，方能生财。'.repeat(20)

const form = (more = {}) => ({
  title: '测事业',
  content: article(),
  htmlContent: `<p>${article()}</p>`,
  images: [],
  category: 'yinqimen',
  price: 9.9,
  isCase: 1,
  caseTool: 'qimen',
  ...more,
})

const approveAll = async () => {
  for (const { id } of await waitingReviews(server, 'posts')) await decide(server, 'posts', id, true)
}

async function publish(author: ApiCaller, more = {}): Promise<number> {
  const { data } = await author.post('/community/posts', form(more))
  await approveAll()
  return data.id
}

const picturePath = (userId: number, letter: string): string => {
  const name = `${letter.repeat(32)}.png`
  server.db.prepare('INSERT INTO uploads (name, user_id, created_at) VALUES (?, ?, 1)').run(name, userId)
  return `/api/uploads/${name}`
}

test('what has to be paid for reaches nobody else, and its buyers keep it for good', async () => {
  const [author, buyer, other, admin] = newMembers('王先生', '李女士', '路人', '管理')
  server.db.prepare('UPDATE users SET is_admin = 1 WHERE id = ?').run(admin.id)
  const guest = server.as()
  const inside = picturePath(author.id, 'a')
  const htmlContent = `<p>${article()}</p><img src="https://pan.example${inside}" onerror="alert(1)"><img src="https://foreign.example/x.png">`
  const id = (await author.post('/community/posts', form({ htmlContent }))).data.id
  const page = `/community/posts/${id}`

  expect((await guest.get(page)).status).toBe(404)
  expect((await author.get(page)).data.post).toMatchObject({ status: 'pending', content: article() })
  await approveAll()
  for (const reader of [guest, other]) {
    await reader.post(`${page}/view`)
    if (reader === other) await other.post(`${page}/favorite`, { favorite: true })
    const answers = await Promise.all(
      [
        page,
        `${page}/comments`,
        '/community/case-market',
        '/community/hot',
        `/community/user/${author.id}/posts`,
        '/user/favorites',
        '/community/my/purchased',
      ].map((path) => reader.get(path)),
    )
    expect(answers[0]!.data).toMatchObject({ post: { price: 9.9, is_paid: true, content: '' } })
    expect(JSON.stringify(answers)).not.toMatch(new RegExp(`${secret}|${inside}`))
  }
  expect((await author.post('/order', { type: 'post', itemId: String(id) })).msg).toBe(
    '这是你自己的帖子，无需购买',
  )
  expect((await buyer.post('/order', { type: 'post', itemId: String(id), quantity: 5 })).code).not.toBe(0)

  await buy(server, buyer, { type: 'post', itemId: String(id) })
  const bought = (await buyer.get(page)).data
  expect(bought).toMatchObject({ hasPurchased: true, post: { sales_count: 1, content: article() } })
  expect(bought.post.html_content).toBe(`<p>${article()}</p><p><img src="${inside}"></p>`)
  expect((await admin.get(page)).data).toMatchObject({ isAdmin: true, post: { content: article() } })
  expect((await author.get('/commission/stats')).data.totalEarned).toBe(6.93)

  // An edit that nobody has looked at, a refusal, the end of the post and of its author: the buyer goes on reading.
  const edited = { title: '改过', content: article('新稿'), htmlContent: '', price: 20 }
  expect((await author.put(page, form(edited))).code).toBe(0)
  expect((await author.get(page)).data.post).toMatchObject({
    title: '改过',
    is_case: true,
    case_tool: 'qimen',
  })
  const { id: version } = (await waitingReviews(server, 'posts'))[0]!
  await decide(server, 'posts', version, false, '请补充反馈')
  expect((await author.get('/community/my/posts')).data.list[0]).toMatchObject({
    status: 'rejected',
    reject_reason: '请补充反馈',
  })
  expect((await buyer.get(page)).data.post).toMatchObject({ title: '测事业', price: 9.9 })
  expect((await other.del(page)).status).toBe(404)
  expect((await author.del(page)).code).toBe(0)
  for (const reader of [guest, author, other]) expect((await reader.get(page)).status).toBe(404)
  eraseAccount(server.db, await loadAreas(), author.id)
  expect((await buyer.get(page)).data.post).toMatchObject({
    content: article(),
    author: { nickName: '已注销用户' },
  })
  expect(server.db.prepare('SELECT count(*) FROM uploads').pluck().get()).toBe(1)
  expect((await buyer.get('/community/my/purchased')).data.list).toMatchObject([
    { Post: { id, title: '测事业' }, price_paid: 9.9 },
  ])
})

test('people talk, like and report; every count is counted', async () => {
  const [author, first, second] = newMembers('作者', '甲', '乙')
  const id = await publish(author, { price: 0 })
  const page = `/community/posts/${id}`
  expect((await server.as().post(`${page}/like`, { like: true })).status).toBe(401)

  for (const reader of [first, first, second, author, server.as(), server.as()])
    await reader.post(`${page}/view`)
  for (const wish of [true, true]) await first.post(`${page}/like`, { like: wish })
  await second.post(`${page}/like`, { like: true })
  await second.post(`${page}/like`, { like: false })

  const said = { content: '伤官，方能如此', formKey: 'comment-0001' }
  // The first answer got lost, and he added something before he tried again.
  const { id: commentId } = (await first.post(`${page}/comments`, { ...said, content: '伤官' })).data
  await first.post(`${page}/comments`, said)
  await second.post(`${page}/comments`, { content: '孩子办证入学，同意', parentId: commentId })
  expect((await second.post(`${page}/comments`, { content: '代 开 发票' })).msg).toContain('代开发票')
  expect((await server.as().get(`${page}/comments`)).data.list).toMatchObject([
    { content: '伤官，方能如此', reply_to: '', author: { nickName: '甲' } },
    { content: '孩子办证入学，同意', reply_to: '甲', author: { nickName: '乙' } },
  ])
  expect((await first.get(page)).data).toMatchObject({
    isLiked: true,
    post: { view_count: 3, like_count: 1, comment_count: 2 },
  })

  const nameOf = async (user: { id: number }) =>
    (await server.as().get(`/community/user/${user.id}/posts`)).data.userInfo?.nickName
  expect([await nameOf(second), await nameOf(newMember('沉默'))]).toEqual(['乙', undefined])

  await second.post('/community/report', { commentId, reason: 'offence' })
  await second.post('/community/report', { commentId, reason: 'offence' })
  const waiting = await waitingReviews(server, 'reports')
  expect(waiting).toHaveLength(1)
  await decide(server, 'reports', waiting[0]!.id, true)
  expect((await first.get(`${page}/comments`)).data.list).toMatchObject([
    { content: '孩子办证入学，同意', reply_to: '' },
  ])
})

test('a post that was rightly reported comes back to its author with the reason, and its buyers keep it', async () => {
  const [author, reader, stranger] = newMembers('作者', '读者', '路人')
  const [free, sold] = [await publish(author, { price: 0 }), await publish(author, { price: 1 })]
  await buy(server, reader, { type: 'post', itemId: String(sold) })
  for (const postId of [free, sold]) await reader.post('/community/report', { postId, reason: 'theft' })
  for (const { id } of await waitingReviews(server, 'reports')) await decide(server, 'reports', id, true)
  const statusFor = async (user: typeof author, id: number) =>
    (await user.get(`/community/posts/${id}`)).status
  expect([await statusFor(reader, free), await statusFor(reader, sold)]).toEqual([404, 200])
  expect([await statusFor(author, sold), await statusFor(stranger, sold)]).toEqual([200, 404])
  const refused = { status: 'rejected', reject_reason: '被举报：抄袭或侵权', live_price: null }
  expect((await author.get('/community/my/posts')).data.list).toMatchObject([
    { id: sold, ...refused },
    { id: free, ...refused },
  ])
  expect((await author.get('/support/messages')).data.list[0].content).toContain('抄袭或侵权')

  // Mended, it waits as any other. Its buyer reads what he paid for until then, and the new version afterwards.
  await author.put(`/community/posts/${sold}`, form({ title: '改过的', price: 2 }))
  const seenBy = async (user: typeof author) => (await user.get(`/community/posts/${sold}`)).data?.post
  expect(await seenBy(reader)).toMatchObject({ title: '测事业', status: 'published', reject_reason: '' })
  expect((await reader.get('/community/my/purchased')).data.list).toMatchObject([{ Post: { id: sold } }])
  expect(await seenBy(stranger)).toBeUndefined()
  await approveAll()
  expect([(await seenBy(reader)).title, (await seenBy(stranger)).title]).toEqual(['改过的', '改过的'])
})

test('while a change waits or was refused, its author reads what the published version costs', async () => {
  const author = newMember('作者')
  const id = await publish(author, { price: 0.01 })
  await author.put(`/community/posts/${id}`, form({ price: 5 }))
  const own = async () => (await author.get('/community/my/posts')).data.list[0]
  expect(await own()).toMatchObject({ status: 'pending', price: 5, live_price: 0.01 })
  await decide(server, 'posts', (await waitingReviews(server, 'posts'))[0]!.id, false, '太贵')
  expect(await own()).toMatchObject({ status: 'rejected', live_price: 0.01 })
})

test('a post that is sent again is one post; deleted in between, it is there again', async () => {
  const author = newMember('作者')
  const send = async (title: string) =>
    (await author.post('/community/posts', form({ title, formKey: 'post-00001' }))).data.id as number
  const titles = async () =>
    (await author.get('/community/my/posts')).data.list.map(({ title }: { title: string }) => title)
  const id = await send('初稿')
  expect(await send('二稿')).toBe(id)
  expect(await titles()).toEqual(['二稿'])
  await author.del(`/community/posts/${id}`)
  await send('三稿')
  expect(await titles()).toEqual(['三稿'])
  await send('四稿')
  expect(await titles()).toEqual(['四稿'])
})

test('a long conversation comes from its end, and on from there', async () => {
  const [author, reader] = newMembers('作者', '读者')
  const id = await publish(author, { price: 0 })
  const said = server.db.prepare(
    'INSERT INTO post_comments (post_id, user_id, content, created_at) VALUES (?, ?, ?, 0)',
  )
  for (let at = 1; at <= 120; at += 1) said.run(id, reader.id, String(at))
  const page = async (beforeId = '') => {
    const { data } = await reader.get(`/community/posts/${id}/comments?beforeId=${beforeId}`)
    expect(data.total).toBe(120)
    return data.list as { id: number; content: string }[]
  }
  const shown = await page()
  expect(shown.at(-1)!.content).toBe('120')
  while (shown.length < 120) shown.unshift(...(await page(String(shown[0]!.id))))
  expect(shown.map(({ content }) => Number(content))).toEqual(Array.from({ length: 120 }, (_, at) => at + 1))
})

test('whoever has no name of his own has one sign everywhere, which gives away nothing of his phone', async () => {
  const id = await publish(newMember('作者'), { price: 0 })
  const { id: userId, accessToken } = server.newUser()
  server.db.prepare(`UPDATE users SET phone = '13800138000' WHERE id = ?`).run(userId)
  const nameless = server.as(accessToken)
  const { nick_name, nickName } = (await nameless.get('/user/profile')).data
  expect(nick_name).toMatch(/^易友 [A-Z2-9]{4}$/)
  expect(nickName).toBe(nick_name)
  // An older app sends back what it once showed.
  for (const shown of [nick_name, '用户8000', '微信用户'])
    expect((await nameless.put('/user/profile', { nick_name: shown, gender: 1 })).code).toBe(0)
  await nameless.post(`/community/posts/${id}/comments`, { content: '同意' })
  expect((await server.as().get(`/community/posts/${id}/comments`)).data.list).toMatchObject([
    { content: '同意', author: { nickName: nick_name } },
  ])
  expect(
    (await nameless.post('/watch/danmaku', { tool: 'bazi', sig: '甲子', text: '早' })).data,
  ).toMatchObject({ nick: nick_name })
})

test('a short article, a foreign picture and an odd price are refused in plain words', async () => {
  const [author, other] = newMembers('作者', '别人')
  const refused = async (more: object) => (await author.post('/community/posts', form(more))).msg
  expect(await refused({ htmlContent: '', content: '命'.repeat(119) + 'abc'.repeat(90) })).toBe(
    '案例内容需至少120个汉字，当前119字',
  )
  // The article is what readers see, so its own words count.
  expect(await refused({ htmlContent: '<p>短</p>' })).toBe('案例内容需至少120个汉字，当前1字')
  expect(await refused({ images: [picturePath(other.id, 'b')] })).toContain('图片')
  expect(await refused({ price: 1.005 })).toContain('两位小数')
  expect(await refused({ price: -1 })).toContain('价格')
  expect((await author.get('/community/my/posts')).data.list).toEqual([])
})

test('the hot list counts likes and views of its period alone', async () => {
  server.db.exec('DELETE FROM posts; DELETE FROM likes; DELETE FROM views')
  const author = newMember('作者')
  const [older, newer, quiet] = [
    await publish(author, { price: 0 }),
    await publish(author, { price: 0 }),
    await publish(author, { price: 0 }),
  ]
  const now = Date.now()
  const day = new Date(now + 8 * 3_600_000).toISOString().slice(0, 10)
  const see = server.db.prepare(`INSERT INTO views VALUES ('post', ?, ?, ?)`)
  for (let index = 0; index < 27; index++) see.run(older, `guest ${index}`, day)
  for (let index = 0; index < 59; index++) see.run(newer, `guest ${index}`, day)
  for (let index = 0; index < 90; index++) see.run(quiet, `guest ${index}`, '2020-01-01')
  for (const { id } of [newMember('甲'), newMember('乙'), newMember('丙')])
    server.db.prepare(`INSERT INTO likes VALUES ('post', ?, ?, ?)`).run(older, id, now)
  // On a Monday the day begins with the week, whose list another test may have just asked for.
  server.passTime(60_000)
  // 3 + 2 and 0 + 5: of equal heat the newer one leads.
  expect((await server.as().get('/community/hot?period=day')).data.list).toMatchObject([
    { id: newer, like_count: 0, view_count: 59 },
    { id: older, like_count: 3, view_count: 27 },
  ])

  // New marks may wait a minute, a deleted post may not.
  await author.del(`/community/posts/${newer}`)
  for (let index = 0; index < 13; index++) see.run(older, `later guest ${index}`, day)
  const hottest = async () => (await server.as().get('/community/hot?period=day')).data.list
  expect((await hottest()).map(({ id }: { id: number }) => id)).toEqual([older])
  server.passTime(60_000)
  expect(await hottest()).toMatchObject([{ id: older, like_count: 3, view_count: 40 }])
})

test('two accounts that become one keep posts, purchases and marks, each once', async () => {
  const author = newMember('作者')
  const id = await publish(author, { title: '合并' })
  const [wechat, phone] = newMembers('旧号', '新号')
  for (const member of [wechat, phone]) {
    await buy(server, member, { type: 'post', itemId: String(id) })
    await member.post(`/community/posts/${id}/favorite`, { favorite: true })
    await member.post(`/community/posts/${id}/like`, { like: true })
  }
  await publish(wechat, { title: '旧号的帖子', price: 0 })
  mergeAccounts(server.db, await loadAreas(), wechat.id, phone.id)
  expect((await phone.get('/member/stats')).data).toMatchObject({ purchased: 1, favorites: 1, posts: 1 })
  expect((await phone.get('/community/my/purchased')).data.list).toHaveLength(1)
  expect((await phone.get(`/community/posts/${id}`)).data.post).toMatchObject({
    like_count: 1,
    content: article(),
  })
  expect((await server.as().get(`/community/user/${wechat.id}/posts`)).data.list).toMatchObject([
    { title: '旧号的帖子', userInfo: { id: phone.id, nickName: '新号' } },
  ])
})
