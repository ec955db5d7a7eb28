import { datesShown } from '../dates-shown.ts'
import {
  chapterOfLuck,
  shortPalaceName,
  ziweiMutagens,
  type ZiweiCenter,
  type ZiweiPalace,
  type ZiweiStar,
} from './chart.ts'
import type { ZiweiClassicalSaying, ZiweiEffect, ZiweiKnowledge, ZiweiSayings } from './readings.ts'

/**
 * The life book (紫微命书): a chart and its readings as chapters. The result page builds it on the device and the
 * server for a page of its own, from the same source.
 */

export interface ZiweiBookBlock {
  /** A paragraph, a heading, a quotation, or lines that stay folded until somebody wants them. */
  t: 'p' | 'sub' | 'q' | 'fold'
  text: string
}

export interface ZiweiBookChapter {
  /** "壹 · 命主基本信息" */
  title: string
  blocks: ZiweiBookBlock[]
}

/** Readings may still be on their way, or have failed: the book then holds what the chart itself says. */
export interface ZiweiBookSource extends Partial<
  Pick<
    ZiweiKnowledge,
    'interpretData' | 'yunshiData' | 'extendedPatternsData' | 'enhancedShengongData' | 'classicalDuanyuData'
  >
> {
  palaces?: readonly ZiweiPalace[]
  center?: Partial<ZiweiCenter>
  clientName?: string
  sex?: string
  birthDate?: string
  hourZhi?: string
  batchPalaceDuanyuMap?: ZiweiSayings['palaceDuanyu']
  batchYunxianDuanyu?: ZiweiSayings['yunxian']
  batchHeluoJifa?: ZiweiSayings['heluoJifa']
}

type Blocks = (ZiweiBookBlock | ZiweiBookBlock[])[]

const numerals = ['壹', '贰', '叁', '肆', '伍', '陆', '柒', '捌', '玖', '拾', '拾壹', '拾贰']
const space = '\u3000'

const p = (text: string): ZiweiBookBlock => ({ t: 'p', text })
const sub = (text: string): ZiweiBookBlock => ({ t: 'sub', text })
const q = (text: string): ZiweiBookBlock => ({ t: 'q', text })
/** The first line names the others. */
const fold = (title: string, lines: readonly string[]): ZiweiBookBlock => ({
  t: 'fold',
  text: lines.length ? [title, ...lines].join('\n') : '',
})

/** A label with what belongs to it, or nothing. */
const after = (label: string, text: string | undefined, end = '') => (text ? label + text + end : '')
const listed = (names: readonly string[]) => names.join('、')
const namesOf = (stars: readonly { name: string }[]) => listed(stars.map(({ name }) => name))

/** The order in which people read them. */
const ziweiPalaceOrder = [
  ...['命宫', '兄弟', '夫妻', '子女', '财帛', '疾厄'],
  ...['迁移', '交友', '官禄', '田宅', '福德', '父母'],
]

/** Palaces in the order of `ziweiPalaceOrder`; those that the chart lacks are left out. */
const orderZiweiPalaces = (palaces: readonly ZiweiPalace[]) =>
  ziweiPalaceOrder.flatMap((entry) => {
    const palace = palaces.find(({ name }) => shortPalaceName(name) === shortPalaceName(entry))
    return palace ? [{ entry, palace }] : []
  })

const largeStars = ({ majorStars, minorStars }: ZiweiPalace) => [...majorStars, ...minorStars]
const isChanged = ({ mutagen }: ZiweiStar) => Boolean(mutagen)
const mutagenOf = ({ name, mutagen }: ZiweiStar) => `${name}化${mutagen.replace('化', '')}`

const soulPalaceOf = ({ palaces = [] }: ZiweiBookSource) =>
  palaces.find(({ isSoulPalace }) => isSoulPalace) ??
  palaces.find(({ name }) => shortPalaceName(name) === '命')

/** All of them, as in the chart: some have two. */
const mainStarsOf = (source: ZiweiBookSource) =>
  namesOf(source.interpretData?.soulStars ?? []) ||
  namesOf(soulPalaceOf(source)?.majorStars ?? []) ||
  '无主星'

