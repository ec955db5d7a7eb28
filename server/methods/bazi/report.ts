import { readLunduanInput } from '../../../contracts/bazi/lunduan.ts'
import { isRecord, text } from '../../../contracts/read.ts'
import { seasonalStates } from '../../calendar/element-relation.ts'
import { growthStage, hiddenStems, nayin, tenGod, voidBranches } from '../../calendar/ganzhi.ts'
import { pillarNames } from '../../calendar/pillars.ts'
import { judgeInput } from '../judgement/judge.ts'
import type { Position } from '../judgement/judged.ts'
import { judgementChapters, referenceChapters, type Chapter } from '../judgement/report.ts'

/** A chart and its judgement as a text to read without the app. */

type Input = Record<string, unknown>

function pillarLine(label: string, pillar: string, dayStem: string, isDay: boolean): string {
  if (!pillar) return `${label}：时辰未知`
  const [stem, branch] = [...pillar] as [string, string]
  const hidden = hiddenStems[branch]!.map((each) => `${each}${tenGod(dayStem, each)}`).join('、')
  return [
    `${label}：${pillar}（${isDay ? '日元' : tenGod(dayStem, stem)}）`,
    `藏干 ${hidden}`,
    `纳音 ${nayin(pillar)}`,
    `地势 ${growthStage(dayStem, branch)}`,
    `空亡 ${voidBranches(pillar)}`,
  ].join(' ')
}

/** The references come without luck periods; the judgement that is sent along was made from them. */
function readInput(input: Input) {
  const made = isRecord(input.lunduanResult) ? input.lunduanResult.input : undefined
  const daYun = input.daYun ?? (isRecord(made) ? made.daYun : undefined) ?? []
  return readLunduanInput({ ...input, daYun })
}

export function baziReport(input: Input): string {
  const isReference = input.reportScope === 'reference'
  const judged = judgeInput(readInput(input))
  const { pillars, isMale } = judged
  const dayStem = pillars.day[0]!
  const chart: Chapter[] = [
    [
      '基本信息',
      [
        `姓名：${text(input, 'name', '') || '未填写'}`,
        `性别：${isMale ? '男（乾造）' : '女（坤造）'}`,
        `出生时间：${text(input, 'birthTime', '') || '未填写'}`,
      ],
    ],
    [
      '四柱',
      [
        ...(Object.entries(pillarNames) as [Position, string][]).map(([position, label]) =>
          pillarLine(label, pillars[position], dayStem, position === 'day'),
        ),
        `月令：${seasonalStates(pillars.month[1]!)}`,
      ],
    ],
  ]
  const chapters = isReference ? referenceChapters(judged) : judgementChapters(judged)
  const generatedAt = text(input, 'generatedAt', '')
  return [
    isReference ? '命书综述' : '命理论断报告',
    ...[...chart, ...chapters]
      .filter(([, lines]) => lines.length)
      .map(([title, lines]) => [`【${title}】`, ...lines].join('\n')),
    ['以上依传统历法与命理规则推算，仅供参考。', generatedAt && `生成时间：${generatedAt}`]
      .filter(Boolean)
      .join('\n'),
  ].join('\n\n')
}
