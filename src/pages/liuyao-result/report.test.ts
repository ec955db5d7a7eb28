import { emptyLiuyaoDisplay, liuyaoRow, type LiuyaoDisplayRow } from '@contracts/liuyao'
import { expect, test } from 'vitest'
import { lineText } from './reading-texts'
import { buildLiuyaoReport } from './report'

/** 地雷复 on a 乙卯 day, its fifth line moving. */
const lines: [string, string, boolean, string, string][] = [
  ['子孙', '酉', false, '', ''],
  ['妻财', '亥', true, '', '兄弟戌'],
  ['兄弟', '丑', false, '应', ''],
  ['兄弟', '辰', false, '', ''],
  ['官鬼', '寅', false, '', ''],
  ['妻财', '子', false, '世', ''],
]
const yaoDisplay = lines.map(([liuQin, diZhi, hasDong, shiYing, after], at) => ({
  liuQin,
  diZhi,
  hasDong,
  shiYing,
  yaoXiang: at === 5 ? '⚊' : '--',
  bianLiuQin: after.slice(0, 2),
  bianDiZhi: after.slice(2),
})) as LiuyaoDisplayRow[]

test('a report has its lines in straight columns, and no line for what is missing', () => {
  const report = buildLiuyaoReport(
    {
      ...emptyLiuyaoDisplay(),
      solarDate: '2024年4月21日',
      currentHour: '08',
      currentMinute: '05',
      dayGanZhi: '乙卯',
      liuShen: ['青龙', '朱雀', '勾陈', '螣蛇', '白虎', '玄武'],
      benGua: { guaName: '地雷复', gong: '坤' },
      benGuaGong: '坤',
      yaoDisplay,
    },
    null,
  ).split('\n')
  expect(report).toContain('占事：未填')
  expect(report).toContain('公历：2024年4月21日 08:05')
  expect(report).toContain('本卦：地雷复（坤宫）')
  expect(report).toContain('世爻：第1爻          应爻：第4爻')
  expect(report.filter((line) => /^(求测人|农历|变卦|月破|【参考)/.test(line))).toEqual([])
  const head = report.indexOf('六神  六亲    本卦        变卦')
  expect(report.slice(head + 2, head + 8)).toEqual([
    '玄武　　  子孙酉　  ▅▅ ▅▅    ',
    '白虎　　  妻财亥　  ▅▅ ▅▅ ×    兄弟戌',
    '螣蛇　　  兄弟丑　  ▅▅ ▅▅   应',
    '勾陈　　  兄弟辰　  ▅▅ ▅▅    ',
    '朱雀　　  官鬼寅　  ▅▅ ▅▅    ',
    '青龙　　  妻财子　  ▅▅▅▅▅   世',
  ])
})

test('a model reads what a line turns into and what lies hidden under it', () => {
  // 山地剥 of the 乾 palace: 兄弟 is missing and lies under the fifth line.
  const fourth = {
    label: '四爻',
    liuQin: '父母',
    tianGan: '丙',
    diZhi: '戌',
    hasDong: true,
    bianLiuQin: '兄弟',
  }
  const fifth = { label: '五爻', liuQin: '子孙', diZhi: '子', shiYing: '世', isKong: true, fuShen: true }
  const told = [
    { ...fourth, bianTianGan: '己', bianDiZhi: '酉' },
    { ...fifth, fuShenLiuQin: '兄弟', fuShenGanZhi: '壬申', shenshaLabels: ['旬空', '月破'] },
  ].map((row) => lineText(liuyaoRow(row)))
  expect(told).toEqual(['四爻 父母丙戌 发动，化兄弟己酉', '五爻 子孙子 世 旬空 月破 伏兄弟壬申'])
})
