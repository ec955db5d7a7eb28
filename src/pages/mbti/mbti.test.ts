import { expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { fetchProfileMbtiType } from '@/stores/mbti-type'
import { clearMbtiDraft, saveMbtiDraft } from '@/utils/methods/mbti-drafts'
import { saveMbtiRecord } from '@/utils/methods/mbti-records'
import { captureSession } from '@/utils/storage/safe-storage'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import Mbti from './mbti.vue'

test('a test that never reached the account counts all the same, and is sent again', async () => {
  openDeviceAt('http://localhost', memoryStorage())
  signInAs(1)
  vi.spyOn(pages, 'prepare').mockImplementation(() => {})
  const sent: string[] = []
  const profile = { mbti_type: 'ENFP', mbti_updated_at: 1_700_000_000_000 }
  let isServerDown = false
  useFake(
    http,
    scriptedHttp(async ({ method, url, body }) => {
      const { mbtiType } = (body ?? {}) as { mbtiType?: string }
      if (method === 'PUT') sent.push(`${new URL(url).pathname} ${mbtiType}`)
      else if (isServerDown) return { status: 502, body: '' }
      return { body: { code: 0, data: profile } }
    }),
  )
  const score = (mbtiType: string) => ({ mbtiType, profile: { name: '' }, counts: {} }) as never
  const subject = { name: '小王', role: '朋友', isSelf: false, memberId: '7' }
  saveMbtiRecord(score('ISTP'), subject)
  saveMbtiRecord(score('ESFJ'), subject)
  saveMbtiRecord(score('INTJ'), { name: '本人', role: '', isSelf: true, memberId: null })
  const { vm, run } = openPage<InstanceType<typeof Mbti>>(Mbti)
  const both = ['/api/group/members/7 ESFJ', '/api/user/mbti INTJ']
  await vi.waitFor(() => expect(sent.toSorted()).toEqual(both))
  expect(vm.selfType).toBe('INTJ')

  // Chosen on another phone since.
  Object.assign(profile, { mbti_type: 'ENTP', mbti_updated_at: Date.now() + 60_000 })
  run('onShow')
  await vi.waitFor(() => expect(vm.selfType).toBe('ENTP'))

  // Nobody knows then which type is the newer one.
  isServerDown = true
  expect(await fetchProfileMbtiType()).toBeNull()
  expect(sent).toHaveLength(2)
})

test('a test that is scored after its page was left no longer stands among the half-done ones', async () => {
  openDeviceAt('http://localhost', memoryStorage())
  signInAs(1)
  useFake(
    http,
    scriptedHttp(async () => ({ body: { code: 0, data: null } })),
  )
  vi.spyOn(pages, 'prepare').mockImplementation(() => {})
  const subject = { name: '小王', role: '朋友', isSelf: false, memberId: null }
  const questions = [{ q: '出门旅行', a: '早早订好', b: '到了再说' }]
  saveMbtiDraft({ questions, version: '1.J', pageSize: 10, answers: [0], page: 0, subject }, captureSession())
  const { vm } = openPage<InstanceType<typeof Mbti>>(Mbti)
  await vi.waitFor(() => expect(vm.drafts).toHaveLength(1))

  saveMbtiRecord({ mbtiType: 'INTJ', profile: { name: '战略家' }, counts: {} } as never, subject)
  clearMbtiDraft(subject)
  await vi.waitFor(() => expect(vm.drafts).toEqual([]))
  expect(vm.historyList).toHaveLength(1)
})