/** The kind of saying by which a palace tells that it speaks of another time than today. */
const timeNote = '提示'

/** Once for all palaces that wait until a child has grown up, or look back. */
function palacesOfOtherTimes({ batchPalaceDuanyuMap = {} }: ZiweiBookSource): Blocks {
  const notes = Object.entries(batchPalaceDuanyuMap).flatMap(([palace, said]) =>
    said.filter(({ category }) => category === timeNote).map(({ description }) => ({ palace, description })),
  )
  const [first] = notes
  return first ? [p(`${listed(notes.map(({ palace }) => palace))}：${first.description}`)] : []
}

/**
 * What is said of a palace. The birth's 四化 have a chapter of their own, and where a palace sends its own (飞星) is for
 * those who practise: four such lines a palace would bury all others.
 */
function sayingsOf(
  { batchPalaceDuanyuMap = {}, interpretData }: ZiweiBookSource,
  name: string,
): ZiweiBookBlock[] {
  const found = [name, `${name}宫`, name.replace(/宫$/, '')].find((key) => batchPalaceDuanyuMap[key])
  const isTold = Boolean(interpretData?.sihuaList.length)
  const said = (found ? batchPalaceDuanyuMap[found]! : []).filter(({ description }) => description)
  const flights = said.filter(({ category }) => category === '飞星四化')
  const others = said.filter(
    ({ category }) => !['飞星四化', timeNote].includes(category) && !(isTold && category === '生年四化'),
  )
  return [
    ...others.map(({ description }) => q(description)),
    ...(flights.length
      ? [
          fold(
            '宫干飞化',
            flights.map(({ description }) => description),
          ),
        ]
      : []),
  ]
}

function aboutThePerson(source: ZiweiBookSource): Blocks {
  const { center = {}, clientName, sex, birthDate, hourZhi, interpretData } = source
  return [
    p(`姓名：${clientName || '命主'}${space}性别：${sex || '—'}`),
    p(`出生：${datesShown(birthDate || '—')}${space}时辰：${hourZhi || '—'}时`),
    p(`五行局：${center.fiveElementsClass || '—'}${space}命宫主星：${mainStarsOf(source)}`),
    p(after('农历：', center.lunarDate)),
    p(after('干支：', center.chineseDate)),
    p(after('命主星：', center.soul, after(`${space}身主星：`, center.body))),
    q(interpretData?.soulStars[0]?.description ?? ''),
  ]
}

const inPlainWords = ({ interpretData }: ZiweiBookSource): Blocks =>
  (interpretData?.chartInsights.plainSummary ?? []).map(p)

function aboutSoulPalace(source: ZiweiBookSource): Blocks {
  const { soulStars = [], soulMinorStars = [] } = source.interpretData ?? {}
  const said = sayingsOf(source, '命宫')
  const effect = soulStars[0]?.effect
  const blocks = [
    !said.length && effect ? [sub('主星效应'), q(effect)] : [],
    soulMinorStars.length
      ? [
          sub('命宫辅星'),
          ...soulMinorStars.map((star) =>
            p(`• ${star.name}${after('（', star.type, '）')}${after('：', star.effect)}`),
          ),
        ]
      : [],
    said.length ? [sub('命宫断语'), ...said] : [],
  ].flat()
  return blocks.length ? blocks : [p(`命宫${mainStarsOf(source)}坐守。`)]
}

const palaceByPalace = (source: ZiweiBookSource): Blocks => [
  ...palacesOfOtherTimes(source),
  ...orderZiweiPalaces(source.palaces ?? []).map(({ entry, palace }) => {
    const { name, majorStars, minorStars } = palace
    const main = majorStars.map((star) => star.name + after('(', star.brightness, ')'))
    const changed = largeStars(palace).filter(isChanged).map(mutagenOf)
    const title = [
      `${shortPalaceName(name)}宫`,
      `主星：${listed(main) || '空宫'}`,
      after('辅星：', namesOf(minorStars)),
      after('四化：', listed(changed)),
    ]
    const own = sayingsOf(source, name)
    const said = own.length ? own : sayingsOf(source, entry)
    return [
      sub(title.filter(Boolean).join(space)),
      ...(entry === '命宫' ? [p('断语见「命宫格局总论」。')] : said),
    ]
  }),
]

