import { createPinia } from 'pinia'
import { createApp, defineComponent, h } from 'vue'
import FeedbackLayers from '@/components/frame/feedback-layers.vue'
import PageStack from '@/components/frame/page-stack.vue'
import { startPages, type PageDress } from '@/host/browser/pages'
import { capture } from '@/host/capture'
import { feedback } from '@/host/feedback'
import { files } from '@/host/files'
import { oauth } from '@/host/oauth'
import { pages } from '@/host/pages'
import { pictures } from '@/host/pictures'
import { runtime } from '@/host/runtime'
import { storage } from '@/host/storage'
import { mergePageHooks } from '@/page-hooks'
import '@/styles/app.css'
// As in the app: it knows how to join what a tab that was closed has left, when the storage is read.
import '@/utils/storage/safe-storage'
import { log } from './log'
import ProbePage from './probe-page.vue'

/** The real page stack and layers around made-up pages, so that these tests don't change with the product's. */

const dresses: Record<string, PageDress> = {
  'pages/index/index': { title: 'home', tab: 0 },
  'pages/shop/shop': { title: 'shop', tab: 1 },
  'pages/a/a': { title: 'a' },
  'pages/b/b': { title: 'b' },
  'pages/slow/slow': { title: 'slow' },
  'pages/pull/pull': { title: 'pull', pullDown: true },
  'pages/bazi-result/bazi-result': { title: 'chart' },
  'pages/lost/lost': { title: 'lost' },
}

const fixture = {
  log,
  capture,
  feedback,
  files,
  oauth,
  pages,
  pictures,
  runtime,
  storage,
  loadDiary: async () => (await import('./diary')).diary,
  /** Lets the code of the slow page arrive. */
  arrive: () => {},
}
export type Fixture = typeof fixture

declare global {
  interface Window {
    fixture: Fixture
  }
}

let isLost = true

async function launch() {
  await storage.ready()
  window.fixture = fixture
  const app = createApp(defineComponent({ render: () => [h(PageStack), h(FeedbackLayers)] }))
  mergePageHooks(app)
  app.use(createPinia())
  startPages({
    home: 'pages/index/index',
    dress: (route) => dresses[route],
    async load(route) {
      if (route === 'pages/slow/slow') await new Promise<void>((done) => (fixture.arrive = done))
      if (route === 'pages/lost/lost' && isLost) {
        isLost = false
        throw new Error('the connection was lost')
      }
      if (route.startsWith('pages/bazi-result')) return (await import('@/dev/chart-page.vue')).default
      return ProbePage
    },
  })
  app.mount('#app')
}

void launch()
