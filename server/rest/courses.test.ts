// @vitest-environment node
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { startApiServer, type ApiCaller, type ApiServer } from '../../tests/support/api-server'
import { eraseAccount, mergeAccounts } from '../accounts/merge'
import { loadAreas } from '../frame/registry'
import { buy, decide, pressPay, waitingReviews } from '../../tests/support/buying'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())
// Nobody runs into the limit for new orders because of the tests before.
beforeEach(() => void server.db.exec('DELETE FROM tries'))

interface Person {
  id: number
  calls: ApiCaller
  /** Signs in again: logins end while the clock runs on. */
  return(): Promise<void>
}

const hours = (count: number) => server.passTime(count * 3_600_000)
const insert = (sql: string, ...values: unknown[]) =>
  Number(server.db.prepare(sql).run(...values).lastInsertRowid)

function member(): Person {
  const { id, accessToken, refreshToken } = server.newUser()
  const person: Person = {
    id,
    calls: server.as(accessToken),
    async return() {
      const { data } = await server.as().post('/auth/refresh', { refreshToken })
      person.calls = server.as(data.accessToken)
    },
  }
  return person
}

function lecturer(name: string): Person {
  const person = member()
  server.db.prepare('UPDATE users SET nick_name = ? WHERE id = ?').run(name, person.id)
  insert(
    `INSERT INTO applications (user_id, role, status, form, created_at) VALUES (?, 'teacher', 'approved', '{}', 1)`,
    person.id,
  )
  return person
}

function administrator(): Person {
  const person = member()
  server.db.prepare('UPDATE users SET is_admin = 1 WHERE id = ?').run(person.id)
  return person
}

const lesson = (title: string, more = {}) => ({
  title,
  content: `${title}讲义`,
  videoUrl: `https://video.example/${title}.mp4`,
  isFree: false,
  ...more,
})

async function newCourse({ calls }: Person, more = {}): Promise<number> {
  const answer = await calls.post('/admin/courses', {
    title: '八字入门',
    category: 'bazi',
    price: 299,
    status: 1,
    chapters: [{ title: '第1章', lessons: [lesson('天干', { isFree: true }), lesson('地支')] }],
    ...more,
  })
  if (answer.code) throw new Error(answer.msg)
  return answer.data.id
}

const toldTo = async ({ calls }: Person): Promise<string[]> =>
  (await calls.get('/support/messages')).data.list.map(({ content }: { content: string }) => content)

const ticketFor = ({ id }: Person, cents: number) =>
  insert('INSERT INTO coupon_tickets (user_id, amount_cents) VALUES (?, ?)', id, cents)

const courseWish = (id: number, more = {}) => ({ type: 'course', itemId: String(id), ...more })

test('paid lessons reach nobody but their owner, buyers and administrators, and stay with buyers', async () => {
  const [teacher, rival, buyer, stranger, admin] = [
    lecturer('王老师'),
    lecturer('李老师'),
    member(),
    member(),
    administrator(),
  ]
  const id = await newCourse(teacher)
  await buy(server, buyer.calls, courseWish(id))

  for (const calls of [server.as(), stranger.calls, rival.calls]) {
    const answer = await calls.get(`/course/${id}`)
    expect(answer.data).toMatchObject({
      hasPurchased: false,
      student_count: 1,
      teacher: { nick_name: '王老师' },
    })
    expect(JSON.stringify(answer)).toContain('天干.mp4')
    expect(JSON.stringify(answer)).not.toMatch(/地支(讲义|\.mp4)/)
  }
  for (const { calls } of [teacher, buyer, admin])
    expect((await calls.get(`/course/${id}`)).data.chapters[1]).toMatchObject({
      video_url: 'https://video.example/地支.mp4',
      content: '地支讲义',
    })
  expect((await stranger.calls.post(`/course/${id}/progress`, { lessonId: 2 })).status).toBe(403)
  expect((await buyer.calls.post(`/course/${id}/progress`, { lessonId: 2 })).code).toBe(0)

  // Another lecturer neither sees nor changes it, and a member has no courses to keep.
  expect((await rival.calls.get('/admin/courses')).data.list).toEqual([])
  expect((await rival.calls.put(`/admin/courses/${id}`, { title: '我的' })).status).toBe(404)
  expect((await stranger.calls.get('/admin/courses')).status).toBe(403)

  expect((await teacher.calls.del(`/admin/courses/${id}`)).msg).toBe('已有学员购买，请改为下架')
  expect((await teacher.calls.put(`/admin/courses/${id}`, { chapters: [] })).msg).toContain('不能删除')
  await teacher.calls.put(`/admin/courses/${id}`, { status: 2 })
  expect((await stranger.calls.get(`/course/${id}`)).status).toBe(404)
  expect((await buyer.calls.get(`/course/${id}`)).data.chapters[1]).toMatchObject({
    content: '地支讲义',
    view_count: 1,
  })
  expect((await buyer.calls.get('/course/my/purchased')).data.list).toMatchObject([
    { Course: { id, chapter_count: 2 }, price_paid: 299 },
  ])
})

