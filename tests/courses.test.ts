import { expect, inject, test } from 'vitest'
import { openStore } from '../server/frame/store'
import { openApp, topPage } from './support/phone'
import { newPhoneNumber, signIn } from './support/sign-in'

/** Classes and tickets come in by hand alone. */
function inStore<Made>(work: (db: ReturnType<typeof openStore>) => Made): Made {
  const db = openStore(inject('dataDir'))
  try {
    return work(db)
  } finally {
    db.close()
  }
}

const addLecturer = (db: ReturnType<typeof openStore>): number => {
  const userId = Number(
    db.prepare('INSERT INTO users (phone, created_at) VALUES (?, ?)').run(newPhoneNumber(), Date.now())
      .lastInsertRowid,
  )
  db.prepare('INSERT INTO lecturers (user_id, name) VALUES (?, ?)').run(userId, '李老师')
  return userId
}

test('a refused payment leaves the ticket with its owner, and the next one opens the course', async () => {
  const page = await openApp()
  const { id: student } = await signIn(page)
  const courseId = inStore((db) => {
    db.prepare('INSERT INTO coupon_tickets (user_id, amount_cents) VALUES (?, 20000)').run(student)
    const chapters = JSON.stringify([
      { title: '', lessons: [{ id: 1, title: '第一讲', content: '天干', videoUrl: '', isFree: false }] },
    ])
    return db
      .prepare(
        'INSERT INTO courses (user_id, title, price_cents, status, chapters) VALUES (?, ?, 29900, 1, ?)',
      )
      .run(addLecturer(db), '排盘精讲', chapters).lastInsertRowid
  })
  await page.evaluate(
    (id) => (location.hash = `#/pages/course-detail/course-detail?id=${id}`),
    String(courseId),
  )
  const pay = async (answer: string) => {
    // While the app still asks what became of the first payment, the button takes no tap.
    await topPage(page).locator('[aria-busy=false]', { hasText: '立即购买 ¥99' }).click()
    await page.getByRole('button', { name: '确认支付' }).click()
    await page.frameLocator('iframe').getByRole('button', { name: answer }).click()
    await page.locator('iframe').waitFor({ state: 'detached' })
  }
  await pay('拒绝')
  await pay('付款')
  await topPage(page).getByRole('button', { name: '开始学习' }).click()
  await topPage(page).getByText('第1课').waitFor()
})

test('a class stays on the screen without a network, and is gone only when it was called off', async () => {
  const page = await openApp()
  await signIn(page)
  const classId = inStore(
    (db) =>
      db
        .prepare(
          'INSERT INTO course_sessions (user_id, title, start_time, price_cents) VALUES (?, ?, ?, 100)',
        )
        .run(addLecturer(db), '周末直播班', Date.now() + 86_400_000).lastInsertRowid,
  )
  await page.evaluate(
    (id) => (location.hash = `#/pages/course-session/session-detail?id=${id}`),
    String(classId),
  )
  await topPage(page).getByRole('heading', { name: '周末直播班' }).waitFor()

  const comeBack = async () => {
    await page.evaluate(() => (location.hash = '#/pages/theme/theme'))
    await expect.poll(() => topPage(page).getAttribute('data-route')).toBe('pages/theme/theme')
    await page.goBack()
  }
  await page.route('**/api/course-session/**', (route) => route.abort())
  await comeBack()
  await topPage(page).getByText('没有连上网络').waitFor()
  await topPage(page).getByRole('heading', { name: '周末直播班' }).waitFor()

  await page.unroute('**/api/course-session/**')
  inStore((db) => db.prepare(`UPDATE course_sessions SET phase = 'cancelled' WHERE id = ?`).run(classId))
  await topPage(page).getByText('没有连上网络').click()
  await topPage(page).getByText('班期不存在或已取消').waitFor()
})
