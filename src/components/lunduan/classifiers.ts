import type { LunduanDomain } from '@contracts/bazi/lunduan-domains'
import { formatContent, lunduanGenericTitles } from './statements'

/**
 * Where a statement belongs and what it is called, told by its words alone. The first rule that matches counts. Nothing
 * calls these functions yet.
 */

type Rules = readonly (readonly [key: string, words: RegExp])[]

const matching = (rules: Rules, text: string) => rules.find(([, words]) => words.test(text))?.[0]

const domains: readonly (readonly [key: LunduanDomain, words: RegExp])[] = [
  ['children', /子女|生育|子嗣|得子|食伤.*孕/],
  ['disaster', /灾|官非|意外|血光|诉讼|凶|刑罚|牢狱|官司|是非|被盗|车祸/],
  ['marriage', /婚|恋|配偶|桃花|夫|姻缘|对象|妻|感情|异性/],
  ['family', /父|母|兄弟|手足|六亲|亲属|长辈|祖业|家庭.*缘|双亲/],
  ['study', /学业|考试|升学|考研|证书|读书|学历|文凭|功名|科甲/],
  ['health', /健康|疾病|失眠|体质|脏腑|病|养生|手术|伤残|寿/],
  ['career', /事业|职业|升职|跳槽|创业|官运|仕途|职场|做官|权力|领导/],
  ['wealth', /财|投资|破财|债|收入|钱|现金流|求财|理财|经济/],
  ['fortune', /大运|流年|流月|年份|岁运|应期|月份|运程|运势/],
  ['environment', /方位|方向|城市|迁移|环境|异地|地域|外出|出国|远方/],
  ['personality', /性格|脾气|内向|外向|为人|心态|待人|处世|情绪|心性/],
  ['destiny', /格局|层次|贵|富|命局|成事|命格|成就|一生.*概/],
  ['resource', /资源|变现|路径|项目|渠道|人脉|技术钱|职位钱|贵人.*助|合作/],
]

export const classifyDomain = (first = '', second = ''): LunduanDomain =>
  (matching(domains, first + second) as LunduanDomain | undefined) ?? 'overview'

/** What doesn't match goes under the last heading. */
const subSections: Record<string, [rules: Rules, otherwise: string]> = {
  personality: [
    [
      ['action', /决策|行动|抗压|执行|魄力|冲劲|犹豫|拖延|果断/],
      ['social', /社交|人际|沟通|表达|独|热闹|朋友|合群|内敛|口才|待人/],
    ],
    'structure',
  ],
  destiny: [
    [
      ['phase', /早年|中年|晚年|阶段|先苦后甜|先甜后苦|起势|转折/],
      ['pattern', /化格|从格|专旺|特殊|曲直|炎上|稼穑|从革|润下|一行/],
    ],
    'level',
  ],
  career: [
    [
      ['event', /升职|跳槽|转行|离职|年份|创业|辞职|入职|合伙/],
      ['ability', /能力|优势|领导力|组织|谈判|专业|深耕|技术.*强|管理/],
      ['title', /职位|层级|地位|段位|品级|官阶|几品|级别/],
    ],
    'path',
  ],
  wealth: [
    [
      ['level', /等级|估值|量级|阶层|巅峰|总.*财|一生.*财|财富.*层/],
      ['risk', /破财|债|亏损|耗财|散财|被骗/],
      ['stability', /稳定|守财|现金流|波动|大进大出|起伏/],
      ['asset', /房产|不动产|资产|祖产|股权|分红|积累/],
    ],
    'source',
  ],
  marriage: [
    [
      ['risk', /离|分居|第三者|冷战|争吵|婚变|外遇/],
      ['after', /婚后|相处|家务|主导|强势|磨合|夫.*生活/],
      ['profile', /对象|配偶|画像|另一半|长相|脾气/],
    ],
    'time',
  ],
  family: [
    [
      ['peer', /兄弟|同辈|朋友|姐妹|手足/],
      ['elder', /长辈|祖|贵人|晚年.*靠|依靠|叔伯|姑姨/],
    ],
    'parents',
  ],
  children: [[['edu', /教养|前途|学业.*子|成就.*子|孝顺|出息|子女.*帮/]], 'child'],
  study: [
    [
      ['exam', /考试|学历|考研|考公|证书|文凭|金榜/],
      ['skill', /技能|特长|终身|手艺|才艺|专长|实操/],
    ],
    'ability',
  ],
  health: [
    [
      ['risk', /疾病|恢复|风险|反复|预警|手术|癌|重病/],
      ['mental', /焦虑|抑郁|情绪|心理|压力|失眠|精神|烦躁/],
      ['remedy', /养生|调理|运动|饮食|作息|锻炼|保养|食疗/],
    ],
    'body',
  ],
  disaster: [
    [
      ['advice', /化解|建议|避险|宜|佩戴|风水|趋吉/],
      ['lawsuit', /官司|诉讼|处罚|纠纷|口舌|是非|小人|官非/],
    ],
    'accident',
  ],
  fortune: [
    [
      ['month', /月运|月份|流月|哪.*月|几月/],
      ['keyyear', /关键|预警|年份|流年|哪.*年/],
    ],
    'current',
  ],
  environment: [[['industry', /行业|赛道|领域|产业|互联网|金融|教育|医疗/]], 'place'],
  resource: [[['network', /人脉|贵人|借力|合作|提携|社交.*资源/]], 'path'],
  overview: [
    [
      ['material', /甲子|二十八宿|调候/],
      ['trend', /提示|今日|本年|速览/],
    ],
    'base',
  ],
}

