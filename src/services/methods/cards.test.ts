import { beforeEach, expect, test, vi } from 'vitest'
import { readCardRefs, type CardSpread } from '@contracts/cards'
import { buildRecordReopenUrl } from '@/utils/charts/record-reopen'
import { asSavedRecord } from '@/utils/records/saved-records'
import { historyEntryOfKey } from '@/utils/records/history-registry'
import { getHistoryRecords } from '@/utils/records/history-storage'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { saveReading, type DrawnTarotCard } from './cards'

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
  vi.useFakeTimers({ now: new Date(2027, 0, 1, 12, 30) })
  return () => void vi.useRealTimers()
})

const spread: Pick<CardSpread, 'id' | 'name'> = { id: 'single', name: '单张指引' }

const star: DrawnTarotCard = {
  id: 'star',
  key: 'star',
  name: '星星',
  englishName: 'The Star',
  arcana: 'major',
  suit: '',
  keywords: ['希望'],
  image: '/static/images/tarot/star.svg',
  isReversed: true,
  position: { name: '指引', description: '这件事的关键' },
}

test('each draw is a record of its own, however many and however alike', () => {
  for (let count = 0; count < 60; count++) saveReading('tarot', { spread, cards: [star] }, '')
  const records = getHistoryRecords('tarotHistory')
  expect(new Set(records.map(({ id }) => id)).size).toBe(60)
  expect(records[0]).toMatchObject({
    createTime: '2027-01-01 12:30',
    timestamp: Date.now(),
    spreadId: 'single',
  })
})

test('a draw opens with its cards as they lay, and with its record', () => {
  const record = saveReading('tarot', { spread, cards: [star] }, '50% & 更多？')
  const query = new URLSearchParams(
    buildRecordReopenUrl(asSavedRecord(historyEntryOfKey('tarotHistory')!, record))!.split('?')[1],
  )
  expect(query.get('question')).toBe('50% & 更多？')
  expect(query.get('historyRecordId')).toBe(String(record.id))
  expect(readCardRefs(query.get('cards'), 'tarot')).toEqual([
    { id: 'star', isReversed: true, positionName: '指引', positionDesc: '这件事的关键' },
  ])
})

test.each([
  ['nonsense', 'not json', 0],
  ['no list', '{"id":"star"}', 0],
  ['a card of another deck among others', '[{"id":"rider"},null,{"id":"star"},7]', 1],
])('an address with %s breaks nothing', (_name, cards, count) => {
  expect(readCardRefs(cards, 'tarot')).toHaveLength(count)
})
