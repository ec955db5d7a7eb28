import { expect, test } from 'vitest'
import { joinTexts } from '@/host/joins'
import { ownChanges } from '@/host/own-changes'
import { physicalStorageKey } from './safe-storage'

const line = (content: string) => ({ role: 'user', content })

test.each<[name: string, key: string, base: unknown, theirs: unknown, mine: unknown, joined: unknown]>([
  [
    'one chat, in which somebody asks for more twice',
    'baziHistory',
    [{ id: 1, aiChatHistory: [line('a'), line('more')] }],
    [{ id: 1, aiChatHistory: [line('a'), line('more'), line('b'), line('more')] }],
    [{ id: 1, aiChatHistory: [line('a'), line('more'), line('c')] }],
    [{ id: 1, aiChatHistory: [line('a'), line('more'), line('b'), line('more'), line('c')] }],
  ],
  [
    'one field each, and one that was emptied while the other wrote in it',
    'qimenCaseList',
    [{ id: 1, matter: 'a', feedback: '', name: 'x' }],
    [{ id: 1, matter: 'b', feedback: '', name: 'y' }],
    [{ id: 1, matter: 'a', feedback: 'c', name: '' }],
    [{ id: 1, matter: 'b', feedback: 'c', name: 'y' }],
  ],
  [
    'up to where each has fetched, and what one of them deleted',
    'record_sync_state',
    { revision: 3, records: { bazi: { 1: ['a', 3], 2: ['b', 3] } } },
    { revision: 9, records: { bazi: { 2: ['b', 3] } } },
    { revision: 7, records: { bazi: { 1: ['a', 3], 2: ['c', 7], 3: ['d', 7] } } },
    { revision: 7, records: { bazi: { 2: ['c', 7], 3: ['d', 7] } } },
  ],
  [
    'what waits to be deleted on the server',
    'open_record_deletions',
    { bazi: ['1', '2'] },
    { bazi: ['2'] },
    { bazi: ['1', '2', '3'], liuyao: ['4'] },
    { bazi: ['2', '3'], liuyao: ['4'] },
  ],
  [
    'the casts behind their result pages: nobody’s day is made of two',
    'liuyao_last_result_payload',
    { year: 2026, month: 12, day: 31, lines: ['7', '8'] },
    { year: 2027, month: 1, day: 20, lines: ['7', '9'] },
    { year: 2026, month: 12, day: 3, lines: ['6', '8'] },
    { year: 2026, month: 12, day: 3, lines: ['6', '8'] },
  ],
  [
    'two equal parts of a cast, which are no list of things',
    'meihuaHistory',
    [{ id: 1, lines: ['7', '8'] }],
    [{ id: 1, lines: ['7', '7'] }],
    [{ id: 1, lines: ['9', '9'] }],
    [{ id: 1, lines: ['9', '9'] }],
  ],
  [
    'reminders, of which one was read and another is new',
    'case_reminders',
    [{ id: 'a', isRead: false, event: 'x' }],
    [{ id: 'a', isRead: true, event: 'x' }],
    [
      { id: 'b', isRead: false, event: 'y' },
      { id: 'a', isRead: false, event: 'x' },
    ],
    [
      { id: 'b', isRead: false, event: 'y' },
      { id: 'a', isRead: true, event: 'x' },
    ],
  ],
  [
    'two changes of one note on their way to the server',
    'inspiration_notes_v2_1',
    { notes: [], pending: [] },
    { notes: [], pending: [{ mutationId: 'm1', id: 'n' }] },
    { notes: [], pending: [{ mutationId: 'm2', id: 'n' }] },
    {
      notes: [],
      pending: [
        { mutationId: 'm1', id: 'n' },
        { mutationId: 'm2', id: 'n' },
      ],
    },
  ],
  [
    'a note that one pinned while the other wrote on it, before the server had it',
    'inspiration_notes_v2_1',
    { notes: [{ id: 'n', version: 0, pending: true, content: 'a', pinned: false }] },
    { notes: [{ id: 'n', version: 0, pending: true, content: 'a', pinned: true }] },
    { notes: [{ id: 'n', version: 0, pending: true, content: 'b', pinned: false }] },
    { notes: [{ id: 'n', version: 0, pending: true, content: 'b', pinned: true }] },
  ],
  [
    'a cast that has another id since, of which one of them has heard',
    'dadingshu_history',
    [{ id: '1_a', matter: 'a', time: 7 }],
    [{ id: 1, matter: 'a', time: 7 }],
    [{ id: '1_a', matter: 'b', time: 7 }],
    [{ id: 1, matter: 'b', time: 7 }],
  ],
  [
    'a cast that has another id since, and in which both wrote',
    'dadingshu_history',
    [{ id: '1_a', subject: 'a', matter: 'a' }],
    [
      { id: 2, subject: 'a', matter: 'd' },
      { id: 1, subject: 'a', matter: 'b' },
    ],
    [{ id: '1_a', subject: 'a', matter: 'a', feedback: 'c' }],
    [
      { id: 2, subject: 'a', matter: 'd' },
      { id: 1, subject: 'a', matter: 'b', feedback: 'c' },
    ],
  ],
  [
    'what a full disk had of neither: one made a cast, and the other got it from the server',
    'liurenRecords',
    [],
    [{ id: 7, matter: 'a', time: 7 }],
    [{ id: '7_a', matter: 'a', time: 7 }],
    [{ id: 7, matter: 'a', time: 7 }],
  ],
  [
    'the same, where another phone has cast in that moment',
    'baziHistory',
    [],
    [{ id: 7, matter: 'a', time: 7 }],
    [
      { id: 7, matter: 'b', time: 7 },
      { id: 8, matter: 'a', time: 7 },
    ],
    [
      { id: 7, matter: 'b', time: 7 },
      { id: 8, matter: 'a', time: 7 },
    ],
  ],
  [
    'the text of one note',
    'inspiration_notes_v2_1',
    { notes: [{ id: 'n', version: 3, content: 'a' }], pending: [] },
    {
      notes: [{ id: 'n', version: 3, content: 'b', pending: true }],
      pending: [{ mutationId: 'm1', id: 'n', action: 'save', baseVersion: 3, content: 'b' }],
    },
    {
      notes: [{ id: 'n', version: 3, content: 'c', pending: true }],
      pending: [{ mutationId: 'm2', id: 'n', action: 'save', baseVersion: 3, content: 'c' }],
    },
    {
      notes: [
        {
          id: 'm1',
          version: 0,
          revision: 0,
          aiCount: 0,
          content: 'b',
          pending: true,
          purged: false,
          conflict: true,
        },
        { id: 'n', version: 3, content: 'c', pending: true },
      ],
      pending: [
        { mutationId: 'm1', id: 'n', action: 'save', baseVersion: 3, content: 'b' },
        { mutationId: 'm2', id: 'n', action: 'save', baseVersion: 3, content: 'c' },
        { mutationId: 'm1_copy', id: 'm1', action: 'save', baseVersion: 0, content: 'b' },
      ],
    },
  ],
])('two tabs changed %s', (_name, key, base, theirs, mine, joined) => {
  ownChanges.add('m2')
  const [one, two, three] = [base, theirs, mine].map((value) => JSON.stringify(value))
  expect(JSON.parse(joinTexts(physicalStorageKey(key)!, one, two, three)!)).toEqual(joined)
})
