import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { compute as calendar } from '../../../server/compute/calendar.ts'
import { compute as yizhan } from '../../../server/compute/yizhan.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback, type ModalOptions } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { storage } from '@/host/storage'
import type { PendingCaseSave } from '@/utils/cases/case-flow'
import { readCases, writeCases } from '@/utils/cases/case-registry'
import { safeGet } from '@/utils/storage/safe-storage'
import { openPage } from '../../../tests/support/open-page'
import { reopening } from './reopening'

const page = defineComponent({ mixins: [reopening], render: () => null })

function openOracle(type: string) {
  const opened = openPage<InstanceType<typeof page>>(page)
  opened.vm.setType(type)
  return opened
}

let server: ReturnType<typeof scriptedHttp>
let told: unknown[]

beforeEach(() => {
  useFake(storage, memoryStorage())
  server = scriptedHttp(async ({ url, body }) => {
    const compute = url.endsWith('yizhan') ? yizhan : calendar
    try {
      return { body: { success: true, data: await compute(body as never, {} as never) } }
    } catch (error) {
      return { status: 400, body: { success: false, msg: (error as Error).message } }
    }
  })
  useFake(http, server)
  told = []
  useFake(feedback, { toast: (text) => void told.push(text) })
})

afterEach(() => vi.restoreAllMocks())

const settled = (vm: { readingLoading: boolean }) => vi.waitFor(() => expect(vm.readingLoading).toBe(false))

async function askQuestion(vm: InstanceType<typeof page>, question: string) {
  vm.setInput('inputQuestion', question)
  vm.startDivination()
  await settled(vm)
}

test('sixty new casts leave a judgement, an AI chat and a note of long ago alone', async () => {
  const key = 'divinationCaseList_xiaoliuren'
  const plain = Array.from({ length: 60 }, (_, at) => ({ id: String(9000 - at), timestamp: 9000 - at }))
  writeCases(key, [
    ...plain,
    { id: 'judged', judgment: '三日后可成' },
    { id: 'chat', aiChatHistory: [{ type: 'user', content: '何时？' }] },
  ])
  const { vm } = openOracle('xiaoliuren')
  await vm.calculateXiaoliuren(new Date(2024, 3, 13, 8, 5))
  await settled(vm)
  // The third month, the fifth day, the hour 辰.
  expect(vm.xiaoliurenPaipan).toMatchObject({ month: 3, day: 5, gongwei: '小吉' })
  const ids = readCases(key).map(({ id }) => id)
  expect(ids).toHaveLength(52)
  expect(ids.slice(-2)).toEqual(['judged', 'chat'])
})

test('a cast that is opened again within its minute is one case, with what was written about it', async () => {
  const cast = async () => {
    const { vm } = openOracle('xiaoliuren')
    await vm.calculateXiaoliuren(new Date(2024, 3, 13, 8, 5))
    await settled(vm)
    return vm
  }
  const key = 'divinationCaseList_xiaoliuren'
  await cast()
  writeCases(key, [{ ...readCases(key)[0]!, judgment: '三日后可成' }])
  const again = await cast()
  expect(readCases(key)).toHaveLength(1)
  expect(again.caseForm.judgment).toBe('三日后可成')
})

test('a new question begins without the words that were written about the reopened one', async () => {
  vi.spyOn(pages, 'open').mockImplementation(() => {})
  const { vm } = openOracle('qiaolian')
  await askQuestion(vm, '我本月的财运如何')
  const [first] = readCases('divinationCaseList_qiaolian')
  vm.loadHistoryRecord({ ...first!, matter: '问财', judgment: '不宜投资' })
  expect(vm.caseForm.judgment).toBe('不宜投资')
  await askQuestion(vm, '今天好不好')
  vm.saveCase('qiaolian', vm.qiaolianResult!)
  const pending = safeGet<PendingCaseSave>('pendingCaseSave')!
  expect(pending.caseDraft).toEqual({ matter: '今天好不好', judgment: '', feedback: '' })
  expect(pending.savedCaseId).not.toBe(first!.id)
})

test('what was said about a cast is there again when the home page opens it', async () => {
  const { vm } = openOracle('qiaolian')
  await askQuestion(vm, '我本月的财运如何')
  const key = 'divinationCaseList_qiaolian'
  const [cast] = readCases(key)
  writeCases(key, [{ ...cast!, id: 77, judgment: '月底有进账' }])
  const [record] = safeGet<{ id: number }[]>('divination_history')!
  const again = openOracle('qiaolian').vm
  again.reopen({ recentId: String(record!.id), recentKey: 'divination_history' })
  expect(again.caseForm.judgment).toBe('月底有进账')
  expect([again.savedCaseId, again.qiaolianResult!.detail]).toEqual([77, vm.qiaolianResult!.detail])
  expect(again.inputQuestion).toBe('我本月的财运如何')
})

test('another phone has the history but no case, and shows the same sign with its question and meaning', async () => {
  const { vm } = openOracle('qiaolian')
  await askQuestion(vm, '我本月的财运如何')
  const { text, modern } = vm.qiaolianResult!
  const [record] = safeGet<{ id: number }[]>('divination_history')!
  writeCases('divinationCaseList_qiaolian', [])
  const again = openOracle('qiaolian').vm
  again.reopen({ recentId: String(record!.id), recentKey: 'divination_history' })
  await settled(again)
  expect(again.qiaolianResult).toMatchObject({ text, modern })
  expect(modern).not.toBe('')
  expect(again.inputQuestion).toBe('我本月的财运如何')
  expect(readCases('divinationCaseList_qiaolian')).toEqual([])
})