function transformations({ interpretData, palaces = [] }: ZiweiBookSource): Blocks {
  if (interpretData?.sihuaList.length)
    return interpretData.sihuaList.map(({ star, tag, palace, nature, effect }) => [
      sub(`${star}化${tag} 入 ${palace.replace(/宫$/, '')}宫【${nature === '吉' ? '吉' : '凶'}】`),
      q(effect),
    ])
  return palaces.flatMap((palace) =>
    largeStars(palace)
      .filter(isChanged)
      .map((star) => p(`• ${mutagenOf(star)} 在 ${palace.name.replace(/宫$/, '')}宫`)),
  )
}

function patterns({ interpretData, extendedPatternsData = [] }: ZiweiBookSource): Blocks {
  const found = interpretData?.patterns ?? []
  const isTold = (name: string) => found.some((each) => each.name === name.replace('三奇嘉会', '三奇加会'))
  return [
    ...found.map(({ name, level, description, evidence }) => [
      sub(`◆ ${name}${after('【', level, '】')}`),
      p(description),
      q(after('盘面依据：', evidence)),
    ]),
    ...extendedPatternsData
      .filter(({ name }) => !isTold(name))
      .map(({ name, description }) => q(`◆ ${name}${after('：', description)}`)),
  ]
}

/** Lines on one palace are left out once they stand with the palace. */
function oldBooks({ classicalDuanyuData = [], batchPalaceDuanyuMap = {} }: ZiweiBookSource): Blocks {
  const hidden = ['生年四化', ...(Object.keys(batchPalaceDuanyuMap).length ? ['直断古籍'] : [])]
  const groups = new Map<string, ZiweiClassicalSaying[]>()
  for (const saying of classicalDuanyuData) {
    const category = saying.category || '其他'
    if (!hidden.includes(category)) groups.set(category, [...(groups.get(category) ?? []), saying])
  }
  return [...groups].map(([category, sayings]) => [
    sub(category),
    ...sayings.flatMap(({ name, title, description, text, duanyu }) => {
      const said = description || text || duanyu
      const label = name || title
      return said ? [p(label === '古籍断语' ? '' : after('▪ ', label)), q(said)] : []
    }),
  ])
}

/** The fields of life of which something is said. */
const fieldsOf = ({ career, wealth, love, health }: ZiweiEffect) =>
  p(
    [after('事业：', career), after('财运：', wealth), after('感情：', love), after('健康：', health)]
      .filter(Boolean)
      .join(space),
  )

const pillarOf = ({ stemBranch, stem, branch }: { stemBranch: string; stem: string; branch: string }) =>
  stemBranch || stem + branch

