import type { LiurenAnalysis, LiurenSpiritGroup } from '../../../contracts/liuren.ts'
import { stems } from '../../calendar/ganzhi.ts'
import { spiritsOfCast, type SpiritName } from '../../classics/spirits.ts'
import { lodgeOf } from '../../classics/turned-plate.ts'
import type { LiurenLesson } from './lesson.ts'
import type { Luck } from './patterns.ts'

/** The spirits that 六壬大全 looks up from the day, the month and the year of a cast. */
const meanings = {
  日德: ['吉', '有德的人相助，坏事能化开'],
  日禄: ['吉', '收入和职位有着落'],
  羊刃: ['凶', '刚强过头，防刀剪、争斗'],
  支德: ['吉', '家里平安'],
  驿马: ['平', '有走动、搬迁或远方消息'],
  破碎: ['凶', '东西易损，零碎破费'],
  桃花: ['平', '有人缘，感情要有分寸'],
  华盖: ['平', '清静孤高，宜学问和修行'],
  将星: ['吉', '能拿主意，有人听从'],
  劫煞: ['凶', '防破财和被夺'],
  灾煞: ['凶', '防水火和意外'],
  亡神: ['凶', '防失算、丢东西'],
  天德: ['吉', '灾难消融，长辈宽厚'],
  月德: ['吉', '是非平息，待人和气'],
  天马: ['平', '走得快，消息也快'],
  生气: ['吉', '有出路，困处能松动'],
  死气: ['凶', '没有生机，宜停不宜进'],
  天医: ['吉', '利求医问药'],
  天喜: ['吉', '有喜事，危难将过'],
  丧车: ['凶', '旧名吓人，只说有病早看'],
  太岁: ['平', '牵涉上级或公家'],
  岁破: ['凶', '防损失和变卦'],
  丧门: ['凶', '多关心老人'],
  吊客: ['凶', '亲友有事，量力帮忙'],
  病符: ['凶', '旧病易发，注意休息'],
} satisfies Partial<Record<SpiritName, [Luck, string]>>

const names = Object.keys(meanings) as (keyof typeof meanings)[]

/** Each spirit with its branch; one that is a stem stands where the stem lodges. */
export const spiritsOf = ({ pillars }: LiurenLesson) =>
  spiritsOfCast(names, pillars).map(({ name, at }) => ({ name, at: stems.includes(at) ? lodgeOf(at) : at }))

export const placesOf = ({ lodge, branch, sent }: LiurenLesson): [role: string, branch: string][] => [
  ['日干', lodge],
  ['日支', branch],
  ['初传', sent[0]],
  ['中传', sent[1]],
  ['末传', sent[2]],
]

/** One group for each branch of the lesson on which a spirit stands. */
export function spiritGroups(lesson: LiurenLesson): LiurenSpiritGroup[] {
  const spirits = spiritsOf(lesson)
  const roles = new Map<string, string[]>()
  for (const [role, branch] of placesOf(lesson)) roles.set(branch, [...(roles.get(branch) ?? []), role])
  return [...roles]
    .map(([zhi, own]) => ({
      zhi,
      role: own.join('·'),
      list: spirits.filter(({ at }) => at === zhi).map(({ name }) => name),
    }))
    .filter(({ list }) => list.length)
}

export const explainSpirits = (groups: LiurenSpiritGroup[]): LiurenAnalysis['shenShaHints'] =>
  groups.flatMap(({ zhi, role, list }) =>
    list.map((name) => {
      const [jixiong, duanyu] = meanings[name as keyof typeof meanings]
      return { name, pos: `${role}${zhi}`, duanyu, jixiong }
    }),
  )
