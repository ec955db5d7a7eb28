import { expect, test } from 'vitest'
import { shareableData } from './share-content'

test('a share carries the chart, and neither notes nor other people, nor where the user is', () => {
  const chart = { basic: { dayGan: '辛' }, aim: '南', daYun: [{ gan: '庚' }] }
  const page = {
    ...chart,
    rawData: { benGua: '乾', aiChatHistory: ['他会升职吗'] },
    caseForm: { judgment: '私下判断' },
    savedCaseId: 17,
    castKey: 'kwrlv5ke',
    trueSolarInfo: { city: '喀什', longitude: 75.99 },
    liuqinSettings: { record: '1798822160082', useGod: '妻' },
    historyList: ['王大明'],
    mingpanHistoryList: ['李小花'],
    hecanFilteredList: ['赵小满'],
    vsOpponentName: '钱多多',
    liunianData: { name: '孙小明', birth: '1990-01-01' },
    nanMingGanzhi: '甲子',
    nvBirthGanzhi: '乙丑',
    aiResult: '分析',
    showModal: true,
    userInfo: { phone: '13800138000' },
    calendarLoading: false,
    empty: [],
    nothing: null,
  }
  expect(shareableData(page)).toEqual({ ...chart, rawData: { benGua: '乾' } })
})

test('a share stays within its size: an endless field is left out, and the last one that fits is the last', () => {
  // With its two quotes the text has the 30,000 characters that a field may have.
  const long = '盘'.repeat(29_998)
  const fields = Object.fromEntries(Array.from({ length: 8 }, (_, index) => [`part${index}`, long]))
  expect(Object.keys(shareableData({ endless: `${long}盘`, ...fields, last: '' }))).toEqual([
    'part0',
    'part1',
    'part2',
    'part3',
    'part4',
    'part5',
  ])
})
