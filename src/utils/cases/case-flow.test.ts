import { beforeEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { events } from '@/host/events'
import { feedback } from '@/host/feedback'
import { pages, type OpenPage } from '@/host/pages'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { matchSavedCaseAndChat, resolveMergedCaseId, startCaseSave, type CaseSaveRequest } from './case-flow'
import { caseEntryOfKey, type CaseKey } from './case-registry'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'

const toast = vi.fn()

const words = { matter: '问财', judgment: '可成', feedback: '' }

const request = (
  storageKey: CaseKey,
  baseData: object,
  more: Partial<CaseSaveRequest> = {},
): CaseSaveRequest => ({
  tool: caseEntryOfKey(storageKey)!.type,
  typeName: '',
  storageKey,
  baseData: { ...baseData },
  ...more,
})

/** What the case-save page finds. */
const handedOver = () => safeGet<CaseSaveRequest & { requestId: string }>('pendingCaseSave')!

const showPage = (options: Record<string, string>, data = {}) =>
  vi.spyOn(pages, 'top').mockReturnValue({ options, vm: { $data: data } } as unknown as OpenPage)

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  toast.mockClear()
  useFake(feedback, { toast })
  vi.spyOn(pages, 'open')
    .mockClear()
    .mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  showPage({})
})

const liuyao = { dateStr: '2024年3月5日', benGuaName: '乾为天', hourGanZhi: '甲子' }
const bazi = { timestamp: 631152000000, name: '王女士', gender: 1 }
const jinkue = { timestamp: 1709600000000, dateStr: '2024年3月5日', difen: '子' }
const tarot = {
  dateStr: '2024年3月5日 9时7分',
  spreadId: 'three',
  cards: [{ name: '愚者', isReversed: false }],
}

test.each<[what: string, key: CaseKey, stored: object, shown: object, isFound: boolean]>([
  ['the same chart', 'liuyaoCaseList', liuyao, liuyao, true],
  ['another hexagram of the same day', 'liuyaoCaseList', liuyao, { ...liuyao, benGuaName: '坤为地' }, false],
  ['another client born in the same minute', 'baziCaseList', bazi, { ...bazi, name: '李先生' }, false],
  ['the same moment with another branch', 'jinkueCaseList', jinkue, { ...jinkue, difen: '丑' }, false],
  [
    'other cards drawn in the same minute',
    'tarotCaseList',
    tarot,
    { ...tarot, cards: [{ name: '愚者', isReversed: true }] },
    false,
  ],
  [
    'a chart that has only its kind in common',
    'liuyaoCaseList',
    { type: 'liuyao_case' },
    { type: 'liuyao_case' },
    false,
  ],
])('saving edits an existing case only for the same chart: %s', (_, key, stored, shown, isFound) => {
  safeSet(key, [{ ...stored, ...words, id: 7 }])
  startCaseSave(request(key, shown, { caseDraft: { matter: '问病' } }))
  expect(handedOver()).toMatchObject(
    isFound
      ? { savedCaseId: 7, caseDraft: words }
      : { savedCaseId: null, caseDraft: { matter: '问病', judgment: '' } },
  )
})

test('a page that knows its case by id alone brings back the words that were saved', () => {
  safeSet('liuyaoCaseList', [{ ...liuyao, ...words, id: 7 }])
  startCaseSave(request('liuyaoCaseList', liuyao, { savedCaseId: 7, caseDraft: { matter: '问财' } }))
  expect(handedOver()).toMatchObject({ savedCaseId: 7, caseDraft: words })
})

const nine = { year: 2024, month: 3, day: 5, hour: 9, minute: 0 }
const fromRecord = { historyStorageKey: 'liurenRecords', historyRecordId: '70' }

test('a chart opened from a record finds that record’s case, until the page steps on to another hour', () => {
  safeSet('liurenRecords', [{ id: 70, params: 'year=2024&month=3&day=5&hour=9' }])
  safeSet('liurenCaseList', [{ ...nine, ...words, id: 7, historyRecordId: 70 }])
  showPage(fromRecord)
  startCaseSave(request('liurenCaseList', { ...nine, dateStr: 'now worded otherwise' }))
  expect(handedOver()).toMatchObject({ savedCaseId: 7, baseData: { historyRecordId: '70' } })
  const eleven = request('liurenCaseList', { ...nine, hour: 11 }, { savedCaseId: 7, caseDraft: words })
  startCaseSave(eleven)
  expect(handedOver()).toMatchObject({ savedCaseId: null, caseDraft: { matter: '问财', judgment: '' } })
  expect(handedOver().baseData.historyRecordId).toBeUndefined()
})

