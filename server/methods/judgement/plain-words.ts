import { wordingFor, type Line } from '../../classics/listener.ts'
import { listenerIn, type Judged, type Pattern, type SpecialPattern, type Strength } from './judged.ts'

/** What the terms mean for somebody who has never read a chart. */

export const strengthTexts: Record<Strength['level'], string> = {
  身旺: '自身力量足，担得起大事，也容易把话说满、把事做满',
  偏旺: '自身力量够用，敢拿主意，也担得住',
  中和: '自身与外界大致相当，顺势就能成事',
  偏弱: '外面的事多过自身的力量，有人帮、有准备才从容',
  身弱: '外面的事远多过自身的力量，宜借力，少单打独斗',
}

type Standing = Pick<Judged, 'strength' | 'special' | 'pillars'>

/** Who follows the stream isn't weak by it. */
export const tellStrength = ({ strength, special }: Pick<Standing, 'strength' | 'special'>): string =>
  special && special.kind !== '专旺'
    ? '外面的力量大，不必硬争主导，跟着走更省力'
    : strengthTexts[strength.level]

/** A special pattern stands in place of the level: nobody shall read 身弱 beside 从财格. */
export const calledStrength = ({ strength, special }: Pick<Standing, 'strength' | 'special'>): string =>
  special?.name ?? strength.level

/** "日主甲身旺", "命成从财格" */
export const tellSelf = ({ strength, special, pillars }: Standing): string =>
  special ? `命成${special.name}` : `日主${pillars.day[0]}${strength.level}`

/** What it means that everything runs one way. */
export const tellSpecial = ({ element, yong }: SpecialPattern): string =>
  element
    ? `全盘的力量往${element}一个方向走，顺着做最省力，中途少换方向`
    : `哪一样都不独大，靠${yong}把它们串起来`

const grades: Record<Pattern['grade'], Line> = {
  成格: { text: '立身的路子清楚，肯用心就有成绩', late: '立身的路子清楚，用过的心都见了成绩' },
  破而有救: { text: '路上有阻碍，也有解法，先难后易', late: '路上有过阻碍，也都过来了，先难后易' },
  破格: { text: '想走的路容易被打断，宜有第二手准备', late: '想走的路常被打断，换一条也走了过来' },
  平常: '没有特别突出的一面，靠日积月累',
}

export const tellGrade = (judged: Judged): string =>
  wordingFor(listenerIn(judged, judged.nowYear), grades[judged.pattern.grade])

/** What the day's stem draws from the branch below it. */
export const seatTexts: Record<string, string> = {
  长生: '越学越有劲',
  沐浴: '爱新鲜，也在意打扮',
  冠带: '看重体面，愿意把事情做像样',
  临官: '习惯靠自己',
  帝旺: '好强，不愿意落在人后',
  衰: '稳当，不抢风头',
  病: '心细，很会体贴人',
  死: '静得下来，爱钻研',
  墓: '存得住东西，也藏得住心事',
  绝: '变化多，跌倒了能从头再来',
  胎: '点子多，总在酝酿新的打算',
  养: '不慌不忙，常有人照应',
}
