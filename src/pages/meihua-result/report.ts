import type { MeihuaHexagram, MeihuaInterpretation, MeihuaResultAnswer } from '@contracts/meihua'
import type { CastOnPage } from './cast'
import { datesShown } from '@/utils/dates/shown-time'
import { answerWords } from '@/utils/readings/answer-words'

export interface ChartToReport extends CastOnPage, MeihuaResultAnswer {
  showAllGua: boolean
  /** Of the hexagram that is chosen on the page. */
  activeInterpretation?: MeihuaInterpretation
}

/** The chart and its readings as plain text. */
export function buildMeihuaReport(chart: ChartToReport, exportedAt: Date): string {
  const { kongwang, tiYongJiedu, cankaoJiedu, showAllGua } = chart
  const hexagram = (title: string, { fullName, palace }: MeihuaHexagram) =>
    `${title}：${fullName || '--'}（${palace || '--'}）`
  const labelled = ({ label, text }: { label: string; text: string }) => `${label}：${text}`
  const classic = chart.activeInterpretation?.yijing
  const answer = chart.matter.trim() ? chart.answer : null
  const lines = [
    '═══ 梅花易数排盘报告 ═══',
    `导出时间：${exportedAt.toLocaleString()}`,
    `事项：${chart.matter || '--'}`,
    `排盘方式：${chart.methodName || '--'}`,
    '',
    '【基本信息】',
    `日期：${datesShown(chart.dateDisplay) || '--'}`,
    `节气：${chart.jieqiDisplay || '--'}`,
    `干支：${chart.yearGZ}年 ${chart.monthGZ}月 ${chart.dayGZ}日 ${chart.hourGZ}时`,
    `空亡：年柱${kongwang.year} 月柱${kongwang.month} 日柱${kongwang.day} 时柱${kongwang.hour}`,
    ...(chart.shensha ? [`神煞：${chart.shensha}`] : []),
    '',
    '【卦象】',
    hexagram('本卦', chart.benGua),
    hexagram('互卦', chart.huGua),
    hexagram('变卦', chart.bianGua),
    ...(showAllGua ? [hexagram('错卦', chart.cuoGua), hexagram('综卦', chart.zongGua)] : []),
    `动爻：第${chart.dongYao || '--'}爻`,
    '',
    ...(answer ? ['【所断】', answerWords(answer), ''] : []),
    ...(tiYongJiedu
      ? ['【体用解读】', `关系：${tiYongJiedu.relation || '--'}`, ...tiYongJiedu.parts.map(labelled), '']
      : []),
    ...(cankaoJiedu?.sections.length
      ? [
          `【参考解读】整体：${cankaoJiedu.scoreLabel || '--'}`,
          ...cankaoJiedu.sections.flatMap(({ title, text }) => [`■ ${title}`, text]),
          '',
        ]
      : []),
    ...(classic
      ? [
          '【易经卦辞】',
          ...(classic.guaText ? [`卦辞：${classic.shortName}：${classic.guaText}`] : []),
          ...(chart.activeInterpretation?.movingLines.map(labelled) ?? []),
          '',
        ]
      : []),
  ]
  return lines.join('\n')
}