function runningTimes(source: ZiweiBookSource): Blocks {
  const { yunshiData, batchYunxianDuanyu = [], enhancedShengongData } = source
  const { decadalInfo, yearlyInfo, xiaoxianInfo } = yunshiData ?? {}
  const blocks: Blocks = []
  if (decadalInfo) {
    const { palaceName, mainStarName, palaceEffect, stem, stemOverview, mainStarEffect } = decadalInfo
    blocks.push(
      sub(
        `当前大限：${pillarOf(decadalInfo)}限${space}落${palaceName}${after(`${space}主星：`, mainStarName)}`,
      ),
    )
    if (palaceEffect) blocks.push(q(palaceEffect.summary), fieldsOf(palaceEffect), q(palaceEffect.advice))
    if (stemOverview)
      blocks.push(
        sub(`大限天干「${stem}」四化`),
        q(stemOverview.summary),
        stemOverview.sihua.map(({ star, type, effect }) => p(`• ${star}化${type}：${effect}`)),
      )
    if (mainStarEffect)
      blocks.push(sub(`大限主星「${mainStarName}」效应`), q(mainStarEffect.summary), fieldsOf(mainStarEffect))
  }
  if (yearlyInfo) {
    const { branchEffect, stemEffect } = yearlyInfo
    blocks.push(sub(`流年：${pillarOf(yearlyInfo)}年`), q(branchEffect?.traits ?? ''))
    if (stemEffect) blocks.push(fieldsOf(stemEffect), q(stemEffect.summary))
  }
  if (xiaoxianInfo) {
    const { palaceName, palaceEffect } = xiaoxianInfo
    blocks.push(sub(`小限：${pillarOf(xiaoxianInfo)}${space}落${palaceName}`))
    if (palaceEffect) blocks.push(q(palaceEffect.summary), fieldsOf(palaceEffect))
  }
  // What stands above already isn't said again.
  const told = [decadalInfo && '大限化', yearlyInfo && '流年命宫', xiaoxianInfo && '小限'].filter(Boolean)
  const further = batchYunxianDuanyu.filter(({ name }) => !told.some((each) => name.startsWith(each!)))
  if (further.length)
    blocks.push(
      sub('本盘运限叠加（大限四化·流年踏宫·小限）'),
      further.map(({ name, description }) => p(`• ${after('', name, '：')}${description}`)),
    )
  if (enhancedShengongData) {
    const { palaceName, mainStars, effect } = enhancedShengongData
    blocks.push(
      sub(`身宫解读${after('（', palaceName, '）')}`),
      p(after('身宫主星：', namesOf(mainStars))),
      q(effect),
    )
  }
  return blocks
}

function heluo({ batchHeluoJifa }: ZiweiBookSource): Blocks {
  const { qishuwei = [], sanxiong = [], topics = [], zhuanji = [] } = batchHeluoJifa ?? {}
  const parts = [
    ['气数位总断（官禄应命·命应财·财应官）', qishuwei.map(({ description }) => `• ${description}`)],
    [
      '同步断诀·忌星三凶位',
      sanxiong.map(
        ({ name, description }) => `• ${after('', name.replace('同步断诀·', ''), '：')}${description}`,
      ),
    ],
    [
      '主题断事（行业·进财·升迁·合伙·出国·考试·文书）',
      topics.map(({ topic, description }) => `•【${topic}】${description}`),
    ],
    ['飞星转忌链（禄随忌走·忌之归宿）', zhuanji.map(({ name, description }) => `• ${name}：${description}`)],
  ] as const
  const told = parts.filter(([, lines]) => lines.length)
  if (!told.length) return []
  return [
    q(
      `河洛法以四化看契机：任一宫之第九宫为其“气数位”，气数位宫干所化${ziweiMutagens.join('')}回应本宫吉凶；父疾线为文书线主名，兄友线为成就线主利。以下各条均由本盘宫干飞化确定性推得，附推理依据。`,
    ),
    ...told.map(([title, lines]) => [sub(title), ...lines.map(p)]),
  ]
}

const chapters: [title: string, write: (source: ZiweiBookSource) => Blocks][] = [
  ['命主基本信息', aboutThePerson],
  ['命盘速览（白话）', inPlainWords],
  ['命宫格局总论', aboutSoulPalace],
  ['十二宫位详解', palaceByPalace],
  ['四化飞星解读', transformations],
  ['格局论断', patterns],
  ['古籍断语辑要', oldBooks],
  [chapterOfLuck, runningTimes],
  ['河洛四化断诀', heluo],
]

/** Chapters that have nothing to say are left out, and don't use up a number. */
export const buildZiweiLifeBook = (source: ZiweiBookSource): ZiweiBookChapter[] =>
  chapters
    .map(([title, write]) => ({
      title,
      blocks: write(source)
        .flat()
        .filter(({ text }) => text),
    }))
    .filter(({ blocks }) => blocks.length)
    .map(({ title, blocks }, at) => ({ title: `${numerals[at]} · ${title}`, blocks }))