test('a form that is sent back keeps its lessons, and a new one never takes the number of a deleted one', async () => {
  const [teacher, admin] = [lecturer('王老师'), administrator()]
  const id = await newCourse(teacher, { price: 0 })
  const formOf = async () =>
    (await teacher.calls.get('/admin/courses')).data.list.find((each: { id: number }) => each.id === id)
  const form = await formOf()
  await member().calls.post(`/course/${id}/progress`, { lessonId: 2 })
  form.chapters[0].lessons.pop()
  form.chapters[0].lessons.push(lesson('藏干'))
  await teacher.calls.put(`/admin/courses/${id}`, { ...form, isRecommend: true })
  expect(await formOf()).toMatchObject({
    isRecommend: false,
    chapters: [
      {
        lessons: [
          { id: 1, title: '天干' },
          { id: 3, title: '藏干', viewCount: 0 },
        ],
      },
    ],
  })
  expect((await teacher.calls.put(`/admin/courses/${id}`, { isRecommend: true })).status).toBe(403)
  await admin.calls.put(`/admin/courses/${id}`, { isRecommend: true })
  await newCourse(teacher)
  expect((await server.as().get('/course/list')).data.list[0].id).toBe(id)
})

test('a forgotten price publishes nothing, a price of 0 opens every lesson', async () => {
  const teacher = lecturer('王老师')
  await expect(newCourse(teacher, { price: '' })).rejects.toThrow('发布前请填写课程价格')
  const draft = await newCourse(teacher, { price: '', status: 0 })
  expect((await teacher.calls.put(`/admin/courses/${draft}`, { status: 1 })).code).not.toBe(0)
  const free = await newCourse(teacher, { price: 0 })
  expect((await server.as().get(`/course/${free}`)).data.chapters[1]).toMatchObject({
    is_free: true,
    content: '地支讲义',
  })
})

test('a course that everybody may watch isn’t sold', async () => {
  const teacher = lecturer('王老师')
  const chapters = [{ title: '第1章', lessons: [lesson('天干', { isFree: true })] }]
  await expect(newCourse(teacher, { chapters })).rejects.toThrow('课时都开了试看')
  const id = await newCourse(teacher, { chapters, price: 0 })
  expect((await teacher.calls.put(`/admin/courses/${id}`, { price: 9.9 })).msg).toContain('课时都开了试看')
})

test('titles alone are neither published for money nor sold', async () => {
  const teacher = lecturer('王老师')
  const chapters = [{ title: '第1章', lessons: [lesson('天干', { content: ' ', videoUrl: '' })] }]
  await expect(newCourse(teacher, { chapters })).rejects.toThrow('请先给课时上传视频')
  const id = await newCourse(teacher, { chapters, status: 0 })
  expect((await teacher.calls.put(`/admin/courses/${id}`, { status: 1 })).code).not.toBe(0)
  // Published before anybody looked at its lessons.
  server.db.prepare('UPDATE courses SET status = 1 WHERE id = ?').run(id)
  expect((await member().calls.post('/order', courseWish(id))).msg).toContain('还没有内容')
  chapters[0]!.lessons.push(lesson('地支', { content: '' }))
  expect((await teacher.calls.put(`/admin/courses/${id}`, { chapters })).code).toBe(0)
  expect((await server.as().get(`/course/${id}`)).data.chapter_count).toBe(1)
  expect((await member().calls.post('/order', courseWish(id))).code).toBe(0)
})

