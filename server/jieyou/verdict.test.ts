// @vitest-environment node
import { expect, test } from 'vitest'
import { castCharts } from './charts'
import { judgeTogether } from './verdict'

const chart = (grade: number | undefined, at: number) => ({
  key: `${at}`,
  name: `盘${at}`,
  ok: true,
  brief: '',
  reason: `理由${at}`,
  ...(grade === undefined ? {} : { grade }),
})

test.each([
  ['钥匙找得到吗', [0, 1, 0, -1, 2, 0], '六盘里两盘说找得回来，一盘说难找回，三盘持平', '盘4：理由4'],
  // As clear as each other: the side with more charts speaks.
  ['钥匙找得到吗', [2, -2, -1, 0], '四盘里一盘说找得回来，两盘说难找回，一盘持平', '盘1：理由1'],
  ['明天会下雨吗', [-1, -2], '两盘都说有雨', '盘1：理由1'],
  ['他是不是出轨了', [1, 0], '两盘里一盘说感情还稳，一盘持平', '盘0：理由0'],
  ['孩子走丢了怎么办', [0, 0, 0], '先报警，别等。三盘都持平', '盘0：理由0'],
  ['钥匙找得到吗', [undefined, undefined], '', ''],
])('%s, with the grades %j', (question, grades, verdict, reason) => {
  expect(judgeTogether(question, grades.map(chart))).toMatchObject({ verdict, reason })
})

test('each of the six charts has a grade and a reason that its tag does not say already', () => {
  const moment = { year: 2027, month: 1, day: 31, hour: 9, minute: 5, second: 0 }
  const { briefs } = castCharts({ moment, question: '我的钥匙还找得回来吗', isMale: true })
  const judged = judgeTogether('我的钥匙还找得回来吗', briefs)
  expect(judged.briefs.map(({ verdict }) => verdict)).toHaveLength(6)
  for (const { verdict, reason } of judged.briefs) {
    expect(['找得回来', '难找回', '持平']).toContain(verdict)
    expect(reason).toBeTruthy()
    expect(reason).not.toContain(verdict)
  }
})
