import { expect, test } from 'vitest'
import { getNote, listLiveNotes, saveNote } from '@/utils/notes/notes-store'
import { bumpAccountEpoch, safeRemove, safeSet } from '@/utils/storage/safe-storage'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { keepTyped, recoverTyped } from './typed-text'

const contents = () => listLiveNotes().map(({ content }) => content)

test('what somebody types on after his login has ended waits for him, also when his accounts are joined meanwhile', () => {
  openDeviceAt('http://localhost')
  signInAs(1)
  const { id } = saveNote({ content: '梦见白马' })!
  const typeOn = (content: string) => keepTyped({ id, content, account: '1', expectedContent: '梦见白马' })
  safeRemove('access_token')
  bumpAccountEpoch()
  typeOn('梦见白马，渡河')
  recoverTyped()
  expect(contents()).toEqual([])

  signInAs(1)
  recoverTyped()
  expect(getNote(id)?.content).toBe('梦见白马，渡河')

  typeOn('梦见白马，渡河而去')
  signInAs(2)
  safeSet('joined_accounts', { 1: [] })
  recoverTyped()
  // The app ended before it could clear the text away.
  typeOn('梦见白马，渡河而去')
  recoverTyped()
  expect(contents()).toEqual(['梦见白马，渡河而去'])
})
