import type { JinkueFangwei } from '../../../contracts/jinkue.ts'
import { branchDirection, branches, growthStage, stems } from '../../calendar/ganzhi.ts'
import { noblesOf } from '../../classics/nobles.ts'
import { spiritOf } from '../../classics/spirits.ts'
import { badField } from '../../frame/call.ts'

const directionOf = (branch: string) => `${branchDirection(branch)}（${branch}）`

/** How strong it is, not what to do: the answer to the question says that. */
const stages: Record<string, string> = {
  长生: '如人初生，气正来。',
  沐浴: '如初生受洗，气还不稳。',
  冠带: '如少年加冠，气渐备。',
  临官: '如成人任职，气已得位。',
  帝旺: '气到极盛。',
  衰: '盛极转弱。',
  病: '气有不足。',
  死: '气已不动。',
  墓: '气归库中。',
  绝: '旧气已断，新气未来。',
  胎: '新气初结。',
  养: '气在蓄养。',
}

/** 方位风水: the directions of the day's helpers, and how the day's stem fares at the position in use. */
export function directionsOf({ dayGan, yongYaoZhi }: Record<string, unknown>): JinkueFangwei {
  if (typeof dayGan !== 'string' || !stems.includes(dayGan)) throw badField('日干')
  const [day, night] = [...noblesOf(dayGan)] as [string, string]
  const helper = (name: string, branch: string, duanyu: string) => ({
    name,
    fang: directionOf(branch),
    duanyu,
  })
  const isBranch = typeof yongYaoZhi === 'string' && branches.includes(yongYaoZhi)
  const state = isBranch ? growthStage(dayGan, yongYaoZhi) : ''
  return {
    fangweiShensha: [
      helper('昼贵人', day, '白天求人、见上级，宜取此方。'),
      helper('夜贵人', night, '入夜以后求人，宜取此方。'),
      helper('日禄', spiritOf('日禄', dayGan), '谋职、求财、安放案桌，宜取此方。'),
    ],
    changsheng: isBranch
      ? { state, duanyu: `日干${dayGan}在用爻${directionOf(yongYaoZhi)}为${state}：${stages[state]}` }
      : null,
  }
}
