import { jinkueReading, keshiPosition, type JinkueReading } from '@contracts/jinkue'
import { expect, test } from 'vitest'
import { buildLessonReport, type ReportedLesson } from './lesson-report'
import { mergeReadings } from './merged-reading'
import { mergedConclusionText } from './reading-texts'

const position = (more: object) => keshiPosition({ wuxing: '土', wuxingStatusInner: '旺', ...more })

const lesson: ReportedLesson = {
  matter: '  ',
  dateDisplay: '2018年4月6日 16时00分 (二月廿一)',
  jieqiDisplay: '',
  pillarsText: '戊戌 丙辰 戊辰 庚申',
  yuejiang: '戌 河魁',
  difen: '酉',
  difenModeText: '报数',
  xunshou: '甲子',
  rikong: '戌亥',
  sidaKongwang: '水',
  yongYaoSummary: '',
  motionSummary: '动象： 妻动、财动',
  renyuan: position({ gan: '辛', wuxing: '金' }),
  guishen: position({ gan: '己', zhi: '未', name: '太常', shensha: ['天喜', '丧门'] }),
  jiangshen: position({
    gan: '壬',
    zhi: '戌',
    name: '河魁',
    wuxingStatusOuter: '旺',
    motionTagsArr: ['财动'],
  }),
  difenDisplay: position({ zhi: '酉', wuxing: '金' }),
  jieshuoData: null,
}

const reading = (more: object): JinkueReading =>
  jinkueReading({ source: 'server-practical-duanyu', conclusionText: '主断：事可成。', ...more })

test('a lesson without a reading is reported as far as it goes', () =>
  expect(buildLessonReport(lesson)).toBe(`金口诀排盘导出文本

事项：未填
日期：2018年4月6日 16:00 (二月廿一)
四柱：戊戌 丙辰 戊辰 庚申
月将：戌 河魁
地分：酉（报数）
旬首：甲子
日空：戌亥
四大空亡：水
动象：妻动、财动

【四位课式】
干：辛  金 课内旺
神：己未（太常）  土 课内旺  神煞：天喜、丧门
将：壬戌（河魁）  土 课内旺·课外旺  动象：财动
方：酉  金 课内旺
`))

test.each<[string, object, string[], string[]]>([
  ['a verdict', {}, ['综断：主断：事可成。'], []],
  ['a mere description for a verdict', { conclusionText: '四位俱全' }, [], ['综断']],
  ['the page’s own words for the server’s', { source: 'local' }, [], ['综断']],
  [
    'the answer before all reasons',
    { answer: { verdict: '可以借。', reasons: ['将神生你。'], time: '', marks: [], grade: 2, kind: '求财' } },
    ['【所断】\n可以借。将神生你。\n\n【参考解读'],
    [],
  ],
  [
    'a pattern under its own title alone',
    {
      primaryGejuItems: [{ label: '三合', text: '事有助' }],
      combinedSections: [
        { label: '三合', text: '事有助' },
        { label: '天后临申', text: '血气有损' },
      ],
    },
    ['【主次格局断语】\n三合：事有助', '【断语参考】\n天后临申：血气有损'],
    ['【断语参考】\n三合'],
  ],
  [
    'which of several times counts',
    { yingqiItems: [{ method: '六合', result: '近应巳日', note: '申与巳合' }] },
    ['（下列为各法参考，主应期以铁口直断与综断为准）\n六合：近应巳日（申与巳合）'],
    [],
  ],
])('the report tells %s', (_what, more, told, untold) => {
  const text = buildLessonReport({ ...lesson, jieshuoData: reading(more) })
  for (const words of told) expect(text).toContain(words)
  for (const words of untold) expect(text).not.toContain(words)
})

test.each([
  ['two of five', '本课甲乙而丙丁，事可成', false],
  ['three of five', '本课甲乙而丙丁又戊己，事可成', true],
])('a text of which the conclusion has %s parts', (_name, conclusionText, isSaid) => {
  const text = mergedConclusionText(
    reading({ conclusionText, yongYaoQushiText: '甲乙、丙丁，戊己；庚辛（壬癸）' }),
  )
  expect(!text.includes('用爻：')).toBe(isSaid)
})

test('what the server says of the matter replaces what the lesson alone says, as far as it says anything', () => {
  const base = reading({
    keTi: '重审',
    siweiRelations: [{ rel: '神克干', duanyu: '官动' }],
    integratedItems: [{ label: '旧', text: '旧' }],
    ironVerdict: { headline: '事不成' },
  })
  const merged = mergeReadings(base, reading({ conclusionText: '', missing: true }))
  expect(merged).toMatchObject({
    keTi: '重审',
    conclusionText: '主断：事可成。',
    siweiRelations: [{ rel: '神克干' }],
    integratedItems: [],
    ironVerdict: null,
    missing: false,
  })
})
