import { beforeEach, expect, test } from 'vitest'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { claimLocalData } from '@/services/records/local-data-claim'
import { lineOf } from '@/utils/records/history-registry'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'
import { caseLine, readCaseRows, readRecordRows, removeRecordRow, searchRows } from './record-rows'

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
})

const moment = (hour: number) => ({ year: 2024, month: 3, day: 5, hour, minute: 0 })

test('casts are marked by what the user has of them elsewhere', () => {
  const read = [{ role: 'assistant', content: '可成' }]
  safeSet('qimenHistory', [
    { id: 6, matter: '由案例', ...moment(6) },
    { id: 5, matter: '由时刻', ...moment(5) },
    { id: 4, matter: '同刻甲', ...moment(4) },
    { id: 3, matter: '同刻乙', ...moment(4) },
    { id: 2, matter: '由编号', ...moment(2) },
    { id: 1, matter: '无', ...moment(1) },
  ])
  safeSet('qimenCaseList', [{ id: 90, historyRecordId: 6, hasAiAnalysis: true }])
  safeSet('qimenAiChatMap', {
    '2024-3-5-5-0': { history: read },
    // Of which of the two it is, nobody knows.
    '2024-3-5-4-0': { history: read },
    'record:2': { history: read },
    'record:1': { history: [] },
  })
  const marked = (name: 'hasAi' | 'hasCase') =>
    readRecordRows().flatMap((row) => (row[name] ? row.title : []))
  expect(marked('hasAi')).toEqual(['由案例', '由时刻', '由编号'])
  expect(marked('hasCase')).toEqual(['由案例'])
})

test('a page that is shown again sees which casts have changed, and which have a case by now', () => {
  const known = new Map()
  const look = () => readRecordRows('all', known).map(({ title, hasCase }) => [title, hasCase])
  safeSet('meihuaHistory', [{ id: 1, matter: '问财' }])
  safeSet('liurenRecords', [{ id: 2, matter: '问病' }])
  expect(look()).toEqual(
    expect.arrayContaining([
      ['问财', false],
      ['问病', false],
    ]),
  )
  safeSet('meihuaHistory', [{ id: 1, matter: '问货款' }])
  safeSet('liurenCaseList', [{ id: 9, historyRecordId: 2 }])
  expect(look()).toEqual(
    expect.arrayContaining([
      ['问货款', false],
      ['问病', true],
    ]),
  )
})

test('casts from before the login are listed as soon as their user has claimed them', () => {
  const known = new Map()
  const titles = () => readRecordRows('all', known).map(({ title }) => title)
  safeSet('meihuaHistory', [{ id: 1, matter: '问财' }], { account: 'guest' })
  expect(titles()).toEqual([])
  expect(claimLocalData()).toMatchObject({ success: true })
  expect(titles()).toEqual(['问财'])
})

test('of two casts with one id, and of those without any, only the meant one is deleted', () => {
  const casts = [{ id: 1, matter: '甲' }, { id: 1, matter: '乙' }, { matter: '丙' }, { matter: '丁' }]
  safeSet('meihuaHistory', casts)
  for (const title of ['乙', '丙']) removeRecordRow(readRecordRows().find((row) => row.title === title)!)
  expect(safeGet('meihuaHistory')).toEqual([casts[0], casts[3]])
})

test('cases without a word aren’t listed, and a reminder counts for its own tool', () => {
  safeSet('liuyaoCaseList', [{ id: 1, matter: '问财' }, { id: 2 }])
  safeSet('baziCaseList', [{ id: 1, judgment: '身弱' }])
  safeSet('case_reminders', [{ caseId: 1, caseType: 'liuyao' }])
  const rows = readCaseRows().map(({ title, text, hasReminder }) => [title, text, hasReminder])
  expect(rows).toEqual([
    ['问财', '六爻', true],
    ['未命名', '四柱八字 · 断：身弱', false],
  ])
})

