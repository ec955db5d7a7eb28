import { beforeEach, expect, test } from 'vitest'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { dropDraft, findDraft, keepDraft } from './drafts'

const key = 'caseSaveDraft:qimenCaseList:new'
const draft = (chart: string, matter: string) => ({ chart, form: { matter }, reminderDisplay: '' })
const matterOf = (chart: string, account = '1') =>
  findDraft<{ matter: string }>(key, chart, account)?.form.matter

beforeEach(() => {
  openDeviceAt('http://localhost')
  signInAs(1)
})

test('each chart has its own words, and those of a saved case don’t return', () => {
  for (const [chart, matter] of [
    ['甲', '求财'],
    ['乙', '问病'],
    ['甲', '求财，两个月内'],
  ])
    keepDraft(key, draft(chart!, matter!), '1')
  expect([matterOf('甲'), matterOf('乙'), matterOf('甲', '2')]).toEqual(['求财，两个月内', '问病', undefined])
  dropDraft(key, '甲', '1')
  expect([matterOf('甲'), matterOf('乙')]).toEqual([undefined, '问病'])
  dropDraft(key, '乙', '1')
  expect(matterOf('乙')).toBeUndefined()
})
