// @vitest-environment node
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { readNoteAiTask, readNoteAiTasks } from '../../contracts/records/note-ai'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'
import { readPdf } from '../../tests/support/read-pdf'
import { mergeAccounts } from '../accounts/merge'
import { languageModel } from '../frame/language-model'
import { aiTasksOf } from '../notes/ai-tasks'
import { onAccountMerge } from './notes'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

let count = 0

function newWriter() {
  const { id, accessToken } = server.newUser()
  const user = server.as(accessToken)
  return {
    id,
    accessToken,
    user,
    async write(content: string, more: object = {}): Promise<string> {
      const note = { id: `note_${(count += 1)}`, action: 'save', content, ...more }
      expect((await user.post('/notes/mutations', { mutationId: `m${count}`, ...note })).code).toBe(0)
      return note.id
    },
    ask: (noteId: string, question = '', requestId = `ask_${(count += 1)}`) =>
      user.post('/notes/ai', { requestId, noteId, version: 1, question, mode: 'comprehensive' }),
  }
}

test('a report has every letter of the notes, rare names, hexagrams and emoji too, and the talk with the AI only if wanted', async () => {
  const { write, ask, accessToken } = newWriter()
  const noteId = await write('梦见白马，问喆堃䶮之事 ䷀ 😀\n'.repeat(60), {
    createdAt: Date.UTC(2024, 2, 5, 0, 5),
  })
  await write('另一条')
  await ask(noteId, '何时应验？')
  const download = async (query: string) => {
    const answer = await fetch(`${server.url}/api/notes/export?format=pdf&direct=1${query}`, {
      headers: { Authorization: `Bearer ${accessToken}` },
    })
    expect(answer.headers.get('content-type')).toBe('application/pdf')
    return readPdf(Buffer.from(await answer.arrayBuffer()))
  }
  const { text, font } = await download(`&talk=1&noteId=${noteId}`)
  const [note, answer] = text.split('规则提纲')
  expect(note!.match(/梦见白马，问喆堃䶮之事 ䷀ 😀/gu)).toHaveLength(60)
  expect(note).toContain('写于 2024年3月5日 08:05')
  expect(answer).toContain('何时应验？')
  expect(text).not.toContain('另一条')
  // A document shows boxes when its font can't be read, and its text can be copied all the same.
  expect(font.getGlyph(1).path.commands.length).toBeGreaterThan(4)
  const forClient = (await download('')).text
  expect(forClient).toContain('另一条')
  expect(forClient).not.toContain('何时应验')
})

test('a question is answered once, for its owner, from what he wrote', async () => {
  const [owner, stranger] = [newWriter(), newWriter()]
  const noteId = await owner.write('想在三月开一间茶室，投入十万元。能否回本？')
  const answer = await owner.ask(noteId, '选址怎么定？', 'ask_once')
  const task = readNoteAiTask(answer.data)
  expect(task).toMatchObject({
    status: 'succeeded',
    madeBy: 'rules',
    snapshot: expect.stringContaining('茶室'),
  })
  expect(task.response).toContain('未接入 AI 模型')
  for (const part of ['茶室', '能否回本', '选址怎么定']) expect(task.response).toContain(part)

  expect((await owner.ask(noteId, '选址怎么定？', 'ask_once')).data).toEqual(answer.data)
  expect(readNoteAiTasks((await owner.user.get(`/notes/${noteId}/ai`)).data).list).toHaveLength(1)
  expect((await owner.user.get('/notes/changes')).data.notes).toMatchObject([{ aiCount: 1, version: 1 }])

  expect((await stranger.user.get('/notes/ai/ask_once')).status).toBe(404)
  expect((await stranger.ask(noteId)).status).toBe(404)
  expect((await stranger.user.get(`/notes/${noteId}/ai`)).data.list).toEqual([])
  expect((await stranger.user.get(`/notes/export?noteId=${noteId}`)).status).toBe(404)

  const gone = { id: noteId, baseVersion: 1 }
  await owner.user.post('/notes/mutations', { ...gone, mutationId: 'd', action: 'delete' })
  await owner.user.post('/notes/mutations', { ...gone, baseVersion: 2, mutationId: 'p', action: 'purge' })
  expect(JSON.stringify(server.db.prepare('SELECT * FROM note_ai_tasks').all())).not.toContain('茶室')
})

test('an answer draws on other cases of the person whom the note names, and on nobody else', async () => {
  const { user, write, ask } = newWriter()
  const words = {
    tool: 'bazi',
    typeName: '八字',
    matter: '开茶室能否回本',
    judgment: '欠债三十万，丈夫不知情',
  }
  const people = ['王小梅', '王小', '李强', '未知', '梅', '', 'Ann', '王小梅']
  for (const [at, name] of people.entries())
    await user.post('/paipan/case-sync', {
      ...words,
      localId: at + 1,
      dateStr: `199${at}-3-5`,
      baseData: { name },
    })
  const sourcesOf = async (content: string) => {
    const { data } = await ask(await write(content))
    return readNoteAiTask(data).sources.map(({ id }) => Number(id))
  }
  expect(await sourcesOf('想开一间茶室，planning，欠债未知，丈夫能否回本？')).toEqual([])
  // The first case's own note.
  expect(await sourcesOf('【八字】1990-3-5\n事项：王小梅开茶室能否回本')).toEqual([8])
  expect(await sourcesOf('李强和Ann想开茶室')).toEqual([7, 3])
})

