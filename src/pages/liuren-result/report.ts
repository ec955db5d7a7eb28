import type { LiurenAnalysis, LiurenMatterLine, LiurenReading, LiurenViewAnswer } from '@contracts/liuren'
import type { LiurenCast } from '@/utils/methods/liuren-cast'

export type LessonToReport = LiurenCast & LiurenViewAnswer

const line = (length: number) => '─'.repeat(length)

export const reportTitle = ({ panMode }: LiurenCast): string =>
  panMode === 'yinpan' ? '阴盘六壬课式' : '大六壬课式'

/** The lesson and its reading as plain text. */
export function buildLiurenReport(lesson: LessonToReport): string {
  const title = reportTitle(lesson)
  return [
    `《${title}》`,
    line(36),
    ...headLines(lesson),
    '',
    '《天将盘》（格式：天将 天盘 地盘）',
    ...plateLines(lesson.yinpanRows),
    '',
    '《四课》（左→右：四课→一课）',
    ...lessonLines(lesson.siKeDisplay),
    '',
    '《三传》',
    ...transmissionLines(lesson),
    ...analysisLines(lesson.duanKeAnalysis),
    '',
    line(36),
    `《${title.replace('课式', '参考解读')}》`,
    ...verdictLines(lesson),
    ...(lesson.keTiNames.length ? [`课体：${lesson.keTiNames.join('、')}`] : []),
    ...readingLines(lesson.jieShuo, lesson.shixiangList),
    '',
    line(36),
  ].join('\n')
}

/** Whoever takes the text along reads the answer first. */
function verdictLines({ answer, duanyuMatch }: LessonToReport): string[] {
  const warnings = duanyuMatch?.warnings.map(({ text }) => text).join('；')
  return [
    ...joined([
      '【所断】',
      answer ? answer.verdict + answer.reasons.join('') : (duanyuMatch?.verdict.headline ?? ''),
    ]),
    ...joined(['【留意】', warnings ?? '', '。']),
    ...joined(['【应期】', answer?.time ?? '']),
  ]
}

/** The parts that say something, on one line; no line when none does. */
function joined(...parts: [name: string, value: string, end?: string][]): string[] {
  const said = parts.filter(([, value]) => value).map(([name, value, end = '']) => name + value + end)
  return said.length ? [said.join('  ')] : []
}

function headLines(lesson: LessonToReport): string[] {
  const { result, sizhu, lunarDate, jieqiInfo, nianMing, birthYear } = lesson
  const { solar, yueJiang, zhanShi, jieqi } = result.info
  const pillars =
    `${sizhu.yearGan}${sizhu.yearZhi}年·${sizhu.monthGan}${sizhu.monthZhi}月·` +
    `${sizhu.dayGan}${sizhu.dayZhi}日·${sizhu.hourGan}${sizhu.hourZhi}时`
  return [
    ...joined(['占测时间：', solar, lunarDate && `（${lunarDate}）`]),
    ...joined(['四柱：', sizhu.yearGan && pillars]),
    ...joined(['月将：', yueJiang], ['占时：', zhanShi, '时'], ['节气：', jieqiInfo || jieqi]),
    ...joined(['空亡：', lesson.kongWang]),
    ...joined(
      ['年命：', nianMing, `（出生${birthYear}年）`],
      ['行年：', lesson.xingNian],
      ['', lesson.gender === 'female' ? '女命' : '男命'],
    ),
    ...joined(['占事：', lesson.matter]),
  ]
}

function plateLines(rows: LiurenViewAnswer['yinpanRows']): string[] {
  const [top, upper, lower, bottom] = rows
  if (!top || !upper || !lower || !bottom) return []
  const cell = (at?: (typeof top)[number]) => (at ? `${at.tianJiang} ${at.tianPan}/${at.diPan}` : '')
  const side = (row: typeof top) => `  左侧： ${cell(row[0])}${' '.repeat(20)}右侧： ${cell(row[3])}`
  return [
    `  上排： ${top.map(cell).join('  ')}`,
    side(upper),
    side(lower),
    `  下排： ${bottom.map(cell).join('  ')}`,
  ]
}

function lessonLines(lessons: LiurenViewAnswer['siKeDisplay']): string[] {
  if (!lessons.length) return []
  const row = (name: string, values: string[]) =>
    `  ${name}：  ${values.map((value) => value.padEnd(3)).join('  ')}`
  return [
    row(
      '天将',
      lessons.map(({ tianjiang }) => tianjiang),
    ),
    row(
      '上神',
      lessons.map(({ shang }) => shang),
    ),
    row(
      '下神',
      lessons.map(({ xia }) => xia),
    ),
    '  课名：  四课    三课    二课    一课',
  ]
}

function transmissionLines({ sanChuanDisplay, result }: LessonToReport): string[] {
  const { chuanMethod, chuanSubType } = result.sanChuan
  return [
    ...sanChuanDisplay.map(
      ({ liuqin, tiangan, dizhi, tianjiang }, index) =>
        `  ${'初中末'[index]}传：${liuqin}\u3000${tiangan}${dizhi}\u3000天将：${tianjiang}`,
    ),
    ...joined(['  起传法：', chuanMethod, chuanSubType && `（${chuanSubType}）`]),
  ]
}

/** The spirits are sorted by weight; the first ones say enough. */
const mostSpirits = 8

function analysisLines(analysis: LiurenAnalysis | null): string[] {
  if (!analysis) return []
  const { keGeHints, sanChuanTrend, wangXiangInfo, tianJiangXiangYi } = analysis
  const { leiShenHint, shenShaHints, biFaHints } = analysis
  const listed = (title: string, entries: string[]) =>
    entries.length ? [title, ...entries.map((entry) => `  ${entry}`)] : []
  return [
    '',
    '《断课分析》',
    ...keGeHints.map(({ name, jixiong, duanyu }) => `【课格】${name}（${jixiong}）：${duanyu}`),
    ...joined(['【三传趋势】', sanChuanTrend]),
    ...joined(['【旺相】', wangXiangInfo.join(' | ')]),
    ...listed('【天将象义】', tianJiangXiangYi),
    ...joined(['【类神指引】', leiShenHint]),
    ...listed(
      '【神煞】',
      shenShaHints
        .slice(0, mostSpirits)
        .map(({ name, pos, duanyu, jixiong }) => `${name}(${pos})：${duanyu}（${jixiong}）`),
    ),
    ...biFaHints.map(({ title, duanyu }) => `【毕法】${title} — ${duanyu}`),
  ]
}

function readingLines(reading: LiurenReading | null, matters: LiurenMatterLine[]): string[] {
  if (!reading) return ['（参考解读未加载）']
  if (reading.missing) return ['断语待补全，仅展示课体名。']
  const part = (name: string, text: string) => (text ? ['', `【${name}】${text}`] : [])
  return [
    ...(reading.fallback ? ['[*通用课格解读*]'] : []),
    ...part('课义', reading.keYi),
    ...part('解曰', reading.jieYue),
    ...part('断曰', reading.duanYue),
    ...(matters.length ? ['', `${line(12)}事项断语${line(12)}`] : []),
    ...matters.map(({ label, text, matched }) => `${matched ? '★ ' : '  '}【${label}】${text}`),
    ...part('毕法', reading.classics),
  ]
}
