import type { Answer } from '../../../contracts/answer.ts'
import type { MeihuaResultAnswer } from '../../../contracts/meihua.ts'
import type { Moment } from '../../calendar/moment.ts'
import type { HexagramCast } from '../../classics/hexagram-cast.ts'
import { trigramElement } from '../../classics/hexagram-layout.ts'
import { luckOf, readLine } from '../../classics/zhouyi-lines.ts'
import { hexagramOf } from '../../classics/zhouyi.ts'
import { isFavourable, type BodyUse, type Judgement, type Vigour, type Witness } from './body-and-use.ts'
import { subjectOf, type Subject } from './subjects.ts'
import { timingOf } from './timing.ts'
import { signsOf } from './trigram-signs.ts'

/** Explains a cast in sentences, each of which follows from this cast and says from what. */

export interface CastToRead {
  cast: HexagramCast
  judgement: Judgement
  moment: Moment
  monthBranch: string
  matter: string
}

const named = (trigram: string) => trigram + trigramElement(trigram)

/** "离火克兑金" */
export function deedOf(body: string, { trigram, relation }: Witness): string {
  const [own, other] = [named(body), named(trigram)]
  const deeds: Record<BodyUse, string> = {
    用生体: `${other}生${own}`,
    比和: own === other ? `同为${own}，比和` : `${other}与${own}比和`,
    体克用: `${own}克${other}`,
    体生用: `${own}生${other}`,
    用克体: `${other}克${own}`,
  }
  return deeds[relation]
}

const meanings: Record<BodyUse, string> = {
  用生体: '外面有助力，是进益之象',
  比和: '两相和合，是顺当之象',
  体克用: '自己掌握得住，只是要费些力',
  体生用: '自己出的力多，是耗费之象',
  用克体: '外面有压力，不宜硬碰',
}

/** What it means for 体. */
export const meaningOf = ({ relation }: Witness): string => meanings[relation]

const vigourTold: Record<Vigour, string> = { 旺: '当令，气势足', 衰: '失令，底气弱', '': '气势平平' }

export function readBodyAndUse({
  judgement,
  monthBranch,
  matter,
}: CastToRead): NonNullable<MeihuaResultAnswer['tiYongJiedu']> {
  const { isBodyAbove, body, bodyVigour, witnesses, borrowsCourse } = judgement
  const subject = subjectOf(matter)
  const [use, near, far, changed] = witnesses
  const [bodyPlace, usePlace] = isBodyAbove ? ['上', '下'] : ['下', '上']
  const ending = isFavourable(changed.relation) ? '收尾向好' : '收尾要留神'
  const course =
    near.trigram === far.trigram ? `互卦两见${near.trigram}` : `互卦见${near.trigram}、${far.trigram}`
  const borrowed = borrowsCourse ? `（${body}卦无互，取变卦之互）` : ''
  const weighed =
    near.trigram === far.trigram
      ? deedOf(body, near)
      : `以近体的${near.trigram}为主，${deedOf(body, near)}；其次${deedOf(body, far)}`
  return {
    relation: use.relation,
    parts: [
      {
        label: '体卦',
        text: `${bodyPlace}卦${named(body)}不动，代表${subject.body}。${monthBranch}月${vigourTold[bodyVigour]}。`,
      },
      {
        label: '用卦',
        text: `${usePlace}卦${named(use.trigram)}有动爻，代表${subject.use}。${monthBranch}月${vigourTold[use.vigour]}。`,
      },
      {
        label: '生克',
        text: `${deedOf(body, use)}${use.relation === '比和' ? '' : `，${use.relation}`}：${meanings[use.relation]}。`,
      },
      { label: '经过', text: `${course}${borrowed}：${weighed}。` },
      { label: '结局', text: `${use.trigram}变为${changed.trigram}：${deedOf(body, changed)}，${ending}。` },
    ],
  }
}

// ---- The longer reading ----

const summaries: Record<string, string> = {
  'true true': '眼下顺，收尾也顺。',
  'true false': '眼下顺，收尾有变化，留些余地。',
  'false true': '眼下吃力，后段才见松动。',
  'false false': '眼下吃力，收尾也不轻松。',
}