const discounts = [
  ['a ticket of 200 for a course of 299', 299, 200_00, 99, 69.3],
  ['more than the course costs', 50, 100_00, 0.01, 0.01],
  ['tenths of a yuan', 19.9, 10_00, 9.9, 6.93],
] as const
for (const [name, price, ticketCents, toPay, share] of discounts)
  test(`a ticket leaves its due to pay: ${name}`, async () => {
    const [teacher, buyer] = [lecturer('王老师'), member()]
    const id = await newCourse(teacher, { price })
    const couponTicketId = ticketFor(buyer, ticketCents)
    const orderId = await buy(server, buyer.calls, courseWish(id, { couponTicketId }))
    expect((await buyer.calls.get(`/order/${orderId}`)).data).toMatchObject({
      status: 'completed',
      final_price: toPay,
    })
    expect((await teacher.calls.get('/commission/stats')).data.totalEarned).toBe(share)
    expect((await buyer.calls.get('/coupon/tickets')).data).toMatchObject({
      year_quota_used: true,
      list: [{ status: 'used', usable: false }],
    })
  })

test('an unpaid order holds no ticket, and one ticket is spent once', async () => {
  const [teacher, buyer, other] = [lecturer('王老师'), member(), member()]
  const [first, second] = [await newCourse(teacher), await newCourse(teacher)]
  const couponTicketId = ticketFor(buyer, 200_00)
  ticketFor(buyer, 10_00)
  const order = async (id: number) => {
    const { orderId, finalPrice } = (await buyer.calls.post('/order', courseWish(id, { couponTicketId })))
      .data
    const { payment } = (await buyer.calls.post(`/order/${orderId}/pay`)).data
    return { orderId, finalPrice, payment: payment.prepayid }
  }
  const given = await order(first)
  await buyer.calls.post(`/order/${given.orderId}/cancel`)
  const [one, two] = [await order(first), await order(second)]
  expect([given.finalPrice, one.finalPrice, two.finalPrice]).toEqual([99, 99, 99])
  await pressPay(server, two.payment)
  await pressPay(server, one.payment)
  expect((await buyer.calls.get(`/order/${one.orderId}`)).data.status).toBe('refunded')
  expect((await buyer.calls.get(`/course/${second}`)).data.hasPurchased).toBe(true)

  const refused = async (person: Person, ticket: number) =>
    (await person.calls.post('/order', courseWish(first, { couponTicketId: ticket }))).msg
  expect(await refused(buyer, couponTicketId + 1)).toBe('今年已使用过抵用券，每年限用一次')
  expect(await refused(other, couponTicketId)).toBe('抵用券不存在，请刷新后重试')
})

function newClass(teacher: Person, more: Record<string, unknown> = {}): number {
  const values = {
    user_id: teacher.id,
    title: '六爻小班',
    price_cents: 500_00,
    start_time: Date.now() + 90 * 86_400_000,
    capacity: 1,
    live_url: 'https://live.example/room',
    wechat_qr: '/static/group.png',
    notice: '请带铜钱',
    ...more,
  }
  const names = Object.keys(values)
  return insert(
    `INSERT INTO course_sessions (${names.join()}) VALUES (${names.map(() => '?').join()})`,
    ...Object.values(values),
  )
}

const classWish = (id: number) => ({ type: 'course_session', itemId: String(id) })

