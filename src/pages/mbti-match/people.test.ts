import { beforeEach, expect, test, vi } from 'vitest'
import { compute } from '../../../server/compute/mbti.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { getMbtiMatchRecords } from '@/utils/methods/mbti-records'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import { openPage } from '../../../tests/support/open-page'
import { picked } from '../../../tests/support/picked'
import MbtiMatch from './mbti-match.vue'
import { testedPeople } from './people'

const sent: string[] = []

beforeEach(() => {
  sent.length = 0
  openDeviceAt('http://localhost', memoryStorage())
  signInAs(1)
  useFake(feedback, { toast: () => {} })
  useFake(
    http,
    scriptedHttp(async ({ method, url, body }) => {
      if (method === 'PUT') sent.push(`${new URL(url).pathname} ${(body as { mbtiType: string }).mbtiType}`)
      return url.endsWith('/compute/mbti')
        ? { body: { success: true, data: await compute(body as never, {} as never) } }
        : { body: { code: 0, data: null } }
    }),
  )
  vi.spyOn(pages, 'prepare').mockImplementation(() => {})
})

const picks = [
  ['a type that is only tried leaves a tested one alone', { role: '朋友', mbtiType: 'INTJ' }, []],
  [
    'a member without a type keeps the chosen one',
    { role: '朋友', mbtiType: '' },
    ['/api/group/members/7 ENFP'],
  ],
  ['the user’s own choice reaches his profile', { role: 'self', mbtiType: '' }, ['/api/user/mbti ENFP']],
] as const

for (const [name, member, expected] of picks)
  test(name, async () => {
    const { vm } = openPage<InstanceType<typeof MbtiMatch>>(MbtiMatch)
    vm.pickerIndex = 1
    vm.onMemberSelected(picked({ id: 7, name: '小王', ...member }))
    vm.sheetIndex = 1
    vm.pickType('ENFP')
    expect(vm.people[1]!.type).toBe('ENFP')
    await vi.waitFor(() => expect(sent).toEqual(expected))
  })

test('each person is offered once, by the newest test', () => {
  const record = (name: string, role: string, mbtiType: string) =>
    ({ name, role, mbtiType, isSelf: name === '本人' }) as never
  const records = [
    record('小王', '朋友', 'INTJ'),
    record('本人', '', 'ENFP'),
    record('小王', '朋友', 'ISTP'),
    record('小王', '同事', 'ESFJ'),
    record('老张', '', '?'),
    record('老张', '', 'ESFJ'),
  ]
  expect(testedPeople(records)).toEqual([records[0], records[1], records[3]])
})

test('a friend whose report leads here isn’t taken for the user', () => {
  const labelFor = (nameA: string) =>
    openPage<InstanceType<typeof MbtiMatch>>(MbtiMatch, {
      a: 'INTJ',
      nameA: encodeURIComponent(nameA),
    }).vm.labelOf(0)
  expect([labelFor('本人'), labelFor('小王')]).toEqual(['我', '成员 1'])
})

test('a comparison that is loaded anew keeps its record', async () => {
  vi.spyOn(pages, 'scrollTo').mockImplementation(() => {})
  vi.spyOn(pages, 'of').mockReturnValue(undefined)
  const idsAfter = async (b: string) => {
    const { vm } = openPage<InstanceType<typeof MbtiMatch>>(MbtiMatch, { a: 'INTJ', b })
    await vi.waitFor(() => expect(vm.pair && vm.historyRecordId).toBeTruthy())
    return getMbtiMatchRecords().map(({ id }) => String(id))
  }
  const first = await idsAfter('ENFP')
  expect(await idsAfter('ENFP')).toEqual(first)
  expect(await idsAfter('ISTP')).toHaveLength(2)
})

test('with another type chosen the two can be compared again, and a group finds all its people again', async () => {
  vi.spyOn(pages, 'scrollTo').mockImplementation(() => {})
  const { vm } = openPage<InstanceType<typeof MbtiMatch>>(MbtiMatch)
  vm.switchMode('group')
  for (const [at, type] of ['INTJ', 'ENFP', 'ISTP'].entries()) vm.people[at]!.type = type
  vm.switchMode('two')
  await vm.run()
  expect([vm.members.length, vm.isOutdated]).toEqual([2, false])
  vm.people[1]!.type = 'ESFJ'
  expect([vm.members[1]!.type, vm.isOutdated]).toEqual(['ENFP', true])
  vm.switchMode('group')
  expect(vm.people.map(({ type }) => type)).toEqual(['INTJ', 'ESFJ', 'ISTP'])
})