/** Where waiting or stopping would be the wrong advice. */
const ownSummaries: Partial<Record<Subject['kind'], Record<string, string>>> = {
  疾病: {
    'true true': '病情平稳，往后会更轻。',
    'true false': '眼下平稳，往后可能有反复，要按时复诊。',
    'false true': '眼下难受，治下去会轻。',
    'false false': '眼下和往后都不轻松，早些去看医生。',
  },
  孕育: {
    'true true': '眼下平顺，往后也平顺。',
    'true false': '眼下平顺，往后要多留意，按时检查。',
    'false true': '眼下辛苦，往后平顺。',
    'false false': '要多留意，不舒服就去看医生。',
  },
  失物: {
    'true true': '还在附近，找起来没有多少变数。',
    'true false': '还在附近，早些去找更有把握。',
    'false true': '眼下没有线索，过一阵再看。',
    'false false': '眼下没有线索，往后也难有。',
  },
  行人: {
    'true true': '动身顺，路上也顺。',
    'true false': '动身顺，路上会耽搁。',
    'false true': '眼下走不开，过后才动身。',
    'false false': '眼下走不开，归期还远。',
  },
}

/** What a good line adds. */
const assurances: Partial<Record<Subject['kind'], string>> = {
  疾病: '调养会见效',
  孕育: '可以多一分安心',
  失物: '找回的把握更大',
  行人: '归期更可信',
  官非: '道理更站得住',
  考试: '考中的把握更大',
  比赛: '赢面更大',
  工作: '职位更稳',
  财运: '进财更有把握',
  婚姻: '缘分更稳',
  合作: '更容易谈拢',
  家宅: '住着更安心',
  出行: '可以动身',
  见人: '见面更有把握',
}

function summarise({ cast, judgement }: CastToRead, { kind }: Subject): string {
  const { witnesses, bodyVigour, label } = judgement
  const [use, , , changed] = witnesses
  const isEven = label === '平'
  const isRuled = witnesses.some(({ relation }) => relation === '用克体')
  const standing: Record<Vigour, string> = {
    旺: '体卦当令，经得起波折。',
    衰: isRuled ? '体卦失令又受克，要量力而行。' : '体卦失令，底气不足，不宜逞强。',
    '': '',
  }
  const line = hexagramOf(cast.lines).lineTexts[cast.moving[0]!]!
  const { luck } = luckOf(line.text)
  const saysGood = ['大吉', '吉'].includes(luck)
  const isSmooth = isFavourable(use.relation)
  const agrees =
    luck === '宜慎'
      ? isSmooth
        ? `不过动爻${line.name}有告诫的话，与体用不一，不可大意。`
        : `动爻${line.name}也在告诫，更要谨慎。`
      : !saysGood
        ? ''
        : isSmooth
          ? `动爻${line.name}也说吉${(!isEven && assurances[kind] && `，${assurances[kind]}`) || ''}。`
          : `动爻${line.name}的话说吉，与体用不一，以体用为主。`
  const course = `${isSmooth} ${isFavourable(changed.relation)}`
  // Two good ends or two bad ones don't make an even cast: what lies between them evens it out.
  const isMixed = isEven && isSmooth === isFavourable(changed.relation) && !['疾病', '孕育'].includes(kind)
  const told = isMixed ? '有顺有不顺，来得慢些。' : (ownSummaries[kind] ?? summaries)[course]!
  return told + standing[bodyVigour] + agrees
}

const abroad: Record<string, string> = {
  震: '在外奔波不定',
  艮: '路上有阻隔',
  坎: '在外遇到难处',
  兑: '在外有争执',
}

const byDoctors = '身体的事以医生的诊断为准。'

/** What the book adds to a subject beside 体 and 用. */
function particulars({ kind }: Subject, { judgement, monthBranch, matter }: CastToRead): string {
  const { body, bodyVigour, witnesses } = judgement
  const [use, , , changed] = witnesses
  const place = signsOf(changed.trigram)
  switch (kind) {
    case '失物':
      return `变卦${changed.trigram}所指的地方：${place.hides}。`
    case '出行':
      return `用卦为${use.trigram}：${signsOf(use.trigram).travels}。`
    case '行人':
      return abroad[use.trigram] ? `用卦为${use.trigram}，${abroad[use.trigram]}。` : ''
    case '工作':
      return `任职的去处看变卦${changed.trigram}，利${place.direction}方。`
    case '婚姻':
      if (bodyVigour === use.vigour) return ''
      return bodyVigour === '旺' || use.vigour === '衰'
        ? `${monthBranch}月体卦比用卦有气，自己这一方条件较强。`
        : `${monthBranch}月用卦比体卦有气，对方的条件较强。`
    case '疾病': {
      const isRuled = witnesses.some(({ relation }) => relation === '用克体')
      return (isRuled ? `${body}卦受克，书中应在${signsOf(body).hurts}。` : '') + byDoctors
    }
    case '孕育':
      return byDoctors
    case '':
      return matter.trim() ? '' : '在“事项”里写明要问的事，例如财运、婚姻、失物，解读会更具体。'
    default:
      return ''
  }
}