test('a model is asked in the background, one question of a user at a time, and may fail', async () => {
  const { id, write } = newWriter()
  const [first, second] = [await write('换工作？'), await write('搬家？')]
  const sent: string[] = []
  let status = 200
  const model = createServer(async (request, response) => {
    for await (const part of request) sent.push(String(part))
    response.writeHead(status, { 'Content-Type': 'application/json' })
    response.end(JSON.stringify({ choices: [{ message: { content: '## 可选方向\n先试三个月' } }] }))
  })
  await new Promise<void>((done) => model.listen(0, '127.0.0.1', done))
  onTestFinished(() => void model.close())
  const url = `http://127.0.0.1:${(model.address() as AddressInfo).port}/v1`
  const tasks = aiTasksOf(server.db, id)
  const ask = (noteId: string, requestId: string) =>
    tasks.ask(
      { requestId, noteId, version: 1, question: '', mode: 'risks' },
      Date.now(),
      languageModel({ url, model: 'some-model' }),
    )
  const answered = (requestId: string) =>
    vi.waitFor(() => {
      const task = tasks.find(requestId)!
      expect(task.status).not.toBe('running')
      return task
    })

  expect(ask(first, 'r1').status).toBe('running')
  expect(() => ask(second, 'r2')).toThrow(
    expect.objectContaining({ status: 409, data: { active: { noteId: first } } }),
  )
  expect(await answered('r1')).toMatchObject({ response: '## 可选方向\n先试三个月', madeBy: 'model' })
  expect(sent.join('')).toContain('换工作？')
  status = 500
  ask(second, 'r3')
  expect(await answered('r3')).toMatchObject({ status: 'failed', error: expect.stringContaining('AI') })
  expect(tasks.list(second, 0).list).toHaveLength(1)

  // What a stopped server leaves behind doesn't wait for ever.
  server.db.prepare("UPDATE note_ai_tasks SET status = 'running' WHERE request_id = 'r3'").run()
  expect(tasks.find('r3')?.status).toBe('failed')
})

test('joined accounts that both had a note of one id keep both, each with its own answers and changes', async () => {
  const [leaving, staying] = [newWriter(), newWriter()]
  const twin = { action: 'save', id: 'copied-phone' }
  await leaving.user.post('/notes/mutations', { ...twin, mutationId: 'old-1', content: '问婚' })
  await staying.user.post('/notes/mutations', { ...twin, mutationId: 'new-1', content: '问财' })
  await leaving.ask(twin.id, '何时成婚？')
  await staying.ask(twin.id, '何时得财？')
  mergeAccounts(server.db, [{ onAccountMerge }], leaving.id, staying.id)

  const { notes } = (await staying.user.get('/notes/changes')).data
  expect(notes.map(({ content }: { content: string }) => content)).toEqual(['问财', '问婚'])
  const [stayed, moved] = notes as { id: string; version: number }[]
  const questionsOn = async (id: string) =>
    readNoteAiTasks((await staying.user.get(`/notes/${id}/ai`)).data).list.map(({ question }) => question)
  expect(await questionsOn(stayed!.id)).toEqual(['何时得财？'])
  expect(await questionsOn(moved!.id)).toEqual(['何时成婚？'])
  // A phone whose answer got lost sends its change again, and it isn't taken for one that missed the newest text.
  const change = { action: 'save', id: moved!.id, baseVersion: moved!.version, content: '问婚期' }
  await staying.user.post('/notes/mutations', { ...change, mutationId: 'later' })
  const again = { action: 'save', id: moved!.id, mutationId: 'old-1', content: '问婚' }
  expect((await staying.user.post('/notes/mutations', again)).data).toMatchObject({
    version: 1,
    content: '问婚期',
  })
})

test('nobody asks the AI without end, or has a report made of a library', async () => {
  const { id, user, write, ask } = newWriter()
  const noteId = await write('换工作？')
  const statuses: number[] = []
  for (let count = 0; count < 61; count += 1) statuses.push((await ask(noteId)).status)
  expect(statuses.filter((status) => status === 200)).toHaveLength(60)
  expect(statuses.at(-1)).toBe(429)
  const novelist = newWriter()
  expect((await novelist.ask(await novelist.write('字'.repeat(100_001)))).msg).toContain('过长')

  server.db.prepare("UPDATE notes SET content = printf('%.*c', 3000001, '字') WHERE user_id = ?").run(id)
  expect(await user.get('/notes/export')).toMatchObject({ status: 413, msg: expect.stringContaining('逐条') })
})

test('long old notes come in several answers, none of them left out', async () => {
  const { id, user, write } = newWriter()
  const written = [await write('一'), await write('二'), await write('三')]
  server.db.prepare("UPDATE notes SET content = printf('%.*c', 900000, '字') WHERE user_id = ?").run(id)
  const read: string[] = []
  let page = { cursor: 0, until: 0, hasMore: true, notes: [] as { id: string }[] }
  let answers = 0
  for (; page.hasMore; answers += 1) {
    page = (await user.get(`/notes/changes?after=${page.cursor}&until=${page.until}`)).data
    read.push(...page.notes.map((note) => note.id))
  }
  expect(read).toEqual(written)
  expect(answers).toBe(2)
})
