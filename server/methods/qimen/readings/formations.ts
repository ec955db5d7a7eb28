import { stemsCombine } from '../../../calendar/branch-relations.ts'
import { palaceOf } from '../palaces.ts'
import { hidingStem, stemOnBoard } from '../rotating-plate.ts'
import type { ReadCast, ReadPalace } from './palace-reading.ts'
import { godSenses } from './sign-senses.ts'

/** 吉格 and 凶格: what several signs of a palace make together, after 奇门旨归 3 and 4. */

export interface Formation {
  name: string
  luck: '吉' | '中' | '凶'
  text: string
  /** The signs that make it: "丙加丁，生门". */
  basis: string
}

/** Name, luck, heaven stems, earth stems, doors, gods, palaces; "-" where any will do. */
const rows = `
天遁 吉 丙 丁 生 - - 祈福、献策、求职、经商、出行、婚嫁都吉。
地遁 吉 乙 己 开 - - 宜安家、修造、出行，也宜藏身。
人遁 吉 丁 - 休 阴 - 宜选人、讲和、献策和交易。
风遁 吉 乙 - 开休生 - 4 消息传得快，也宜机密之事。
云遁 吉 乙 辛 开休生 - 2 宜农事、修养和营建。
龙遁 吉 乙 - 休 - 1 宜行船、开河引水和周密谋划。
虎遁 吉 乙 辛 休生 - 8 宜招揽人手，守住要害。
神遁 吉 丙 - 生 天 - 宜祭祀，也宜暗中筹划。
鬼遁 吉 丁 - 休 地 - 宜打探消息，暗中行事。
真诈 吉 乙丙丁 - 开休生 阴 - 宜低调布局，暗中施恩。
重诈 吉 乙丙丁 - 开休生 地 - 宜招人、修筑和安葬。
休诈 吉 乙丙丁 - 开休生 合 - 宜求医、婚姻、交易和上任。
天假 吉 乙丙丁 - 景 天 - 宜见贵人、献策和公开宣布。
地假 中 丁己癸 - 杜 地 - 宜隐蔽、躲避和私下约定。
人假 中 壬 - 惊 天 - 宜追查和捉拿逃走的人。
鬼假 中 丁己癸 - 死 地 - 宜安葬、筑堤和挖井。
物假 中 丁己癸 - 伤 合 - 宜讨债、索取和交易。
交泰 吉 乙 丁 开休生 - - 双方都有利，宜谋大事。
交泰 吉 丁 丙 开休生 - - 双方都有利，宜谋大事。
昌气 吉 丁 乙 开休生 - - 双方都有利，百事可谋。`

const rules = rows
  .trim()
  .split('\n')
  .map((row) => row.split(' ') as [string, Formation['luck'], string, string, string, string, string, string])

const fits = (wanted: string, sign: string | number) =>
  wanted === '-' || (sign !== '' && wanted.includes(String(sign)))

function fixedFormations({ id, door, god, heaven, earth }: ReadPalace): Formation[] {
  return rules.flatMap(([name, luck, above, below, doors, gods, places, text]) => {
    const stem = [...heaven].find((each) => above.includes(each))
    const under = [...earth].find((each) => fits(below, each))
    if (!stem || !under || !fits(doors, door) || !fits(gods, god) || !fits(places, id)) return []
    const basis = [
      below === '-' ? stem : `${stem}加${under}`,
      `${door}门`,
      gods === '-' ? '' : godSenses[god]!.fullName,
      places === '-' ? '' : `${palaceOf(id).trigram}宫`,
    ]
    return [{ name, luck, text, basis: basis.filter(Boolean).join('，') }]
  })
}

/** Name, luck, heaven stem, earth stem. 值符 is the stem that hides its 甲. */
const byRole = `
欢怡 吉 乙丙丁 值符 谋事和悦，彼此欢喜。
相佐 吉 值符 乙丙丁 有人辅佐，宜调派人手。
飞宫格 凶 值符 庚 宜静不宜动，先动手的失败。
伏宫格 凶 庚 值符 不宜出门，百事不宜。
飞干格 凶 日干 庚 相争两伤，出行多灾。
伏干格 凶 庚 日干 容易被人所制，忌出行。
岁格 凶 庚 年干 百事不利；等的人就要到。
月格 凶 庚 月干 百事不利；等的人就要到。
时格 凶 庚 时干 百事不利；等的人就要到。
悖格 凶 丙 时干 头绪纷乱，宜固守，不宜举事。`

const roleRules = byRole
  .trim()
  .split('\n')
  .map((row) => row.split(' ') as [string, Formation['luck'], string, string, string])

function roleFormations({ heaven, earth }: ReadPalace, cast: ReadCast): Formation[] {
  const roles: Record<string, string> = {
    值符: hidingStem(cast.pillar),
    年干: stemOnBoard(cast.year),
    月干: stemOnBoard(cast.month),
    日干: stemOnBoard(cast.day),
    时干: stemOnBoard(cast.hour),
  }
  return roleRules.flatMap(([name, luck, above, below, text]) => {
    const stem = [...heaven].find((each) => (roles[above] ?? above).includes(each))
    const under = [...earth].find((each) => (roles[below] ?? below).includes(each))
    if (!stem || !under || stem === under) return []
    const told = [above, below].flatMap((role) => (roles[role] ? [`${roles[role]}为${role}`] : []))
    return [{ name, luck, text, basis: [`${stem}加${under}`, ...told].join('，') }]
  })
}

/** 奇仪相合 */
function unionsOf({ door, heaven, earth }: ReadPalace): Formation[] {
  if (!['开', '休', '生'].includes(door)) return []
  return [...heaven].flatMap((above) =>
    [...earth].flatMap((below): Formation[] =>
      stemsCombine(above, below)
        ? [
            {
              name: '奇仪相合',
              luck: '吉',
              text: '百事都有和合之象。',
              basis: `${above}加${below}，${door}门`,
            },
          ]
        : [],
    ),
  )
}

export const formationsOf = (palace: ReadPalace, cast: ReadCast): Formation[] => [
  ...fixedFormations(palace),
  ...unionsOf(palace),
  ...roleFormations(palace, cast),
]