/** Who bears or rules 体, and in which shape that comes. Who looks for something has its direction from elsewhere. */
function forces({ body, witnesses }: Judgement, isSearch: boolean): string {
  const strength: Record<Vigour, string> = { 旺: '，正当令，力量大', 衰: '，此月失令，力量有限', '': '' }
  const told = witnesses
    .filter(({ relation }) => relation === '用生体' || relation === '用克体')
    // 互 may hold the same trigram twice.
    .filter(({ trigram }, at, all) => all.findIndex((other) => other.trigram === trigram) === at)
    .map((witness) => {
      const { favours, threatens, ...signs } = signsOf(witness.trigram)
      const brings = signs.brings + (isSearch ? '' : favours)
      const comes = witness.relation === '用生体' ? brings : `要防${threatens}`
      return `${witness.role}${deedOf(body, witness)}${strength[witness.vigour]}：${comes}。`
    })
  return told.join('\n') || '卦中没有生体、克体的卦，只看体用本身。'
}

/** The weather knows no 体: all trigrams of the cast count alike. */
export function skyOf({ judgement: { body, witnesses } }: CastToRead): { grade: number; text: string } {
  const seen = [body, ...witnesses.map(({ trigram }) => trigram)]
  const count = (weather: string) => seen.filter((trigram) => signsOf(trigram).weather === weather).length
  const main = ['晴', '雨', '阴'].map((weather) => ({ weather, times: count(weather) }))
  const most = Math.max(...main.map(({ times }) => times))
  const leading = main.filter(({ times }) => times === most && most > 0).map(({ weather }) => weather)
  const outlook =
    leading.length === 1
      ? `以${leading[0]}为主`
      : leading.length
        ? `${leading.join('、')}不定`
        : '晴雨都不明显'
  const beside = [count('风') && '有风', count('雷') && '可能打雷', seen.includes('艮') && '多云，久雨则止']
  const [sky = ''] = leading
  return {
    grade: leading.length === 1 ? ({ 晴: 2, 雨: -2 }[sky] ?? 0) : 0,
    text: `全卦见${seen.join('、')}：${[outlook, ...beside.filter(Boolean)].join('，')}。`,
  }
}

/** Stands below the answer, if something was asked: it neither repeats it nor says otherwise. */
export function readForReference(
  read: CastToRead,
  answer: Answer | null,
): NonNullable<MeihuaResultAnswer['cankaoJiedu']> {
  const { cast, judgement, moment, matter } = read
  const subject = subjectOf(matter)
  const [position] = cast.moving as [number]
  const { quote, plain } = readLine(cast.lines, position)
  const { short, lineTexts } = hexagramOf(cast.lines)
  const ownLine = { key: 'line', title: '动爻', text: `${quote}\n${plain}` }
  const basis = (chapters: string, more = '') => ({
    key: 'basis',
    title: '依据',
    text: `《梅花易数》${chapters}；《周易》${short}卦${lineTexts[position]!.name}。${more}`,
  })
  if (subject.kind === '天气') return { scoreLabel: '平', sections: [ownLine, basis('天时占')] }
  const { relation } = judgement.witnesses[0]
  // The book's sentence knows 体 and 用 only. Where the others tip the scales, or the matter has no chapter, it is silent.
  const isOwn = !answer || (answer.grade !== 0 && subject.kind !== '')
  const says = isOwn ? `${relation}：${subject.says[relation]}。` : ''
  const summary = { key: 'summary', title: '总断', text: summarise(read, subject) }
  const matterTold = {
    key: 'matter',
    title: `问${subject.kind === '合作' ? '合作交易' : subject.kind || '事'}`,
    text: says + particulars(subject, read),
  }
  return {
    scoreLabel: judgement.label,
    sections: [
      // Who asked something wants to read of that first.
      ...(subject.kind ? [matterTold, summary] : [summary, matterTold]),
      { key: 'forces', title: '助力与阻力', text: forces(judgement, subject.kind === '失物') },
      { key: 'timing', title: '应期', text: timingOf(judgement, cast.lines, moment, answer) },
      ownLine,
      basis(
        `体用总诀、体用互变之诀、${subject.chapter}、占卜克应之诀`,
        `“${judgement.label}”按书中用、互、变的轻重合计，原书没有分数。`,
      ),
    ].filter(({ text }) => text),
  }
}
