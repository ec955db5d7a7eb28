import type { LiuyaoDisplay, LiuyaoDisplayRow } from '@contracts/liuyao'
import { answerWords } from '@/utils/readings/answer-words'
import { sectionsOf, siteWordsOf } from './reading-texts'
import type { Reading } from './reading'

type Chart = Omit<LiuyaoDisplay, 'rawData' | 'liuyaoRawForJieshuo'>

const thick = '━'.repeat(40)
const thin = '─'.repeat(40)
/** As wide as a Chinese character, so that columns stay straight. */
const wideBlank = '\u3000'

const askers = { male: '男士', female: '女士', '': '' }

const fact = (label: string, value: string) => (value ? [`${label}：${value}`] : [])

const lineName = (rows: readonly LiuyaoDisplayRow[], seat: string) => {
  const at = rows.findIndex(({ shiYing }) => shiYing === seat)
  return at < 0 ? '' : `第${6 - at}爻`
}

function lineText(row: LiuyaoDisplayRow, spirit = row.liuShenShort): string {
  const isYang = row.yaoXiang === '⚊'
  return [
    spirit.slice(0, 2).padEnd(4, wideBlank),
    '  ',
    (row.liuQin + row.diZhi).padEnd(4, wideBlank),
    '  ',
    isYang ? '▅▅▅▅▅' : '▅▅ ▅▅',
    row.hasDong ? ` ${isYang ? '○' : '×'}` : '  ',
    row.shiYing ? ` ${row.shiYing}` : '  ',
    row.hasDong && row.bianLiuQin ? `  ${row.bianLiuQin}${row.bianDiZhi}` : '',
  ].join('')
}

function readingLines(reading: Reading | null): string[] {
  if (!reading || 'error' in reading) return []
  const { speedDraw, anchors, yingQi } = reading.flow.narrative
  const sections = sectionsOf(reading)
  const site = siteWordsOf(reading)
  const told = sections.length
    ? sections.flatMap(({ title, text }) => [title + text, ''])
    : [
        ...(speedDraw ? [speedDraw, ''] : []),
        ...anchors.flatMap(({ title, subtitle, defOnce, duanyu }) => [
          `◆ ${title}`,
          ...(subtitle ? [`  ${subtitle}`] : []),
          ...(defOnce ? [`  〔${defOnce}〕`] : []),
          ...duanyu.map(({ text }) => `  → ${text}`),
          '',
        ]),
        ...(yingQi.lines.length || yingQi.note
          ? [
              '◆ 应期推断',
              ...yingQi.lines.map(({ rule, expect }) => `  · 「${rule}」${expect}`),
              ...(yingQi.note ? [`  备注：${yingQi.note}`] : []),
              '',
            ]
          : []),
      ]
  const ofSite = site ? [`◆ 附·${site.title}`, ...site.words.map((words) => `  · ${words}`), ''] : []
  const answered = reading.answer ? [thin, '【所断】', thin, answerWords(reading.answer), ''] : []
  return [...answered, thin, '【参考解读】', thin, ...told, ...ofSite]
}

/** The chart and its reading as a text that keeps its columns in any editor. */
export function buildLiuyaoReport(chart: Chart, reading: Reading | null): string {
  const { reportMetadata, yaoDisplay: rows } = chart
  const spirits = [
    ...fact('驿马', chart.yiMa),
    ...fact('桃花', chart.taoHua),
    ...fact('日禄', chart.riLu),
    ...fact('贵人', reportMetadata.guiRen),
  ]
  const { yearGanZhi, monthGanZhi, dayGanZhi, hourGanZhi, benGuaGong } = chart
  const world = lineName(rows, '世')
  return [
    ...[thick, '【六爻参考解读报告】', thick],
    ...fact('占事', chart.occupy || '未填'),
    ...fact('求测人', askers[chart.gender]),
    ...['', thick, '【排盘信息】', thick],
    `公历：${chart.solarDate} ${chart.currentHour}:${chart.currentMinute}`,
    ...fact('农历', chart.lunarDate),
    `干支：${yearGanZhi}年 ${monthGanZhi}月 ${dayGanZhi}日 ${hourGanZhi}时`,
    ...fact('旬空(日)', chart.kongWangDay),
    ...fact('月破', reportMetadata.yuePo),
    ...(spirits.length ? [spirits.join('  ')] : []),
    '',
    ...fact('本卦', chart.benGua.guaName + (benGuaGong && `（${benGuaGong}宫）`)),
    ...fact('变卦', chart.bianGua.guaName),
    ...(world ? [`世爻：${world}${' '.repeat(10)}应爻：${lineName(rows, '应')}`] : []),
    ...['', '六神  六亲    本卦        变卦', '─── ──── ─────── ───────'],
    ...rows.map((row, at) => lineText(row, chart.liuShen[5 - at])),
    '',
    ...readingLines(reading),
    ...['', thick, 'Quelvan排盘 · 仅供参考', thick],
  ].join('\n')
}
