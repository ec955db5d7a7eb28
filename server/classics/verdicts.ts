import type { QuestionKind } from '../../contracts/answer.ts'

/**
 * The answer in the question's own words, one voice for all methods: for a good chart, an open one and a bad one. They
 * are statements: people also ask whether they will lose.
 */
const verdicts: Record<QuestionKind, readonly [good: string, open: string, bad: string]> = {
  求财: ['有财，能进账', '有财，来得慢，也不多', '眼下难进账'],
  生意: ['有利可图，量力去做', '利薄，先做小的', '眼下难赚，先别投钱'],
  讨债: ['要得回来', '要多催几次，会分批还', '眼下要不回来'],
  借钱: ['借得到', '对方在犹豫，材料要补足', '这一家借不到，换一家'],
  买卖: ['谈得成', '还要再谈一轮', '这次谈不成'],
  买房: ['可以买，住进去安稳', '房子平常，不急着定', '买了耗财，先别定'],
  住宅: ['住得顺，可以住', '能住，有些地方要将就', '住着不顺，换一处好'],
  工作: ['有希望，能成', '有机会，要等', '这次难成'],
  离职: ['单位留你，先别走', '去留未定，先留好退路', '留不久，早作打算'],
  考试: ['能过关', '在线上下，还要加把劲', '这次难过关'],
  文书: ['办得下来', '会拖，手续要补', '眼下批不下来'],
  感情: ['有缘，能走到一起', '还没定，慢慢来', '眼下难合，别勉强'],
  外遇: ['看不出有别人', '还看不清，别急着下结论', '对方有事没说开，先好好问清楚'],
  合作: ['可以合作，对你有益', '能合作，先把条件写清楚', '对你不利，先别答应'],
  失物: ['找得回来', '要花工夫找', '难找回'],
  走失: ['找得到', '线索不清，多问几处', '一时难找，多托些人'],
  行人: ['快到了', '还在外面，要再等', '暂时不回来'],
  消息: ['快来了', '会来，但来得慢', '暂时等不到'],
  出行: ['可以去，路上顺', '能去，时间要留余地', '路上不顺，能改期就改期'],
  见人: ['见得到，也谈得拢', '要等一等才见得到', '这次难见到，改天再约'],
  比赛: ['能赢', '难分高下', '难赢'],
  官司: ['对你有利', '难分高下，能和解最省事', '对你不利，先问问律师'],
  疾病: ['恢复得快', '恢复得慢，按医生的话慢慢治', '不能大意，要抓紧治'],
  孕育: ['顺利，按时检查就好', '会慢一些，别着急', '还不稳，听医生的，先养好身体'],
  天气: ['天晴', '多云，雨下不大', '有雨'],
  家人: ['平安，顺当', '平平，没有大事', '有些不顺，多关心'],
  运势: ['顺，可以放手去做', '平平，守着就好', '不顺，少动少争'],
  其他: ['可以做，能成', '成败各半，不急着定', '先别做，难成'],
}

const stepOf = (grade: number) => (grade > 0 ? 0 : grade < 0 ? 2 : 1)

/** Without a full stop, for places that put several side by side. */
export const verdictWords = (kind: QuestionKind, grade: number): string => verdicts[kind][stepOf(grade)]

/** For 外遇, where a method sees how firm the bond is and not whether there is somebody else. */
export const bondWords = (grade: number): string =>
  ['感情还稳，别多心', '还看不清，别急着下结论', '感情有裂痕，先好好谈谈'][stepOf(grade)]!

/** Nobody who may be in danger waits for a chart. */
export const policeFirst = '先报警，别等。'

/** `own` is what a method says in other words than all the others. */
export const verdictOf = (
  { kind, isUrgent }: { kind: QuestionKind; isUrgent: boolean },
  grade: number,
  own = verdictWords(kind, grade),
): string => `${isUrgent ? policeFirst : ''}${own}。`