test('what is written about an old sign without a case is found again with that sign', async () => {
  vi.spyOn(pages, 'open').mockImplementation(() => {})
  const { vm } = openOracle('shenmiao')
  vm.setInput('inputNumber', '天山')
  vm.startDivination()
  await settled(vm)
  const key = 'divinationCaseList_shenmiao'
  writeCases(key, [])
  const [record] = safeGet<{ id: number }[]>('divination_history')!
  const reopened = () => {
    const again = openOracle('shenmiao').vm
    again.reopen({ recentId: String(record!.id), recentKey: 'divination_history' })
    return again
  }
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 86_400_000)
  const again = reopened()
  again.saveCase('shenmiao', again.shenmiaoResult!)
  const { baseData, caseDraft } = safeGet<PendingCaseSave>('pendingCaseSave')!
  expect(caseDraft?.matter).toBe(`第${vm.shenmiaoResult!.number}签`)
  writeCases(key, [{ ...baseData, id: 5, judgment: '先去见那个人' }])
  expect(reopened().caseForm.judgment).toBe('先去见那个人')
  expect(reopened().shenmiaoResult?.characters).toBe('天山')
})

test('a cast that was deleted while it is shown can be saved again under its name', async () => {
  vi.spyOn(pages, 'open').mockImplementation(() => {})
  const modal = () => Promise.resolve({ confirm: true, cancel: false })
  useFake(feedback, { toast: () => {}, modal })
  const { vm } = openOracle('qiaolian')
  await askQuestion(vm, '我本月的财运如何')
  expect(await vm.deleteHistoryRecord({ id: vm.savedCaseId! })).toBe(true)
  vm.saveCase('qiaolian', vm.qiaolianResult!)
  expect(safeGet<PendingCaseSave>('pendingCaseSave')).toMatchObject({
    savedCaseId: null,
    baseData: { displayText: '我本月的财运如何' },
  })
})

test('another phone shows for which name a sign was drawn, and the spirit of a year under its own name', async () => {
  const name = openOracle('qiaolian').vm
  name.switchQiaolianMode('name')
  name.setInput('inputText', '今日好')
  name.startDivination()
  await settled(name)
  const year = openOracle('tuiyun').vm
  year.setInput('inputAge', '25')
  year.startDivination()
  await settled(year)
  const ids = safeGet<{ id: number }[]>('divination_history')!.map(({ id }) => String(id))
  for (const type of ['qiaolian', 'tuiyun']) writeCases(`divinationCaseList_${type}`, [])

  const reopened = (type: string, recentId: string) => {
    const { vm } = openOracle(type)
    vm.reopen({ recentId, recentKey: 'divination_history' })
    return vm
  }
  const nameAgain = reopened('qiaolian', ids[1]!)
  expect([nameAgain.qiaolianMode, nameAgain.inputText]).toEqual(['name', '今日好'])
  expect(reopened('tuiyun', ids[0]!).tuiyunResult).toMatchObject({
    age: 25,
    yunqiGuaci: '',
    liunianName: '病符',
    liunianGuaci: year.tuiyunResult!.liunianGuaci,
  })
})

test('a refusal is told in the server’s words, a broken line as one', async () => {
  const { vm } = openOracle('yudong')
  vm.selectShixiang('子')
  vm.selectDizhi(0)
  await settled(vm)
  expect(told).toEqual(['玉洞金书算法完善中，暂未开放'])
  expect([vm.readingError, vm.isReadingRefused]).toEqual(['玉洞金书算法完善中，暂未开放', true])
  expect(readCases('divinationCaseList_yudong')).toEqual([])
})

test('an answer that comes after the page was left is dropped, and the question can be asked again', async () => {
  const { vm, run } = openOracle('qiaolian')
  vm.setInput('inputQuestion', '我本月的财运如何')
  vm.startDivination()
  run('onHide')
  expect([vm.readingLoading, vm.readingError]).toEqual([false, '排盘未完成，请联网后重试'])
  await vi.waitFor(() => expect(server.sent.length).toBeGreaterThan(0))
  run('onShow')
  vm.retryReading()
  await settled(vm)
  expect(readCases('divinationCaseList_qiaolian')).toHaveLength(1)
})

test('strokes are asked for each unknown character until they make sense', async () => {
  const typed = ['51', '50']
  const modal = vi.fn(({ editable }: ModalOptions) =>
    Promise.resolve({ confirm: true, cancel: false, content: editable ? typed.shift()! : undefined }),
  )
  useFake(feedback, { toast: (text) => void told.push(text), modal })
  const { vm } = openOracle('qiaolian')
  vm.switchQiaolianMode('name')
  vm.setInput('inputText', '𠮷日好')
  vm.startDivination()
  await settled(vm)
  expect(modal).toHaveBeenCalledTimes(3)
  expect(told).toEqual(['请输入有效笔画数(1-50)'])
  // 50, 4 and 6 strokes: 046.
  expect(vm.qiaolianResult!.number).toBe(46)
})
