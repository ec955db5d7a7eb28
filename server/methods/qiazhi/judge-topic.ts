import type { NyrsResult } from '../../../contracts/qiazhi.ts'
import type { Sparse } from '../../../contracts/shape.ts'
import { branchRelation, trines } from '../../calendar/branch-relations.ts'
import { seasonalState } from '../../calendar/element-relation.ts'
import { branchElement, voidBranches } from '../../calendar/ganzhi.ts'
import type { FourPillars } from '../../calendar/pillars.ts'
import { palacesFrom, starOn } from './palm.ts'
import type { Topic } from './topics.ts'

/** The palace from which a relative's own twelve are counted. */
const subjectPalaces: Record<string, string> = {
  配偶: '妻妾',
  子女: '男女',
  父母: '相貌',
  兄弟: '兄弟',
}

const palaceAt = (base: string, name: string): string =>
  Object.entries(palacesFrom(base)).find(([, palace]) => palace === name)![0]

const starPoints = { 吉: 1, 中: 0, 凶: -1 }
const seasonPoints: Record<string, number> = { 旺: 1, 相: 1, 休: 0, 囚: -1, 死: -1 }

/** Of the stars whose names would offend whoever is asked about. */
const starSenses: Record<string, string> = {
  天厄: '（旧名，指多波折）',
  天破: '（旧名，指多变动）',
  天奸: '（旧名，指心思多）',
  天孤: '（旧名，指喜欢独处）',
  天刃: '（旧名，指性子急）',
}

/** Their names are old, and the last one frightens. */
const seasonSenses: Record<string, string> = {
  旺: '气最足',
  相: '气足',
  休: '气平',
  囚: '气弱',
  死: '气最弱',
}

const tiers = [
  { key: 'green', level: '吉', tierText: '用神得力，往好处走。' },
  { key: 'yellow', level: '平', tierText: '用神平平，有利有弊。' },
  { key: 'red', level: '凶', tierText: '用神无力，要多费心。' },
] as const

const relationTexts: Record<string, string> = {
  六冲: '相冲，事情有变动',
  六合: '相合，有人成全',
  三合: '同局，有帮手',
  相刑: '相刑，多费周折',
  相害: '相害，防暗中妨碍',
  同支: '同位，力量加重',
}

const pillarLabels = { year: '年', month: '月', day: '日', hour: '时' }

/**
 * One palace answers one question, counted from the 命宫 of 四时占. The books have no rule for single matters: the points
 * for its star, its season, void, clash and bond, and the three steps made of them, are ours.
 */
export function judgeTopic(
  { year, month, day, hour }: FourPillars,
  base: string,
  topic: Topic,
  subject: string,
): Sparse<NyrsResult> {
  const own = subjectPalaces[subject]
  // The first one's name says already that it is one.
  const palace = topic.palace === '命宫' ? '命宫' : `${topic.palace}宫`
  const branch = palaceAt(own ? palaceAt(base, own) : base, topic.palace)
  const element = branchElement(branch)
  const star = starOn(branch)
  const season = seasonalState(element, month[1]!)
  const pillars = Object.entries({ year, month, day, hour }) as [keyof FourPillars, string][]
  const relations = pillars
    .map(([name, pillar]) => ({
      label: `${pillarLabels[name]}支${pillar[1]!}`,
      relation: branchRelation(pillar[1]!, branch),
    }))
    .filter(({ relation }) => relation)
  const having = (kind: string) => relations.filter(({ relation }) => relation === kind)
  const clashes = having('六冲')
  const isVoid = voidBranches(day).includes(branch)
  const trine = trines.find((each) => each.includes(branch))!
  const isWhole = [...trine].every(
    (each) => each === branch || pillars.some(([, pillar]) => pillar[1] === each),
  )
  const points =
    starPoints[star.luck] +
    seasonPoints[season]! +
    (isVoid ? -1 : 0) +
    (clashes.length ? -1 : 0) +
    (having('六合').length || isWhole ? 1 : 0)
  const tier = points > 0 ? 0 : points < 0 ? 2 : 1
  const { key, level, tierText } = tiers[tier]
  return {
    yongshen: {
      palace: topic.palace,
      branch,
      wuxing: element,
      subjectNote: own ? `为${subject}占：从${own}宫起，另数十二宫。` : '',
    },
    tier: { key, level },
    topic: { name: `占${topic.name}`, useDesc: `取${palace}，${topic.sense}。` },
    conclusion: { tierText, rules: [], summary: topic.says[tier] },
    analysis: {
      wangShuai: {
        desc: `${palace}在${branch}，${star.name}星${star.luck}${starSenses[star.name] ?? ''}；${element}在${month[1]!}月为${season}（${seasonSenses[season]!}）`,
      },
      // A language model reads the sentence without its flag.
      kong: { kong: isVoid, desc: isVoid ? `${branch}落日空（暂时落空），过了这一旬才落实` : '' },
      faDong: {
        dong: clashes.length > 0,
        desc: clashes.length ? `${clashes.map(({ label }) => label).join('、')}冲${branch}，事情会动。` : '',
      },
      sizhuZuoyong: {
        pairWise: relations.map(({ label, relation }) => ({
          items: [{ text: `${label}与${branch}` }, { text: relationTexts[relation]! }],
        })),
        sanHe: isWhole ? [`${trine}会齐，力量合在一处`] : [],
      },
    },
  }
}