test('a class fills, gives a place back within 72 hours, and tells its students alone where it is', async () => {
  const [teacher, student, late] = [lecturer('王老师'), member(), member()]
  await teacher.calls.get('/lecturer/me')
  server.db.prepare('UPDATE lecturers SET is_partner = 1 WHERE user_id = ?').run(teacher.id)
  const id = newClass(teacher)
  const seenBy = async (calls: ApiCaller) => (await calls.get(`/course-session/${id}`)).data
  const secrets = {
    notice: '请带铜钱',
    live_url: 'https://live.example/room',
    wechat_qr_url: '/static/group.png',
  }
  const none = { notice: '', live_url: '', wechat_qr_url: '' }

  const held = (await late.calls.post('/order', classWish(id))).data.orderId
  expect((await seenBy(late.calls)).status).toBe('enrolling')
  expect((await student.calls.post('/order', classWish(id))).msg).toBe('名额已满')
  await late.calls.post(`/order/${held}/cancel`)

  const orderId = await buy(server, student.calls, classWish(id))
  expect(await seenBy(student.calls)).toMatchObject({ ...secrets, status: 'full', canRefund: true, orderId })
  expect(await seenBy(late.calls)).toMatchObject({ ...none, enrolled: false, orderId: 0, enrolled_count: 1 })
  expect((await server.as().get('/course-session/list')).data.list.at(-1)).toMatchObject(none)
  expect((await student.calls.get('/course-session/list')).data.list[0].id).toBe(id)
  expect((await student.calls.get('/member/stats')).data.purchased).toBe(1)
  expect((await teacher.calls.get('/commission/stats')).data).toMatchObject({
    totalEarned: 0,
    pendingAmount: 350,
  })

  hours(71)
  await student.return()
  expect((await student.calls.post(`/order/${orderId}/refund`)).code).toBe(0)
  expect(await seenBy(student.calls)).toMatchObject({
    ...none,
    status: 'enrolling',
    enrolled: false,
    enrolled_count: 0,
  })
  expect(await toldTo(student)).toEqual(['“六爻小班”的付款 ¥500.00 将原路退回。原因：你已申请退款'])
  // Nothing had settled, so his lecturer finds it in the list alone.
  await teacher.return()
  expect((await teacher.calls.get('/commission/my')).data.list).toMatchObject([
    { amount: 350, status: 'refunded' },
  ])
  expect((await teacher.calls.get('/commission/stats')).data.pendingAmount).toBe(0)
  expect(await toldTo(teacher)).toEqual([])
})

test('a class is called off after its fees settled: students find it until they have their money, the lecturer hears why his fell', async () => {
  const [teacher, first, second, stranger] = [lecturer('王老师'), member(), member(), member()]
  await teacher.calls.get('/lecturer/me')
  server.db.prepare('UPDATE lecturers SET is_partner = 1 WHERE user_id = ?').run(teacher.id)
  server.db.prepare('UPDATE users SET phone = ? WHERE id = ?').run('13912345621', teacher.id)
  const id = newClass(teacher, { capacity: 0, start_time: Date.now() + 90 * 86_400_000 })
  for (const { calls } of [first, second]) await buy(server, calls, classWish(id))
  await buy(server, second.calls, classWish(newClass(teacher)))
  hours(73)
  for (const person of [teacher, first, stranger]) await person.return()
  await teacher.calls.post('/commission/withdraw', { amount: 600 })

  server.db.prepare(`UPDATE course_sessions SET phase = 'cancelled' WHERE id = ?`).run(id)
  const seenBy = async ({ calls }: Person) => [
    (await calls.get(`/course-session/${id}`)).data?.status,
    (await calls.get('/course-session/list')).data.list.some((each: { id: number }) => each.id === id),
    (await calls.get('/member/stats')).data.purchased,
  ]
  expect(await seenBy(first)).toEqual(['cancelled', true, 1])
  expect(await seenBy(stranger)).toEqual([undefined, false, 0])
  await decide(server, 'cancelled-classes', id, true)
  expect(await seenBy(first)).toEqual([undefined, false, 0])

  expect((await teacher.calls.get('/commission/stats')).data).toMatchObject({
    totalEarned: 350,
    withdrawnAmount: 350,
  })
  expect(await toldTo(teacher)).toEqual([
    '《六爻小班》有 2 笔付款退给了买家，你的累计收益减少 ¥700.00。原因：班期已取消。申请中的提现减少 ¥250.00。',
  ])
  // Nobody sends him what went back to his students.
  const desk = await (await server.standIns('/review')).text()
  expect(desk).toContain('提现 ¥350.00')
  expect(desk).toContain('原申请 ¥600.00')
})