test('a client whose cast was deleted has his case again when he is cast anew, and nobody else has it', () => {
  safeSet('baziCaseList', [{ ...bazi, ...words, id: 7, historyRecordId: 70 }])
  const savedFor = (casts: number[], client: object) => {
    safeSet(
      'baziHistory',
      casts.map((id) => ({ id })),
    )
    startCaseSave(request('baziCaseList', { ...client, historyRecordId: 71 }))
    return handedOver().savedCaseId
  }
  expect(savedFor([71], bazi)).toBe(7)
  expect(savedFor([71], { ...bazi, name: '李先生' })).toBeNull()
  expect(savedFor([70, 71], bazi)).toBeNull()
})

test('a record of another tool is never linked', () => {
  showPage({}, fromRecord)
  startCaseSave(request('meihuaCaseList', { timestamp: 5 }))
  expect(handedOver().baseData.historyRecordId).toBeUndefined()
})

test('a page that casts anew under an old address makes a new case', () => {
  safeSet('haoma_history', [{ id: 70, phoneNo: '13800000000' }])
  safeSet('haomaCaseList', [{ ...words, id: 7, historyRecordId: 70, phoneNo: '13800000000' }])
  showPage({ historyStorageKey: 'haoma_history', historyRecordId: '70' })
  startCaseSave(request('haomaCaseList', { phoneNo: '13911111111' }))
  expect(handedOver()).toMatchObject({ savedCaseId: null })
  expect(handedOver().baseData.historyRecordId).toBeUndefined()
})

test('only the save of its own request tells a page its case', () => {
  const heard = { a: vi.fn(), b: vi.fn() }
  startCaseSave(request('meihuaCaseList', { timestamp: 1 }), heard.a)
  const { requestId } = handedOver()
  events.emit('case-flow:saved', { storageKey: 'meihuaCaseList', id: 1, requestId })
  startCaseSave(request('meihuaCaseList', { timestamp: 2 }), heard.b)
  // The server's answer to the first save comes late.
  events.emit('case-flow:saved', { storageKey: 'meihuaCaseList', id: 42, previousId: 1 })
  events.emit('case-flow:saved', { storageKey: 'meihuaCaseList', id: 1, requestId })
  expect([heard.a, heard.b].map(({ mock }) => mock.calls)).toEqual([[[1]], []])
  const second = handedOver().requestId
  signInAs(2)
  events.emit('case-flow:saved', { storageKey: 'meihuaCaseList', id: 2, requestId: second })
  expect(heard.b).not.toHaveBeenCalled()
})

test('nothing opens, and the user hears why, when the chart can’t be handed over', () => {
  startCaseSave(request('meihuaCaseList', { palaces: 'x'.repeat(512_000) }))
  expect(pages.open).not.toHaveBeenCalled()
  expect(toast).toHaveBeenCalledOnce()
})

test('a renumbered case is found under its old id, unless that could mean two', () => {
  const moved = (newId: string) => ({ kind: 'case', type: 'qimen', oldId: '5', newId })
  safeSet('qimenCaseList', [{ id: 42 }, { id: 43 }])
  safeSet('record_source_mappings_v2', {
    9: [moved('42')],
    8: [moved('99'), { ...moved('43'), type: 'bazi' }],
  })
  expect(resolveMergedCaseId('qimenCaseList', 'qimen', 5)).toBe(42)
  safeSet('record_source_mappings_v2', { 9: [moved('42')], 8: [moved('43')] })
  expect(resolveMergedCaseId('qimenCaseList', 'qimen', 5)).toBe(5)
})

test('a chat that is kept by its moment belongs to a record only when no other record has that moment', () => {
  const record = { ...nine, id: 1 }
  const chats = { '2024-3-5-9-0': { history: ['x'] } }
  const cases = [{ ...nine, id: 7 }]
  const match = (history: object[]) => matchSavedCaseAndChat(record, history as [], cases, chats)
  expect(match([record])).toEqual({ savedCase: cases[0], savedChat: chats['2024-3-5-9-0'] })
  expect(match([record, { ...nine, id: 2 }])).toEqual({ savedCase: null, savedChat: null })
  const other = { ...record, _accountMergeOrigin: { sourceUserId: '9', oldId: '1' } }
  expect(matchSavedCaseAndChat(other, [other], cases, chats)).toEqual({ savedCase: null, savedChat: null })
})
