import type { QuestionKind } from '../../../contracts/answer.ts'
import { chapters, type Chapter } from '../../classics/chapters.ts'
import { isOfFamily, nameOf } from '../../questions/people.ts'
import { readQuestion, type Question } from '../../questions/question.ts'
import type { BodyUse } from './body-and-use.ts'

/** What a question is about, and what 体 and 用 then say of it: 梅花易数 has a chapter for each. */
export interface Subject {
  kind: Chapter | ''
  /** Of the book. */
  chapter: string
  /** Whom 体 stands for, and what 用. */
  body: string
  use: string
  says: Record<BodyUse, string>
}

const table = `
·人事占·你自己·所问之事
事情会主动来就你，多有进益
彼此合拍，照常去做就能顺心
可以做成，只是要费力，来得慢些
付出多而收回少，先想好能不能承担
事情压过自己，勉强去做会受损

婚姻·婚姻占·你自己·对方与这段感情
对方有意相就，容易谈成，往后也有助益
两边相称，情投意合
能成，但要慢慢来，急了反而生隔阂
一头热，付出多而难有着落
眼下难成，勉强在一起会伤到自己

孕育·生产占·母亲·胎儿
过程平顺，对母亲有利
母子都安稳
胎儿要多留意，按时检查
对孩子有利，母亲要多休养
母亲要多当心，早作准备

合作·交易占·你自己·这笔交易
很快能谈成，而且有利可得
容易谈拢，双方满意
谈得成，也有利，条件要自己去争
难谈拢，就算成了也可能贴进去
谈不成，条件对你不利

工作·求名占·你自己·职位与名声
容易得到，还会因此有所得
称心如意
能得到，只是来得迟
难以到手，还可能因为争取而有损耗
这次得不到；已在任上的，要防上级责备

考试·求名占·你自己·考试的结果
容易考中，成绩会比预想的好
正常发挥就能如愿
能考中，但要下足功夫，好消息来得晚
费力多而所得少，方法要调整
这次不易考中，宜早作第二手准备

财运·求财占·你自己·钱财
财会自己来，有进益
财利称心
有财可得，要自己去取
钱出去多、回来少
这笔财求不到，勉强去求会破财

家宅·家宅占·你自己·宅子
家里有进益，常有好消息
家宅安稳，住得舒心
宅子合你所用，多吉
开销大，还要防丢失
住着不安，宜早查原因

出行·出行占·你自己·路上的事
出门会有意外的收获
一路顺快
可以去，所到之处多能如意
路上花费大，防破耗遗失
出门不利，能改期就改期

行人·行人占·你自己·在外的人
人很快就回来
归期不远
会回来，但要迟一些
还没有动身
一时回不来

见人·谒见占·你自己·要见的人
见得到，而且有所得
见面愉快
见得到
不容易见到，见了也没有多大帮助
这次见不到

失物·失物占·你自己·丢失的东西
容易找到
没有离开多远，多半还在原处附近
找得到，要花些时间
不容易再见到
找回来的可能不大

疾病·疾病占·病人·病症
很快会好转
病情平稳，容易痊愈
身体压得住病，不难好
会拖得久一些，要耐心调养
病势压过体力，要抓紧治疗，不可拖延

官非·官讼占·你自己·对方与官司
不但占理，还会因此有所得
最好，有人出面调和，可以和解
自己胜过对方
未必无理，但会因此破费
对方胜过自己，宜早谋和解

比赛·官讼占·你这一方·对手
对手反而成全自己，能占上风
势均力敌，打得和气
自己这一方取胜
前面消耗太多，后劲不足
对手取胜

天气·天时占·你自己·天气`

const order: BodyUse[] = ['用生体', '比和', '体克用', '体生用', '用克体']

const saysOf = (says: string[]) =>
  Object.fromEntries(order.map((relation, at) => [relation, says[at] ?? ''])) as Subject['says']

const subjects = table
  .trim()
  .split('\n\n')
  .map((entry): Subject => {
    const [head, ...says] = entry.split('\n') as [string, ...string[]]
    const [kind, chapter, body, use] = head.split('·') as [Chapter | '', string, string, string]
    return {
      kind,
      chapter,
      body,
      use,
      says: saysOf(says),
    }
  })

/** Who asks whether to leave doesn't ask whether something can be had. In the order of the others. */
const partings: Partial<Record<Chapter | '', string[]>> = {
  婚姻: [
    '对方还在为你着想，这段感情留得住',
    '两边还合得来，先好好谈一次',
    '主动在你手里，留得住，只是要费力',
    '你付出多而收回少，先想清楚还要不要撑',
    '这段关系正压着你，勉强维持会伤到自己',
  ],
  工作: [
    '现在的职位对你有利，留下会有所得',
    '与现在的职位合得来，不必急着走',
    '位置守得住，只是要费力',
    '付出多而所得少，可以为下一处作准备',
    '现在的职位压着你，先备好退路',
  ],
}

/** What 用 stands for. */
export const uses: Partial<Record<QuestionKind, string>> = {
  求财: '钱财',
  生意: '这门生意',
  讨债: '对方',
  借钱: '出借方',
  买卖: '这笔交易',
  买房: '房子',
  住宅: '房子',
  工作: '职位',
  离职: '职位',
  考试: '考试',
  文书: '文书',
  感情: '对方',
  外遇: '对方',
  合作: '对方',
  失物: '失物',
  走失: '走失的',
  行人: '在外的人',
  消息: '消息',
  出行: '去处',
  见人: '对方',
  比赛: '对手',
  官司: '对方',
  疾病: '病',
  孕育: '孩子',
  家人: '家人',
  运势: '眼下的处境',
}

/** Whom 体 stands for when it is somebody else. */
const bodies: Partial<Record<QuestionKind, string>> = { 疾病: '病人', 孕育: '母亲', 考试: '考生' }

/** In these 用 is that other one. */
const betweenTwo = new Set<QuestionKind>([
  '感情',
  '外遇',
  '行人',
  '走失',
  '消息',
  '见人',
  '家人',
  '合作',
  '讨债',
])

export function bodyOf(question: Question): string {
  const { kind, who } = question
  if (who === '己' || betweenTwo.has(kind)) return '你'
  if (who === '宠') return nameOf(question)
  return bodies[kind] ?? (isOfFamily(who) ? nameOf(question) : '你')
}

export function subjectOf(matter: string): Subject {
  const question = readQuestion(matter)
  const asked = question?.kind ?? '其他'
  const kind = chapters[asked] ?? ''
  const found = subjects.find((each) => each.kind === kind) ?? subjects[0]!
  const own = question && bodyOf(question)
  const subject = {
    ...found,
    body: !own || kind === '比赛' ? found.body : own === '你' ? '你自己' : own,
    use: uses[asked] ?? found.use,
  }
  // Who doubts a partner asks whether it will last, and so does who thinks of leaving.
  const parting = (question?.isAboutParting || asked === '外遇') && partings[kind]
  return parting ? { ...subject, says: saysOf(parting) } : subject
}
