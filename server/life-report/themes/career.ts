import type { VipReportBoard, VipReportCard } from '../../../contracts/life-report.ts'
import { elementSenses } from '../../methods/judgement/element-senses.ts'
import { careerOf } from '../../methods/judgement/estimates.ts'
import { card, palaceCard, section, statementCards } from '../cards.ts'
import { isChild, isRetired, type Person } from '../person.ts'
import { bestYears } from '../times.ts'

export function boards(person: Person): VipReportBoard[] {
  if (isChild(person))
    return section('career', palaceCard(person, '长大以后适合的路', '官禄', { onlyGood: true }))
  const { take, rest } = statementCards(person, 'career')
  if (isRetired(person))
    return section(
      'career',
      stepCard(person),
      palaceCard(person, '一生做事的样子', '官禄', { onlyGood: true }),
    )
  return section(
    'career',
    stepCard(person),
    take('path', '适合的路'),
    take('ability', '你的长处'),
    take('title', '位置怎么来'),
    take('event', '要不要搭伙'),
    palaceCard(person, '适合的岗位', '官禄'),
    bestYears('工作上最顺的十年', careerOf(person.judged).peakTiming, person, '要紧的事挑年运顺的那年做'),
    rest('工作上的其他几点'),
  )
}

/** What somebody can do now; `trades` are those of the element that helps him most. */
const steps: Record<string, (trades: string) => string> = {
  student: (trades) => `练熟一门拿得出手的本事，实习可以从${trades}这类行业找起。`,
  employed: (trades) => `把手上最重要的一件事做成代表作；想换环境，${trades}这类行业合适。`,
  seeking: (trades) => `求职先从${trades}这类行业投起，每周定好数目，投完就休息。`,
  transition: (trades) => `换行之前用业余时间试三个月，${trades}这类方向合适。`,
  selfEmployed: (trades) => `留够三个月的周转，扩大才稳；客户可以从${trades}这些行业找起。`,
  caregiving: (trades) => `照护家人也是一份工作，每周给自己留半天；以后想回职场，${trades}这类行业好上手。`,
}

const hobbies: Record<string, string> = {
  木: '种花、书法和太极',
  火: '摄影、烹饪和唱歌',
  土: '种菜、陶艺和散步',
  金: '乐器、收藏和修修补补',
  水: '钓鱼、养鸟和旅行',
}

function stepCard(person: Person): VipReportCard | undefined {
  const { context, judged } = person
  const { yong } = judged.useful
  const helps = `${yong}最帮你`
  if (isRetired(person))
    return card(
      '眼下这一步',
      `几十年的本事仍然有用，有人来问就带一带。想添个爱好，${hobbies[yong]}都合适。`,
      [context.careerStage ? '按你填写的目前阶段' : '按你现在的年纪', `${helps}，这些爱好属${yong}`],
    )
  const step = steps[context.careerStage ?? '']
  const trades = elementSenses[yong]!.trades.slice(0, 3).join('、')
  return step && card('眼下这一步', step(trades), ['按你填写的目前阶段', `${helps}，这些行业属${yong}`])
}
