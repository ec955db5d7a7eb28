import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { defineComponent, type ComponentPublicInstance } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import type { JsonRecord } from '@contracts/read'
import { useFake } from '@/host/capability'
import { clipboard } from '@/host/clipboard'
import { memoryStorage, scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { files } from '@/host/files'
import { http } from '@/host/http'
import { pages, type OpenPage } from '@/host/pages'
import { pictures } from '@/host/pictures'
import { storage } from '@/host/storage'
import { bumpAccountEpoch } from '@/utils/storage/safe-storage'
import { shareMixin } from './share'

const token = `v1.${'0f'.repeat(32)}`

let said: string[]
let copied: string
let picturesLeft: Set<string>
let answers: Record<string, ScriptedAnswer | Promise<ScriptedAnswer>>
let server: ReturnType<typeof scriptedHttp>
const bodiesSentTo = (path: string) =>
  server.sent.filter(({ url }) => url.endsWith(path)).map(({ body }) => body)

beforeEach(() => {
  setActivePinia(createPinia())
  said = []
  picturesLeft = new Set()
  answers = {
    'share-save': { body: { code: 0, data: { id: 7 } } },
    token: { body: { code: 0, data: { token } } },
    image: { body: { success: true, data: { url: '/api/uploads/a.jpg' } } },
    'bind-snapshot': { body: { code: 0 } },
  }
  server = scriptedHttp(({ url }) => answers[url.split('/').at(-1)!]!)
  useFake(http, server)
  useFake(storage, memoryStorage())
  vi.spyOn(pages, 'top').mockReturnValue({ route: 'pages/bazi-result/bazi-result' } as OpenPage)
  useFake(clipboard, { write: async (text) => Boolean((copied = text)) })
  useFake(pictures, { saveToAlbum: async () => false })
  useFake(feedback, {
    toast: (words) => void said.push(typeof words === 'string' ? words : words.title),
    showLoading: () => {},
    hideLoading: () => {},
  })
  useFake(files, {
    write: async (name) => {
      picturesLeft.add(name)
      return name
    },
    remove: async (path) => void picturesLeft.delete(path),
  })
})

const ChartPage = defineComponent({
  components: {
    Renderer: defineComponent({ methods: { capture: async () => [new Blob(['x'])] }, template: '<i />' }),
  },
  mixins: [shareMixin],
  data: () => ({ birthTime: '1990-05-23 12:05', clientPhone: '13900001111' }),
  methods: {
    shareState(): JsonRecord {
      return { birthTime: this.birthTime }
    },
  },
  template: '<Renderer ref="snap" />',
})

test('a chart is kept once however often it is shared, and another one on the page anew', async () => {
  const { vm } = mount(ChartPage)
  for (const birthTime of ['1990-05-23 12:05', '1990-05-23 12:05', '1990-05-23 14:05']) {
    vm.birthTime = birthTime
    await vm.onOpenShare()
    expect(vm.showShareSheet).toBe(true)
    await vm.deliverShare('copyLink')
  }
  expect(copied).toMatch(new RegExp(`/h5/#/pages/share-view/share-view\\?id=7&t=${token}$`))
  expect(bodiesSentTo('share-save')).toMatchObject([
    { type: 'bazi', datetimeStr: '1990-05-23 12:05' },
    { type: 'bazi', datetimeStr: '1990-05-23 14:05' },
  ])
  await flushPromises()
  expect(picturesLeft.size).toBe(0)
})

/** A result page whose writer forgot the share, and one who made short work of it. */
const carelessPages: [name: string, shareState?: (this: ComponentPublicInstance) => JsonRecord][] = [
  ['says nothing of what it shares'],
  [
    'hands over all its data',
    function () {
      return { ...(this.$data as unknown as JsonRecord) }
    },
  ],
]
test.each(carelessPages)(
  'a page that %s shares its kind and its picture alone',
  async (_name, shareState) => {
    const page = defineComponent({
      mixins: [shareMixin],
      data: () => ({ name: '孙小明', clientPhone: '13900001111' }),
      methods: shareState && { shareState },
      render: () => null,
    })
    await (mount(page).vm as unknown as InstanceType<typeof ChartPage>).onOpenShare()
    expect(bodiesSentTo('share-save')).toEqual([
      { type: 'bazi', typeName: '八字', title: '八字排盘', datetimeStr: '', chartData: {}, remark: '' },
    ])
  },
)

test('when the server keeps no chart, the user hears why and can still send the picture', async () => {
  answers['share-save'] = { status: 429, body: { code: 429, msg: '分享过于频繁，请稍后再试' } }
  const { vm } = mount(ChartPage)
  await vm.onOpenShare()
  expect(said).toEqual(['分享过于频繁，请稍后再试'])
  expect(vm.showShareSheet).toBe(true)
  expect(vm.shareDataObj.imageFile).not.toBe('')
  // A link to the app alone would pass for one to the chart.
  copied = ''
  await vm.deliverShare('copyLink')
  expect(copied).toBe('')
  expect(said.at(-1)).toBe('复制失败，请重新打开分享面板')
})

test('nothing comes of a share when the account changes meanwhile', async () => {
  let release!: (answer: ScriptedAnswer) => void
  answers.token = new Promise((done) => (release = done))
  const { vm } = mount(ChartPage)
  const opening = vm.onOpenShare()
  await flushPromises()
  bumpAccountEpoch()
  release({ body: { code: 0, data: { token } } })
  await opening
  expect([vm.showShareSheet, said]).toEqual([false, []])
  await vm.onOpenShare()
  expect(bodiesSentTo('share-save')).toHaveLength(1)
})

test('a link gets its picture, though the page was left before the upload ended', async () => {
  let release!: (answer: ScriptedAnswer) => void
  const done = answers.image
  answers.image = new Promise((resolve) => (release = resolve))
  const page = mount(ChartPage)
  await page.vm.onOpenShare()
  await page.vm.deliverShare('copyLink')
  for (const hook of [page.vm.$options.onUnload].flat()) hook?.call(page.vm)
  page.unmount()
  expect(picturesLeft.size).toBe(1)
  release(await done!)
  await flushPromises()
  expect(bodiesSentTo('bind-snapshot')).toEqual([{ recordId: '7', snapshotUrl: '/api/uploads/a.jpg' }])
  expect(picturesLeft.size).toBe(0)
})