test('a quick reading tells what was asked, and is found by it', () => {
  const cast = { id: 2, type: '巧连神数-问话', text: '江上月明', dizhi: '今年生意能否好转' }
  safeSet('divination_history', [cast, { id: 1, type: '玉洞金书-求财', text: '可得', dizhi: '子' }])
  safeSet('minggongHistory', [{ id: 3, result: '巳', matter: '面试', dateStr: '2024年3月5日 08:05' }])
  expect(readRecordRows().map(({ info }) => info)).toEqual([
    '今年生意能否好转 · 江上月明',
    '可得',
    '面试 · 2024年3月5日 08:05',
  ])
  const found = (search: string) => searchRows(readRecordRows(), search).length
  expect([found('生意'), found('婚姻')]).toEqual([1, 0])
})

test('casts and cases are found by their day, a birth and a hexagram, and a case says why', () => {
  const birth = { name: '何 伟', birthTime: '1990-05-06 08:30', createTime: '2024-09-25 14:30' }
  safeSet('baziHistory', [{ id: 1, ...birth }])
  safeSet('meihuaHistory', [{ id: 2, matter: '面试', guaName: '离坎', createTime: '2024-11-25 09:00' }])
  const found = (search: string) => searchRows(readRecordRows(), search).map(({ title }) => title)
  for (const search of ['9月25日', '2024-9', '1990年5月6日', '何伟']) expect(found(search)).toEqual(['何 伟'])
  for (const search of ['未济', '11/25', '2024年11月']) expect(found(search)).toEqual(['面试'])
  expect(readRecordRows()[1]).toMatchObject({ time: '2024年9月25日', clock: '14:30' })

  const feedback = '等了两个月都没有消息，十月底对方忽然来电，签了约'
  safeSet('baziCaseList', [
    { id: 3, matter: '合作', judgment: '可成', feedback, createTime: '2024/9/25 9:7' },
  ])
  const [row, ...others] = searchRows(readCaseRows(), '来电')
  expect([caseLine(row!, '来电'), others]).toEqual(['反馈：…，十月底对方忽然来电，签了约', []])
  expect(caseLine(row!, '')).toBe('四柱八字 · 断：可成')
  expect(searchRows(readCaseRows(), '9月25日')).toHaveLength(1)
})

test('a row has its moments in one spelling, and none that only repeats when it was cast', () => {
  const made = new Date(2024, 2, 5, 8, 5).getTime()
  const lines = [
    ['2024年3月5日 8时', ''],
    ['2024-03-05 08:05', ''],
    ['2024-03-05 10:05', '2024年3月5日 10:05'],
    ['1990年5月6日 08时30分', '1990年5月6日 08:30'],
    ['乾为天 · 2024/3/5 08:05:33', '乾为天'],
    ['农历1990年四月十二', '农历1990年四月十二'],
  ] as const
  expect(lines.map(([kept]) => lineOf(kept, made))).toEqual(lines.map(([, shown]) => shown))
})

test('one word tells a life from an hour, one plate from the other, and a company’s names from a child’s', () => {
  const kept: Record<string, object[]> = {
    qimenHistory: [{ panMode: '命盘' }, { panMode: '时盘' }],
    qimenChuantongHistory: [{ panType: 'feipan' }, { panType: 'zhuanpan' }],
    maoshanQimenHistory: [{ panType: 'zhuanpan', schoolType: 'maoshan' }],
    qumingHistory: [{ categoryLabel: '公司' }],
  }
  for (const [key, records] of Object.entries(kept)) safeSet(key, records)
  const marks = readRecordRows().map(({ entry, marks }) => [entry.type, ...marks].join())
  expect(marks.sort()).toEqual(
    ['qimen', 'qimen,命盘', 'qimenChuantong,转盘', 'qimenChuantong,飞盘', 'maoshan', 'quming,公司'].sort(),
  )
})