export function classifySubCategory(domain: string, first = '', second = ''): string {
  if (!Object.hasOwn(subSections, domain)) return 'base'
  const [rules, otherwise] = subSections[domain]!
  return matching(rules, first + second) ?? otherwise
}

const patternTitles: Rules = [
  ['从财格', /从财/],
  ['从杀格', /从杀|从官杀/],
  ['从儿格', /从儿/],
  ['从旺格', /从旺格|专旺|从强/],
  ['从弱格', /从弱|从势/],
  ['化格', /化气格|化格/],
  ['官杀混杂', /官杀混杂/],
  ['伤官见官', /伤官见官/],
  ['伤官配印', /伤官配印/],
  ['食神制杀', /食神制杀/],
  ['枭神夺食', /枭[神印]夺食/],
  ['财多身弱', /财多身弱/],
  ['比劫夺财', /比劫夺财|群比争财|群劫争财/],
  ['财旺生官', /财旺生官|财官双美/],
  ['杀印相生', /杀印相生/],
  ['贪财坏印', /贪财坏印/],
  ['日柱刑冲', /日[柱坐].*[冲克刑害]|日柱.*不配/],
  ['金白水清', /金白水清|金清|金水/],
  ['木火通明', /木火通明/],
]

const shortLabels: Record<string, string> = {
  trend: '断语',
  base: '基础',
  material: '补充',
  risk: '警示',
  advice: '建议',
  time: '应期',
  overview: '总论',
  career: '事业',
  wealth: '财运',
  marriage: '婚姻',
  health: '健康',
  disaster: '灾祸',
  children: '子女',
  study: '学业',
  personality: '性格',
  family: '六亲',
  fortune: '运势',
  environment: '方位',
  destiny: '命格',
}
const labelOf = (key: string) => (Object.hasOwn(shortLabels, key) ? shortLabels[key] : undefined)

/** A short heading: the title, else what the text itself names first, else its field of life. */
export function deriveTitle(title: string, text: string, domain: string, subCategory: string): string {
  const cleaned = title
    .replace(/[《》【】「」]/g, '')
    .trim()
    .replace(/[，。、；：:,.;]+$/, '')
    .trim()
  const named = [
    /^.{2,12}$/.exec(cleaned)?.[0],
    /^【([^】]{2,12})】/.exec(text)?.[1],
    /^([^，。；：:\s]{2,8})[：:]/.exec(text)?.[1],
  ]
  return (
    named.find((name) => name && !lunduanGenericTitles.has(name)) ??
    matching(patternTitles, text) ??
    labelOf(subCategory) ??
    labelOf(domain) ??
    '断语'
  )
}

const headings =
  /(【[^】]+】|(?:早期发展|中期发展|晚期发展|巅峰期|财富等级|事业评|整体评|总体评|综合评|重点)[：:])/

/** A long text in pieces, with its headings set apart. They are texts for a template, never markup. */
export const fmtNarrative = (text: unknown): { text: string; kind: 'plain' | 'heading' }[] =>
  typeof text === 'string'
    ? formatContent(text)
        .split(headings)
        .map((part, at) => ({ text: part, kind: at % 2 ? ('heading' as const) : ('plain' as const) }))
        .filter((piece) => piece.text)
    : []