test('a free place costs no payment; nobody attends a class and has his fee back', async () => {
  const [teacher, student] = [lecturer('王老师'), member()]
  const seen = async (id: number) => (await student.calls.get(`/course-session/${id}`)).data
  const free = newClass(teacher, { price_cents: 0 })
  const place = (await student.calls.post('/order', classWish(free))).data.orderId
  expect(await seen(free)).toMatchObject({ enrolled: true, canRefund: true })
  await student.calls.post(`/order/${place}/refund`)
  expect(await seen(free)).toMatchObject({ enrolled: false, status: 'enrolling' })

  const now = server.db.prepare('SELECT created_at FROM orders WHERE id = ?').pluck().get(place) as number
  const soon = newClass(teacher, { start_time: now + 2 * 3_600_000 })
  const orderId = await buy(server, student.calls, classWish(soon))
  expect(await seen(soon)).toMatchObject({ canRefund: true })
  hours(2.1)
  await student.return()
  expect(await seen(soon)).toMatchObject({ status: 'started', enrolled: true, canRefund: false })
  expect((await student.calls.post(`/order/${orderId}/refund`)).msg).toBe('该订单不支持退款')
})

test('late money for a class that has filled or begun goes back', async () => {
  const [teacher, slow, quick] = [lecturer('王老师'), member(), member()]
  const id = newClass(teacher)
  const { orderId } = (await slow.calls.post('/order', classWish(id))).data
  const payment = (await slow.calls.post(`/order/${orderId}/pay`)).data.payment.prepayid
  hours(0.3)
  await buy(server, quick.calls, classWish(id))
  await pressPay(server, payment)
  expect((await slow.calls.get(`/order/${orderId}`)).data).toMatchObject({
    status: 'refunded',
    close_reason: '名额已满，已原路退款',
  })
})

test('students watch the recording of their class; a class that is called off gives all fees back', async () => {
  const [teacher, student, stranger] = [lecturer('王老师'), member(), member()]
  const recording = await newCourse(teacher)
  const id = newClass(teacher, { capacity: 0, linked_course_id: recording })
  await buy(server, student.calls, classWish(id))
  // Not before its end: the fee could still go back.
  expect((await student.calls.get(`/course/${recording}`)).data.hasPurchased).toBe(false)
  server.db.prepare(`UPDATE course_sessions SET phase = 'finished' WHERE id = ?`).run(id)
  expect((await student.calls.get(`/course/${recording}`)).data.chapters[1].content).toBe('地支讲义')
  expect((await student.calls.get('/course/my/purchased')).data.list).toMatchObject([
    { Course: { id: recording } },
  ])
  expect((await student.calls.post('/order', courseWish(recording))).msg).toContain('已购买过')
  expect((await stranger.calls.get(`/course-session/${id}`)).data).toMatchObject({
    status: 'finished',
    linkedCourse: { id: recording },
  })
  expect((await teacher.calls.del(`/admin/courses/${recording}`)).code).not.toBe(0)

  const off = newClass(teacher, { capacity: 0 })
  const orders = [
    await buy(server, student.calls, classWish(off)),
    await buy(server, stranger.calls, classWish(off)),
  ]
  server.db.prepare(`UPDATE course_sessions SET phase = 'cancelled' WHERE id = ?`).run(off)
  expect(await decide(server, 'cancelled-classes', off, false)).toMatchObject({ ok: false })
  expect(await decide(server, 'cancelled-classes', off, true)).toEqual({ ok: true })
  expect(await waitingReviews(server, 'cancelled-classes')).toEqual([])
  const statuses = server.db.prepare(`SELECT status FROM orders WHERE id IN (${orders.join()})`).pluck().all()
  expect(statuses).toEqual(['refunded', 'refunded'])
})

