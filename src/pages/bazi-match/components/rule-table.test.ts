import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { readHehunResult } from '@contracts/bazi/match'
import type { Relation } from '@contracts/relation'
import type { Call } from '../../../../server/frame/call.ts'
import { compute } from '../../../../server/compute/hehun.ts'
import RuleTable from './rule-table.vue'

const pillars = (text: string) =>
  Object.fromEntries(
    ['yearGan', 'yearZhi', 'monthGan', 'monthZhi', 'dayGan', 'dayZhi', 'timeGan', 'timeZhi'].map(
      (name, at) => [name, text[at]],
    ),
  )
const one = { ...pillars('丙寅甲午甲子甲子'), year: 1986, month: 6, day: 15, hour: 0, minute: 30 }
const other = { ...pillars('戊辰乙卯癸未丙辰'), year: 1988, month: 3, day: 15, hour: 8, minute: 30 }

test.each<[string, Relation, genderB: number, title: string]>([
  ['husband and wife', 'couple', 2, '合婚结果'],
  ['two men in love', 'couple', 1, '配对结果'],
  ['partners in business', 'work', 2, '搭档结果'],
  ['friends', 'friend', 2, '配对结果'],
])('%s find their grade among those that are explained', (_name, relation, genderB, title) => {
  const answer = compute({ baziA: one, baziB: other, genderA: 1, genderB, relation }, {} as Call)
  const result = readHehunResult(answer)
  const text = mount(RuleTable, { props: { result } }).text()
  expect(text).toContain(title)
  expect(text).toContain(result.level)
})
