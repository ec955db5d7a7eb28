import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { clipboard } from '@/host/clipboard'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { files, type Delivery, type Files } from '@/host/files'
import { http } from '@/host/http'
import { runtime } from '@/host/runtime'
import { storage } from '@/host/storage'
import {
  deliverTextFile,
  downloadExportFile,
  exportErrorMessage,
  exportFileName,
  exportTextFile,
  showExportDelivery,
} from './file-export'

const toast = vi.fn()
const modal = vi.fn()
const copied = vi.fn(async () => true)
const download = vi.fn<Files['download']>(() => 'saved')
const move = vi.fn(async (_path: string, name: string) => name)

type Place = 'desktop' | 'iphone' | 'shell'

function openOn(place: Place, { share = 'shared' as Delivery, hasViewer = true } = {}) {
  useFake(runtime, {
    isWebPage: () => place !== 'shell',
    userAgent: () => (place === 'iphone' ? 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_4 like Mac OS X)' : 'X11'),
  })
  useFake(files, {
    canDownloadBlob: () => place !== 'shell',
    canShareFile: () => share !== 'unsupported',
    shareFile: async () => share,
    open: async () => hasViewer,
    download,
    move,
    write: async (name) => name,
  })
}

const said = () => [...toast.mock.calls, ...modal.mock.calls].map(([shown]) => shown.title ?? shown)

beforeEach(() => {
  vi.clearAllMocks()
  useFake(storage, memoryStorage())
  useFake(http, scriptedHttp({ body: new ArrayBuffer(3), headers: { 'content-type': 'application/pdf' } }))
  useFake(feedback, { toast, modal })
  useFake(clipboard, { write: copied })
})
afterEach(() => vi.useRealTimers())

const request = { endpoint: '/notes/export?format=pdf', fileName: '灵感/备忘: 3.pdf' }

test.each<[Place, Parameters<typeof openOn>[1], string, string[], boolean]>([
  ['desktop', {}, 'downloaded', ['PDF 已保存到下载目录'], false],
  ['iphone', {}, 'shared', ['PDF 已保存'], false],
  ['iphone', { share: 'cancelled' }, 'cancelled', [], true],
  ['iphone', { share: 'not-allowed' }, 'needs-gesture', ['PDF 已生成，请点下方「保存到手机」'], true],
  ['shell', {}, 'opened', ['PDF 已生成，可在阅读器中保存或转发'], false],
  ['shell', { hasViewer: false }, 'saved-no-viewer', ['PDF 已保存'], false],
])('a report on %s (%o) ends as %s', async (place, more, delivered, words, isKept) => {
  openOn(place, more)
  const result = await downloadExportFile(request)
  expect(result).toMatchObject({ ok: true, delivered })
  expect(showExportDelivery(result) !== null).toBe(isKept)
  expect(said()).toEqual(words)
})

test('the phone’s own files have names that it can store, with their extension', async () => {
  openOn('shell')
  await downloadExportFile(request)
  await downloadExportFile({ ...request, fileName: `${'长'.repeat(200)}.pdf` })
  expect(move.mock.calls.map(([, name]) => name)).toEqual([
    '_downloads/灵感-备忘- 3.pdf',
    `_downloads/${'长'.repeat(116)}.pdf`,
  ])
})

test('a text becomes a file or at least gets into the clipboard', async () => {
  openOn('desktop')
  expect(exportTextFile('断语', '断语.txt')).toBe(true)
  const [blob, name] = download.mock.calls[0]!
  expect([name, [...new Uint8Array(await blob.arrayBuffer())].slice(0, 3)]).toEqual([
    '断语.txt',
    [0xef, 0xbb, 0xbf],
  ])
  openOn('iphone', { share: 'failed' })
  expect(exportTextFile('断语')).toBe(true)
  await vi.waitFor(() => expect(copied).toHaveBeenCalledTimes(1))
  openOn('shell')
  expect(exportTextFile('断语')).toBe(false)
  await vi.waitFor(() => expect(copied).toHaveBeenCalledTimes(2))
  expect(said().at(-1)).toBe('当前环境不支持下载，已复制到剪贴板')
})

test.each<[Parameters<typeof openOn>[1], boolean]>([
  [{ share: 'shared' }, false],
  [{ share: 'cancelled' }, false],
  [{ share: 'failed' }, false],
  [{ share: 'failed', hasViewer: false }, true],
])('a text in the phone shell reaches another app (%o), or the clipboard: %s', async (more, isCopied) => {
  openOn('shell', more)
  await deliverTextFile('断语', '断语.txt')
  expect(copied).toHaveBeenCalledTimes(isCopied ? 1 : 0)
})

test('names and failures are told in words', () => {
  vi.useFakeTimers({ now: new Date('2024-01-03T09:05:00+08:00') })
  expect(exportFileName('报告', 'html')).toBe('报告-20240103-0905.html')
  expect(exportErrorMessage({ statusCode: 413, msg: '' }, '导出失败')).toBe('导出内容过大，请减少导出范围')
  expect(exportErrorMessage({ statusCode: 500, msg: '' }, '请稍后')).toBe('请稍后')
  expect(exportErrorMessage({ statusCode: 404, msg: '没有备忘' })).toBe('没有备忘')
})