test('a place on the wall is bought for months and added to its end', async () => {
  const [teacher, outsider] = [lecturer('王老师'), member()]
  expect((await outsider.calls.get('/lecturer/me')).status).toBe(403)
  const { id } = (await teacher.calls.get('/lecturer/me')).data.lecturer
  const wish = (quantity: number) => ({
    type: 'lecturer_feature',
    itemId: String(id),
    quantity,
    confirmRepeat: true,
  })
  expect((await server.as().get(`/lecturer/${id}`)).status).toBe(404)
  expect((await outsider.calls.post('/order', wish(1))).code).not.toBe(0)
  expect((await teacher.calls.post('/order', wish(13))).msg).toBe('一次最多开通12个月')

  const order = await buy(server, teacher.calls, wish(3))
  expect((await teacher.calls.get(`/order/${order}`)).data.final_price).toBe(2997)
  const until = async () => Date.parse((await teacher.calls.get('/lecturer/me')).data.lecturer.featured_until)
  const first = await until()
  await buy(server, teacher.calls, wish(1))
  expect((await until()) - first).toBe(30 * 86_400_000)

  const profile = {
    name: '王半仙',
    intro: '四柱与六爻',
    contact: '加微信 wang',
    is_pinned: true,
    is_partner: true,
  }
  expect((await teacher.calls.put('/lecturer/me', profile)).data).toMatchObject({
    contact: '加微信 wang',
    is_pinned: false,
    is_partner: false,
  })
  expect((await server.as().get('/lecturer/wall')).data.list).toContainEqual(
    expect.objectContaining({ id, name: '王半仙' }),
  )
  // Whoever is no lecturer any more has left the wall, too.
  server.db.prepare(`UPDATE applications SET status = 'rejected' WHERE user_id = ?`).run(teacher.id)
  expect((await server.as().get('/lecturer/wall')).data.list).toEqual([])
})

test('a lesson that is saved again, since no answer came, is added once to a course that people have bought', async () => {
  const [teacher, buyer] = [lecturer('王老师'), member()]
  const id = await newCourse(teacher)
  await buy(server, buyer.calls, courseWish(id))
  const formOf = async () =>
    (await teacher.calls.get('/admin/courses')).data.list.find((each: { id: number }) => each.id === id)
  const form = await formOf()
  form.chapters[0].lessons.push(lesson('藏干'), lesson('十神'))
  expect((await teacher.calls.put(`/admin/courses/${id}`, form)).code).toBe(0)
  // Corrected meanwhile.
  form.chapters[0].lessons[2].title = '地支藏干'
  expect(await teacher.calls.put(`/admin/courses/${id}`, form)).toMatchObject({ code: 0, msg: '' })
  const titles = (await formOf()).chapters[0].lessons.map((each: { title: string }) => each.title)
  expect(titles).toEqual(['天干', '地支', '地支藏干', '十神'])
  form.chapters[0].lessons.splice(1, 1)
  expect((await teacher.calls.put(`/admin/courses/${id}`, form)).msg).toContain('不能删除')
  const [first, ...others] = (await formOf()).chapters[0].lessons
  const withoutVideo = { chapters: [{ title: '', lessons: [{ ...first, videoUrl: '' }, ...others] }] }
  expect((await teacher.calls.put(`/admin/courses/${id}`, withoutVideo)).msg).toBe(
    '已有学员购买，视频可以更换，不能删除',
  )
  // Whoever uploaded ten has to know which one is missing.
  const gone = lesson('大运', { videoUrl: `/api/uploads/video/1-a/${'a'.repeat(32)}.mp4` })
  const chapters = [{ title: '', lessons: [...form.chapters[0].lessons, gone] }]
  expect((await teacher.calls.put(`/admin/courses/${id}`, { chapters })).msg).toBe(
    '课时《大运》的视频已不在服务器上，请重新上传',
  )
})

