import { beforeEach, expect, test, vi } from 'vitest'
import { compute as calendar } from '../../../server/compute/calendar.ts'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { storage } from '@/host/storage'
import { getHistoryRecords } from '@/utils/records/history-storage'
import { dadingshuAnswer } from '../../../tests/support/no-rule-answers.ts'
import { openPage } from '../../../tests/support/open-page'
import { picked } from '../../../tests/support/picked'
import DadingshuResultPage from '../dadingshu-result/dadingshu-result.vue'
import DadingshuPage from './dadingshu.vue'

let answer: ScriptedAnswer
const records = () => getHistoryRecords('dadingshu_history')

beforeEach(() => {
  useFake(storage, memoryStorage())
  useFake(feedback, { toast: () => {}, hideLoading: () => {} })
  useFake(
    http,
    scriptedHttp(async ({ url, body }) =>
      url.endsWith('/dadingshu-compute')
        ? answer
        : { body: { success: true, data: await calendar(body as never, {} as never) } },
    ),
  )
  vi.spyOn(pages, 'open')
    .mockReset()
    .mockImplementation(() => {})
})

const open = (query: Record<string, string>) =>
  openPage<InstanceType<typeof DadingshuResultPage>>(DadingshuResultPage, query).wrapper

test('a birth is kept once for each person, in standard time as in his other charts, and only with a chart', async () => {
  answer = { status: 400, body: { code: 400, msg: '暂未开放' } }
  const { vm } = openPage<InstanceType<typeof DadingshuPage>>(DadingshuPage)
  const birth = { birthYear: 1988, birthMonth: 7, birthDay: 2, birthHour: 9, birthMinute: 30 }
  for (const name of ['林女士', '林女士', '双胞胎妹妹']) {
    vm.onMemberSelected(picked({ ...birth, name }))
    await vm.startPaipan()
    const address = () => vi.mocked(pages.open).mock.lastCall![0].split('?')[1]!
    const openCast = () =>
      open(
        Object.fromEntries(
          address()
            .split('&')
            .map((each) => each.split('=')),
        ),
      )
    if (name === '林女士' && !records().length) {
      const refused = openCast()
      await vi.waitFor(() => expect(refused.text()).toContain('暂未开放'))
      expect(records()).toEqual([])
      answer = { body: { code: 0, data: dadingshuAnswer } }
    }
    const shown = openCast()
    await vi.waitFor(() => expect(shown.text()).toContain('因年柱见庚'))
  }
  // The clocks of that summer were an hour ahead; a person's own clock is put back.
  const common = { gender: '女', birthTime: '1988-07-02 08:30' }
  expect(records()).toMatchObject([
    { subject: '双胞胎妹妹', ...common },
    { subject: '林女士', ...common },
  ])
})

test('a refusal stands in the server’s words without a retry, a failure can be repaired', async () => {
  const refusal = '大定数算法完善中，暂未开放'
  answer = { status: 400, body: { code: 400, msg: refusal } }
  const refused = open({ birthTime: '1988-07-02%2009%3A30' })
  await vi.waitFor(() => expect(refused.text()).toContain(refusal))
  expect(refused.findAll('button').map((button) => button.text())).toEqual(['返回'])

  answer = { body: { code: 0, data: {} } }
  const failed = open({ birthTime: '1988-07-02%2009%3A30' })
  await vi.waitFor(() => expect(failed.text()).toContain('排盘失败'))
  answer = { body: { code: 0, data: dadingshuAnswer } }
  await failed.get('button').trigger('click')
  await vi.waitFor(() => expect(failed.text()).toContain('因年柱见庚'))
  // The whole text stands only where there are no clauses.
  expect(failed.text()).not.toContain('不该出现')
})
