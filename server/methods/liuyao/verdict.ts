import type { LiuyaoJieshuoAnswer } from '../../../contracts/liuyao.ts'
import type { Relative } from '../../classics/hexagram-layout.ts'
import type { Figure, LineState } from './lines.ts'
import type { Matter, MatterKind } from './matter.ts'
import { sum, type Reason } from './strength.ts'

/** What a cast comes to for a matter, and what weighed most. The scale and its words are ours. */

type Verdict = LiuyaoJieshuoAnswer['flow']['verdict']

const tones: [from: number, tone: Verdict['tone'], label: string][] = [
  [4, 'good', '顺'],
  [0.5, 'mixed-good', '偏顺'],
  [-0.5, 'mixed', '平'],
  [-4, 'mixed-bad', '偏难'],
  [-Infinity, 'bad', '难'],
]

/** What it comes to when it goes well, hangs in the balance, goes badly. */
const outcomes: Record<MatterKind, [good: string, open: string, bad: string]> = {
  财运: ['财能到手', '有进有出，得失相当', '财难到手'],
  失物: ['东西找得回来', '有线索，要费一番力气', '东西难找回来'],
  婚姻: ['姻缘能成', '有来有往，还定不下来', '这段姻缘难成'],
  疾病: ['病能好转', '病情会有反复', '病势不轻，尽早就医'],
  孕育: ['能够顺利', '有惊无险，按时检查', '会有波折，听医生的'],
  出行: ['路上顺利', '走得成，路上有耽搁', '这一趟不宜动身'],
  行人: ['人会回来', '人还在犹豫', '人一时不回来'],
  考试: ['考得上', '在两可之间', '这一次难如愿'],
  工作: ['职位有望', '事在两可', '职位难得'],
  文书: ['能办成', '手续有曲折', '难办成'],
  官非: ['能够了结', '还要磨一阵', '形势不利'],
  平安: ['平安', '有惊无险', '要多加小心'],
  比赛: ['胜算在我', '势均力敌', '对方占上风'],
  天气: ['有雨', '阴晴不定', '天晴'],
  问人: ['此人安好', '此人处境平平', '此人近来不顺'],
  '': ['自身得力，可以进行', '有利有弊，看清再动', '自身不得力，先守后动'],
  合作: ['合得成', '谈得来，还定不下来', '合不成'],
  家宅: ['住得安稳', '有好有坏，再看看', '不安稳，缓一缓'],
  见人: ['见得到', '要多跑一趟', '见不到'],
}

/** The same for somebody who may leave what he has. */
const partings: Partial<typeof outcomes> = {
  婚姻: ['这段感情留得住', '去留还没有定', '这段感情难留住'],
  工作: ['现在的位置还稳', '去留还没有定', '现在的位置难稳'],
}

/** Who or what a line that gets in the way stands for. */
const hindrances: Record<Relative, string> = {
  兄弟: '同辈和争利的人',
  官鬼: '上面的压力和是非',
  父母: '长辈的意见和手续',
  妻财: '钱款和花费',
  子孙: '晚辈的事和自己的松懈',
}

/** What one can only wait for. In the others there is a step to be taken. */
const awaited: MatterKind[] = ['疾病', '孕育', '失物', '行人', '平安', '问人', '考试', '比赛']

function adviseOn(
  { kind, isParting }: Matter,
  isGood: boolean,
  when: string,
  hindrance: LineState | undefined,
): string {
  if (kind === '天气') return `${when}前后${isGood ? '雨意最重' : '最晴朗'}。`
  const isAwaited = awaited.includes(kind) || isParting
  // Whether to wait or to act after a no is said by the verdict.
  const step = !isGood ? `${when}前后多留心` : isAwaited ? `${when}前后见分晓` : `要紧的一步放在${when}前后`
  const parts = [
    step,
    hindrance && `留意${hindrances[hindrance.relative]}，应在${hindrance.name}`,
    kind === '疾病' && '治疗听医生的',
  ]
  return `${parts.filter((part) => !!part).join('；')}。`
}

const tell = ({ about, says }: Reason) => about + says

/** Above this a matter comes, if late. */
export const isHopeful = (reasons: readonly Reason[]): boolean => sum(reasons) > -0.5

export function judgeAll(
  matter: Matter,
  { lines }: Figure,
  useful: LineState,
  reasons: Reason[],
  when: string,
) {
  const score = sum(reasons)
  const [, tone, label] = tones.find(([from]) => score >= from)!
  const place = tone === 'mixed' ? 1 : score > 0 ? 0 : 2
  const told = ((matter.isParting && partings[matter.kind]) || outcomes[matter.kind])[place]
  const outcome = told.replace('东西', matter.person || '东西')
  const byWeight = reasons
    .filter(({ weight }) => weight)
    .toSorted((one, other) => Math.abs(other.weight) - Math.abs(one.weight))
  const best = byWeight.find(({ weight }) => weight > 0)
  const worst = byWeight.find(({ weight }) => weight < 0)
  const leading = [best, worst].filter(
    (reason, at) => reason && (place === 1 || (place === 0) === (at === 0)),
  )
  const inTheWay = byWeight.find(({ weight, about }) => weight < 0 && about !== useful.name)
  // Of an opponent everything has been said.
  const hindrance = matter.kind === '比赛' ? undefined : lines.find(({ name }) => name === inTheWay?.about)
  const verdict: Verdict = {
    // Rain is neither good nor bad.
    tone: matter.kind === '天气' ? (place === 2 ? 'good' : 'mixed') : tone,
    toneLabel: matter.kind === '天气' ? outcome : label,
    headline: `${outcome}：${leading.map((reason) => tell(reason!)).join('；')}`,
    keyReasons: byWeight
      .filter((reason) => !leading.includes(reason))
      .slice(0, 3)
      .map(tell),
    actionable: adviseOn(matter, isHopeful(reasons), when, hindrance),
  }
  return { verdict, outcome, byWeight, grade: 2 - tones.findIndex(([from]) => score >= from) }
}
