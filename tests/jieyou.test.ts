// @vitest-environment node
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { findFreePort } from '../scripts/free-port'
import { openStore } from '../server/frame/store'
import { createTokens } from '../server/frame/tokens'
import { startServer } from '../server/start'
import { startModel } from './support/language-model'
import { newPhone, openApp, topPage } from './support/phone'
import { signIn } from './support/sign-in'

const tab = 'pages/jieyou/jieyou'

async function ask(app: Page, question: string) {
  await topPage(app).getByLabel('你的问题').fill(question)
  await topPage(app).getByRole('button', { name: '开始解忧' }).click()
  const result = app.locator('[data-route="pages/jieyou-result/jieyou-result"]')
  await result.getByRole('heading', { name: question }).waitFor()
  return result
}

test('without a model a worry still finds its charts, and a sentence says what is missing', async () => {
  const app = await openApp()
  await signIn(app, tab)
  const result = await ask(app, '这笔货款月底能收回来吗')
  await result.getByText('没有连接 AI 模型').waitFor()
  await result.getByText(/：六盘里/).waitFor()

  await result.getByRole('button', { name: '查看排盘' }).click()
  const board = app.locator('[data-route="pages/jieyou-pans/jieyou-pans"]')
  await board.getByText('本卦').waitFor()
  await board.getByText(/^\d{4}年\d+月\d+日/).waitFor()
  for (const chart of ['.qimen-board', '.line-board', '.jinkue-lesson'])
    expect(await board.locator(chart).count()).toBe(1)
})

const dataDir = mkdtempSync(join(tmpdir(), 'quelvan-jieyou-'))
const model = await startModel()
const server = await startServer({
  port: await findFreePort(),
  host: '127.0.0.1',
  dataDir,
  standIns: false,
  dev: false,
  quiet: true,
  languageModel: { url: model.url, model: 'scripted' },
})
afterAll(async () => {
  await server.close()
  model.close()
  rmSync(dataDir, { recursive: true, force: true })
})

/** A phone of somebody new on the server with a model. */
async function openWithModel(): Promise<Page> {
  const db = openStore(dataDir)
  const id = Number(db.prepare('INSERT INTO users (created_at) VALUES (0)').run().lastInsertRowid)
  const { accessToken, refreshToken } = createTokens(db, dataDir).issue(id)
  db.close()
  const phone = await newPhone()
  await phone.addInitScript(
    (stored) => {
      for (const [key, value] of Object.entries(stored)) localStorage[key] ??= JSON.stringify(value)
    },
    { access_token: accessToken, refresh_token: refreshToken, userInfo: { id } },
  )
  const app = await phone.newPage()
  await app.goto(`${server.url}/#/${tab}`)
  await app.locator('.page-frame').first().waitFor()
  return app
}

test('a quick answer comes by itself', async () => {
  model.answer = () => '## 结论\n**能收回**，要催两次。'
  const result = await ask(await openWithModel(), '这笔货款月底能收回来吗')
  await result.getByText('能收回，要催两次。').waitFor()
})

test('a slow answer waits among the records for somebody who has left', async () => {
  let answer = (_text: string) => {}
  model.answer = () => new Promise((done) => (answer = done))
  const app = await openWithModel()
  const result = await ask(app, '他还会回来找我吗')
  await result.getByText('AI 正在六盘合参').waitFor()
  await result.getByRole('button', { name: '返回' }).click()
  await result.waitFor({ state: 'detached' })

  await topPage(app).getByRole('tab', { name: '我的记录' }).click()
  await topPage(app).getByText('解析中').waitFor()
  answer('## 结论\n会，在清明前后。')
  await expect
    .poll(async () => {
      await topPage(app).getByRole('tab', { name: '提问解忧' }).click()
      await topPage(app).getByRole('tab', { name: '我的记录' }).click()
      return topPage(app).getByText('已解析').count()
    })
    .toBe(1)
  await topPage(app).getByText('他还会回来找我吗').click()
  await topPage(app).getByText('会，在清明前后。').waitFor()
})
