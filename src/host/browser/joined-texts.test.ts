import { expect, test } from 'vitest'
import { ownChanges } from '../own-changes'
import { joinTexts } from './joined-texts'

const line = (content: string) => ({ role: 'user', content })

test.each<[name: string, base: unknown, theirs: unknown, mine: unknown, joined: unknown]>([
  [
    'lines of one chat',
    [{ id: 1, chat: [line('a')] }],
    [{ id: 1, chat: [line('a'), line('b')] }],
    [{ id: 1, chat: [line('a'), line('c')] }],
    [{ id: 1, chat: [line('a'), line('b'), line('c')] }],
  ],
  [
    'one field each, and one that was emptied while the other wrote in it',
    [{ id: 1, matter: 'a', feedback: '', name: 'x' }],
    [{ id: 1, matter: 'b', feedback: '', name: 'y' }],
    [{ id: 1, matter: 'a', feedback: 'c', name: '' }],
    [{ id: 1, matter: 'b', feedback: 'c', name: 'y' }],
  ],
  [
    'up to where each has fetched, and what one of them deleted',
    { cursor: 3, deleted: ['1', '2'] },
    { cursor: 9, deleted: ['2'] },
    { cursor: 7, deleted: ['1', '2', '3'] },
    { cursor: 7, deleted: ['2', '3'] },
  ],
  [
    'two changes of one note on their way to the server',
    { pending: [] },
    { pending: [{ mutationId: 'm1', id: 'n' }] },
    { pending: [{ mutationId: 'm2', id: 'n' }] },
    {
      pending: [
        { mutationId: 'm1', id: 'n' },
        { mutationId: 'm2', id: 'n' },
      ],
    },
  ],
  [
    'a note that one pinned while the other wrote on it, before the server had it',
    [{ id: 'n', version: 0, pending: true, content: 'a', pinned: false }],
    [{ id: 'n', version: 0, pending: true, content: 'a', pinned: true }],
    [{ id: 'n', version: 0, pending: true, content: 'b', pinned: false }],
    [{ id: 'n', version: 0, pending: true, content: 'b', pinned: true }],
  ],
  [
    'a cast that has another id since, of which one of them has heard',
    [{ id: '1_a', matter: 'a', time: 7 }],
    [{ id: 1, matter: 'a', time: 7 }],
    [{ id: '1_a', matter: 'b', time: 7 }],
    [{ id: 1, matter: 'b', time: 7 }],
  ],
  [
    'what a full disk had of neither: one made a cast, and the other got it from the server',
    [],
    [{ id: 7, matter: 'a', time: 7 }],
    [{ id: '7_a', matter: 'a', time: 7 }],
    [{ id: 7, matter: 'a', time: 7 }],
  ],
  [
    'the text of one note',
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
])('two tabs changed %s', (_name, base, theirs, mine, joined) => {
  ownChanges.add('m2')
  const [one, two, three] = [base, theirs, mine].map((value) => JSON.stringify(value))
  expect(JSON.parse(joinTexts(one, two, three)!)).toEqual(joined)
})
