// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { readMerchantStatus, readTeacherStatus } from '../../contracts/account/applications'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

const decide = (status: string, reason = '') =>
  server.db.prepare('UPDATE applications SET status = ?, audit_reason = ?').run(status, reason)

test('whoever is refused may apply again; a lecturer is one on every page', async () => {
  const user = server.as(server.newUser().accessToken)
  const status = async () => readTeacherStatus((await user.get('/community/teacher/status')).data)
  const form = {
    realName: '王小明',
    phone: '13800138000',
    introduction: '三十年',
    expertise: '八字',
    coursePlan: '十二讲',
    sampleUrl: '',
  }
  expect(await status()).toEqual({ status: '', isTeacher: false, application: null })
  expect((await user.post('/community/teacher/apply', { ...form, phone: '123' })).msg).toContain('联系电话')
  expect((await user.post('/community/teacher/apply', form)).code).toBe(0)
  expect(await status()).toMatchObject({ status: 'pending', application: { status: 0 } })
  expect((await user.post('/community/teacher/apply', form)).code).not.toBe(0)

  decide('rejected', '资料不全')
  expect(await status()).toMatchObject({ application: { status: 2, auditReason: '资料不全', form } })
  expect((await user.post('/community/teacher/apply', form)).code).toBe(0)
  decide('approved')
  expect(await status()).toMatchObject({ status: 'approved', isTeacher: true })
  expect((await user.get('/member/info')).data).toMatchObject({ isTeacher: true })
})

test('a merchant’s application names its shop', async () => {
  const user = server.as(server.newUser().accessToken)
  const form = {
    shopName: '小明书店',
    contactName: '王小明',
    contactPhone: '13800138000',
    category: 'book',
    categoryName: '书籍资料',
    description: '',
    licenseImage: '',
  }
  const foreign = { ...form, licenseImage: 'https://elsewhere.example/x.png' }
  expect((await user.post('/merchant/apply', foreign)).msg).toContain('营业执照')
  expect((await user.post('/merchant/apply', form)).code).toBe(0)
  expect(readMerchantStatus((await user.get('/merchant/status')).data)).toMatchObject({
    status: 'pending',
    application: { shop_name: '小明书店', category_name: '书籍资料' },
  })
})
