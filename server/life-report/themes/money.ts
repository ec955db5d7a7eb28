import type { VipReportBoard, VipReportCard } from '../../../contracts/life-report.ts'
import { wealthOf } from '../../methods/judgement/estimates.ts'
import { card, palaceCard, section, statementCards } from '../cards.ts'
import { isChild, isRetired, type Person } from '../person.ts'
import { bestYears } from '../times.ts'

export function boards(person: Person): VipReportBoard[] {
  if (isChild(person)) return []
  // How money came and stayed they know better themselves.
  if (isRetired(person)) return section('money', ...adviceCards(person))
  const { take, rest } = statementCards(person, 'wealth')
  return section(
    'money',
    ...adviceCards(person),
    take('source', '钱从哪里来'),
    take('level', '收入的样子'),
    take('stability', '守不守得住'),
    take('asset', '能攒下什么'),
    take('risk', '先说清楚的事'),
    palaceCard(person, '对钱的态度', '财帛'),
    bestYears('攒钱最顺的十年', wealthOf(person.judged).peakTiming, person, '进账多的年份多存一份'),
    rest('钱上的其他几点'),
  )
}

/** Whatever the first rule that applies says leads the section; the others follow. */
const rules: [title: string, says: (context: Person['context']) => string | false | undefined][] = [
  [
    '先顾还款',
    ({ debt }) => debt === 'pressure' && '找贷款方谈分期或展期，谈妥之前不借新债，利息最高的最早还。',
  ],
  [
    '先存备用金',
    ({ reserve }) =>
      (reserve === 'none' && '从一个月的必要开支存起，慢慢加到三个月。这笔钱放在随时取得出的地方。') ||
      (reserve === 'under3' && '先把备用金补到三个月的必要开支，别的打算排在它后面。'),
  ],
  [
    '这笔钱快要用',
    ({ horizon }) => horizon === 'under1' && '一年内要用的钱，只放在不会亏本的地方，收益少一点没关系。',
  ],
  [
    '先看钱去了哪里',
    ({ cashflow }) =>
      (cashflow === 'deficit' && '记三十天的账，减下最容易省的两项。') ||
      (cashflow === 'variable' && '按收入最少的那个月安排开支，多出来的先存着。'),
  ],
]

const surplus: Record<string, string> = {
  low: '有结余也以保本为先，睡得着比赚得多要紧。',
  medium: '必要的钱留足以后，结余可以拿一小部分承受波动，其余求稳。',
  high: '必要的钱留足以后，结余可以多承受些波动，但不借钱去做，也不押在一处。',
}

function adviceCards({ context }: Person): VipReportCard[] {
  const found = rules.flatMap(([title, says]) => {
    const text = says(context)
    return text ? [{ title, text }] : []
  })
  const rest = surplus[context.tolerance ?? '']
  const said = found.length || !rest ? found : [{ title: '结余怎么放', text: rest }]
  return said.map(({ title, text }) => card(title, text, ['按你填写的收支情况，与命盘无关']))
}
