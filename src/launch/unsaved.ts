import { events } from '@/host/events'
import { feedback } from '@/host/feedback'
import type { Unsaved } from '@/host/storage'
import { dropCaches, isOwnWork } from '@/utils/storage/safe-storage'
import { unsaved } from '@/utils/storage/unsaved'

/** Mostly the caches that go make room enough, or the connection is there again, before anybody needs to hear of it. */
const patienceMs = 1000

const words: Record<Unsaved['cause'], { title: string; content: string }> = {
  full: {
    title: '手机空间不足',
    content: '刚才写的还没有存进手机。先别关掉应用，腾出一些空间再回来，会自动存好。',
  },
  cut: { title: '还没有存进手机', content: '刚才写的还留在应用里。先别关掉应用，过一会儿会自动存好。' },
  forbidden: {
    title: '浏览器不让保存内容',
    content: '刚才写的，关掉网页就没有了。要留住它，请在浏览器设置里允许 Cookie。',
  },
}

/** A phone tells of a full disk only after a page has said 保存成功. Whoever believes that closes the app, and it's gone. */
export function tellOfUnsaved(): void {
  let isTold = false
  let timer: ReturnType<typeof setTimeout> | undefined
  events.on('storage:unsaved', ({ keys, cause }: Unsaved) => {
    if (keys.length && cause === 'full') dropCaches()
    if (keys.some(isOwnWork)) timer ??= setTimeout(tell, patienceMs)
    else if (isTold && !keys.length) {
      isTold = false
      feedback.toast('刚才写的都存好了')
    }
  })
  function tell() {
    timer = undefined
    const { keys, cause } = unsaved.value
    if (isTold || !keys.some(isOwnWork)) return
    isTold = true
    void feedback.modal({ ...words[cause], showCancel: false, confirmText: '知道了' })
  }
}