test('a form that lay open for long deletes no lesson that came from another phone meanwhile', async () => {
  const teacher = lecturer('王老师')
  const id = await newCourse(teacher)
  const formOf = async () =>
    (await teacher.calls.get('/admin/courses')).data.list.find((each: { id: number }) => each.id === id)
  const [old, later] = [await formOf(), await formOf()]
  later.chapters[0].lessons.push(lesson('藏干'))
  later.chapters.push({ title: '第2章', lessons: [lesson('十神')] })
  await teacher.calls.put(`/admin/courses/${id}`, later)
  const knownLessons = old.chapters[0].lessons.map((each: { id: number }) => each.id)
  old.chapters[0].lessons.pop()
  await teacher.calls.put(`/admin/courses/${id}`, { ...old, knownLessons })
  const titles = (await formOf()).chapters.map(({ lessons }: { lessons: { title: string }[] }) =>
    lessons.map(({ title }) => title),
  )
  expect(titles).toEqual([['天干', '藏干'], ['十神']])
})

test('a lecturer who joins an account that was refused stays a lecturer', async () => {
  const [teacher, later] = [lecturer('王老师'), member()]
  insert(
    `INSERT INTO applications (user_id, role, status, form, created_at) VALUES (?, 'teacher', 'rejected', '{}', 2)`,
    later.id,
  )
  mergeAccounts(server.db, await loadAreas(), teacher.id, later.id)
  expect((await later.calls.get('/lecturer/me')).data.lecturer).toMatchObject({ name: '王老师' })
  expect((await later.calls.get('/community/teacher/status')).data.isTeacher).toBe(true)
})

test('days on the wall that were paid with two accounts are all there after their join', async () => {
  const [first, second] = [lecturer('王老师'), lecturer('王小明')]
  const now = Date.now()
  const inDays = (count: number) => now + count * 86_400_000
  const me = async ({ calls }: Person) => (await calls.get('/lecturer/me')).data.lecturer
  for (const [person, days] of [
    [first, 30],
    [second, 60],
  ] as const)
    server.db
      .prepare('UPDATE lecturers SET featured_until = ? WHERE id = ?')
      .run(inDays(days), (await me(person)).id)
  mergeAccounts(server.db, await loadAreas(), first.id, second.id)
  const until = Date.parse((await me(second)).featured_until)
  expect(Math.round((until - now) / 86_400_000)).toBe(90)
})

test('what was bought outlives a join of two accounts and the account of its lecturer', async () => {
  const [teacher, buyer, later, stranger] = [lecturer('王老师'), member(), member(), member()]
  const id = await newCourse(teacher)
  const unsold = await newCourse(teacher)
  await buy(server, buyer.calls, courseWish(id))
  ticketFor(buyer, 10_00)
  const areas = await loadAreas()
  mergeAccounts(server.db, areas, buyer.id, later.id)
  eraseAccount(server.db, areas, teacher.id)
  expect((await later.calls.get(`/course/${id}`)).data).toMatchObject({
    hasPurchased: true,
    chapters: [{}, { content: '地支讲义' }],
  })
  expect((await later.calls.get('/coupon/tickets')).data.list).toHaveLength(1)
  expect((await stranger.calls.get(`/course/${id}`)).status).toBe(404)
  expect(server.db.prepare('SELECT 1 FROM courses WHERE id = ?').get(unsold)).toBeUndefined()
})

test('a lecturer who leaves before his class calls it off: its students hear of it once and get their fee back', async () => {
  const [teacher, student] = [lecturer('王老师'), member()]
  const ahead = newClass(teacher)
  const over = newClass(teacher)
  const order = await buy(server, student.calls, classWish(ahead))
  await buy(server, student.calls, classWish(over))
  server.db.prepare(`UPDATE course_sessions SET phase = 'finished' WHERE id = ?`).run(over)
  eraseAccount(server.db, await loadAreas(), teacher.id)
  expect((await student.calls.get(`/course-session/${ahead}`)).data.status).toBe('cancelled')
  expect((await student.calls.get(`/course-session/${over}`)).data.status).toBe('finished')
  expect(await toldTo(student)).toEqual(['你报名的班期《六爻小班》已取消，报名费 ¥500 将原路退回。'])

  expect(await waitingReviews(server, 'cancelled-classes')).toMatchObject([{ id: ahead }])
  await decide(server, 'cancelled-classes', ahead, true)
  expect((await student.calls.get(`/order/${order}`)).data.status).toBe('refunded')
  expect(await toldTo(student)).toHaveLength(1)
})
