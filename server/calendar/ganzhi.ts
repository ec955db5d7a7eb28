import { sideOfBranch } from '../../contracts/branch-sides.ts'

/** Stems, branches and what the classical tables derive from them. Positions count from 0 (甲, 子, 甲子). */

export const stems = [...'甲乙丙丁戊己庚辛壬癸']
export const branches = [...'子丑寅卯辰巳午未申酉戌亥']

/** The sixty pillars in order, from 甲子 to 癸亥. */
export const pillars60 = Array.from({ length: 60 }, (_, at) => stems[at % 10]! + branches[at % 12]!)

export const mod = (value: number, by: number): number => ((value % by) + by) % by

export const pillarAt = (position: number): string => pillars60[mod(position, 60)]!

/** The branch some places on, or back when they are negative. */
export const branchFrom = (branch: string, places: number): string =>
  branches[mod(branches.indexOf(branch) + places, 12)]!

/** -1 for a text that is no pillar, such as 甲丑. */
export const pillarPosition = (pillar: string): number => pillars60.indexOf(pillar)

export const elements = [...'木火土金水']
export const stemElement = (stem: string): string => elements[stems.indexOf(stem) >> 1]!
const branchElements = [...'水土木木土火火土金金土水']
export const branchElement = (branch: string): string => branchElements[branches.indexOf(branch)]!

/** "正北", "东北" */
export function branchDirection(branch: string): string {
  const side = sideOfBranch(branch)
  return side.length === 1 ? `正${side}` : side
}

/** Main stem first. */
export const hiddenStems: Record<string, string[]> = {
  子: ['癸'],
  丑: ['己', '癸', '辛'],
  寅: ['甲', '丙', '戊'],
  卯: ['乙'],
  辰: ['戊', '乙', '癸'],
  巳: ['丙', '庚', '戊'],
  午: ['丁', '己'],
  未: ['己', '丁', '乙'],
  申: ['庚', '壬', '戊'],
  酉: ['辛'],
  戌: ['戊', '辛', '丁'],
  亥: ['壬', '甲'],
}

const tenGodNames = ['比肩', '劫财', '食神', '伤官', '偏财', '正财', '七杀', '正官', '偏印', '正印']

/** What a stem is to the day's stem. */
export function tenGod(dayStem: string, stem: string): string {
  const [day, other] = [stems.indexOf(dayStem), stems.indexOf(stem)]
  const relation = mod((other >> 1) - (day >> 1), 5)
  return tenGodNames[relation * 2 + ((day + other) % 2)]!
}

const growthStages = ['长生', '沐浴', '冠带', '临官', '帝旺', '衰', '病', '死', '墓', '绝', '胎', '养']
const birthBranch: Record<string, string> = {
  甲: '亥',
  乙: '午',
  丙: '寅',
  丁: '酉',
  戊: '寅',
  己: '酉',
  庚: '巳',
  辛: '子',
  壬: '申',
  癸: '卯',
}

/** The stage of a stem at a branch: yang stems go forward from their birth, yin stems back. */
export function growthStage(stem: string, branch: string): string {
  const steps = branches.indexOf(branch) - branches.indexOf(birthBranch[stem]!)
  return growthStages[mod(stems.indexOf(stem) % 2 ? -steps : steps, 12)]!
}

const nayinNames =
  '海中金 炉中火 大林木 路旁土 剑锋金 山头火 涧下水 城头土 白蜡金 杨柳木 泉中水 屋上土 霹雳火 松柏木 长流水 沙中金 山下火 平地木 壁上土 金箔金 覆灯火 天河水 大驿土 钗钏金 桑柘木 大溪水 沙中土 天上火 石榴木 大海水'.split(
    ' ',
  )

export const nayin = (pillar: string): string => nayinNames[pillarPosition(pillar) >> 1]!
export const nayinElement = (pillar: string): string => nayin(pillar).at(-1)!

/** The two branches that the pillar's decade lacks, as in "戌亥". */
export function voidBranches(pillar: string): string {
  const position = pillarPosition(pillar)
  const decade = position - (position % 10)
  return branches[mod(decade + 10, 12)]! + branches[mod(decade + 11, 12)]!
}

/** 驿马: the branch opposite the first of the three that go together. */
export const horseBranch = (branch: string): string => [...'寅亥申巳'][branches.indexOf(branch) % 4]!

export const clashBranch = (branch: string): string => branches[(branches.indexOf(branch) + 6) % 12]!

/** The double hour of a clock hour: 23:00 to 0:59 is 子. */
export const hourBranch = (hour: number): string => branches[((hour + 1) >> 1) % 12]!
