import type { ZiweiBookSource } from '@contracts/ziwei/life-book'
import type { ZiweiEffect, ZiweiKnowledge, ZiweiReadStar } from '@contracts/ziwei/readings'
import { datesShown } from '@/utils/dates/shown-time'

/** The chart and all its readings as plain text. */

export type ZiweiReportSource = ZiweiBookSource &
  Partial<Pick<ZiweiKnowledge, 'wuxingJuData' | 'monthlyData' | 'talvenceData'>>

interface Section {
  title: string
  /** None: the section and its number are left out. */
  lines: string[]
}

const heavyRule = '━'.repeat(38)
const lightRule = '─'.repeat(38)
const numerals = ['一', '二', '三', '四', '五', '六', '七', '八', '九', '十', '十一', '十二', '十三']

/** A line for what there is, and none for what there isn't. */
const line = (label: string, text: string | undefined): string[] => (text ? [label + text] : [])

/** The text when there is something that it is about. */
const when = (known: unknown, text: string): string => (known ? text : '')

type Field = Exclude<keyof ZiweiEffect, 'summary' | 'advice'>
const fields: [Field, string][] = [
  ['career', '事业：'],
  ['wealth', '财运：'],
  ['love', '感情：'],
  ['health', '健康：'],
]
const fieldsOf = (indent: string, effect: Pick<ZiweiEffect, Field>) =>
  fields.flatMap(([name, label]) => line(indent + label, effect[name]))

const withBrightness = ({ name, brightness }: Pick<ZiweiReadStar, 'name' | 'brightness'>) =>
  name + when(brightness, `（${brightness}）`)

/** "太阳·旺化忌" */
const inRow = (stars: readonly ZiweiReadStar[]) =>
  stars
    .map(
      ({ name, brightness, mutagen }) =>
        name + when(brightness, `·${brightness}`) + when(mutagen, `化${mutagen}`),
    )
    .join(' ')

const numbered = (indent: string, items: readonly { title: string; text: string }[]) =>
  items.flatMap(({ title, text }, at) => [`${indent}${at + 1}. ${title}`, `${indent}   ${text}`])

function characterByClass({ wuxingJuData: known }: ZiweiReportSource): Section {
  return {
    title: `五行局命格解读（${known?.fiveElementsClass}）`,
    lines: known
      ? [
          ...line('  概述：', known.summary),
          ...line('  性格：', known.personality),
          ...fieldsOf('  ', known),
          ...line('  命格：', known.pattern),
        ]
      : [],
  }
}

function soulStars({ interpretData }: ZiweiReportSource): Section {
  const { soulStars: stars = [], soulMinorStars: minor = [] } = interpretData ?? {}
  return {
    title: '命宫星曜',
    lines: [
      ...stars.flatMap((star) => [
        `  ▸ ${withBrightness(star)}${when(star.mutagen, ` 化${star.mutagen}`)}`,
        `    ${star.effect}`,
      ]),
      ...line('  辅曜：', minor.map(({ name, type }) => name + when(type, `[${type}]`)).join(' ')),
    ],
  }
}

const patternLines = (patterns: readonly { name: string; description: string }[] = []) =>
  patterns.flatMap(({ name, description }) => [`  ◆ ${name}`, `    ${description}`])

function oldBooks({ classicalDuanyuData = [] }: ZiweiReportSource): Section {
  const sayings = classicalDuanyuData.filter(({ category }) => category !== '生年四化')
  const named = ['飞星四化', '直断古籍']
  const groups = [...named, '其他'].map((group) => ({
    group,
    items: sayings.filter(({ category }) => (named.includes(category) ? category : '其他') === group),
  }))
  return {
    title: `古籍断语解析（${sayings.length}条）`,
    lines: groups.flatMap(({ group, items }) =>
      items.length
        ? [
            `  【${group}】（${items.length}条）`,
            ...numbered(
              '    ',
              items.map(({ name, description }) => ({ title: name, text: description })),
            ),
            '',
          ]
        : [],
    ),
  }
}

const reach = ({ interpretData }: ZiweiReportSource): Section => ({
  title: '命宫三方四正',
  lines: (interpretData?.soulSanfang ?? []).flatMap(({ name, stars }) => [
    `  ${name}：${inRow(stars) || '空宫'}`,
    ...stars.slice(0, 1).map(({ effect }) => `    ${effect}`),
  ]),
})

function bodyPalace({ interpretData, enhancedShengongData }: ZiweiReportSource): Section {
  const body = interpretData?.bodyInfo
  const guidance = enhancedShengongData?.effect
  return {
    title: `身宫（${body?.name}）`,
    lines: body
      ? [
          ...line('  主管：', body.domain),
          ...body.stars.flatMap((star) => [`  ▸ ${withBrightness(star)}`, `    ${star.effect}`]),
          ...(guidance ? [lightRule, `  身宫指引：${guidance}`] : []),
        ]
      : [],
  }
}

const allPalaces = ({ interpretData }: ZiweiReportSource): Section => ({
  title: '十二宫完整解读',
  lines: (interpretData?.allPalaces ?? []).flatMap(({ name, isSoul, isBody, isEmpty, stars, minorStars }) => [
    `  ${name}${when(isSoul, '[命]')}${when(isBody, '[身]')}  ${isEmpty ? '空宫' : inRow(stars)}`,
    ...line('  辅：', minorStars.map((star) => star.name).join(' ')),
    ...line('    ', isEmpty ? '空宫，借对宫论断' : stars[0]?.effect),
  ]),
})

const transformations = ({ interpretData }: ZiweiReportSource): Section => ({
  title: '本命四化',
  lines: (interpretData?.sihuaList ?? []).flatMap(({ tag, nature, star, palace, effect }) => [
    `  化${tag} ${when(nature, `[${nature}]`)} ${star} 在${palace}`,
    ...line('    ', effect),
  ]),
})

function runningTimes({ yunshiData }: ZiweiReportSource): Section {
  const { decadalInfo: decade, yearlyInfo: year, xiaoxianInfo: limit } = yunshiData ?? {}
  const lines: string[] = []
  if (decade) {
    const { palaceEffect, stemOverview, mainStarEffect } = decade
    lines.push(
      `  ◎ 当前大限：${decade.palaceName} · ${decade.stemBranch}限  主星：${decade.allMainStars.join('+')}`,
    )
    if (palaceEffect)
      lines.push(
        ...line('    概述：', palaceEffect.summary),
        ...fieldsOf('    ', palaceEffect),
        ...line('    建议：', palaceEffect.advice),
      )
    if (stemOverview)
      lines.push(
        `  ${lightRule}`,
        `  ${decade.stem}运四化：${stemOverview.summary}`,
        ...stemOverview.sihua.map(({ type, star, effect }) => `    化${type} ${star}：${effect}`),
      )
    if (mainStarEffect)
      lines.push(
        `  ${lightRule}`,
        `  大限主星${decade.mainStarName}：${mainStarEffect.summary}`,
        ...fieldsOf('    ', mainStarEffect),
      )
    lines.push('')
  }
  if (year) {
    const { stemEffect, branchEffect } = year
    lines.push(`  ◎ 当前流年：${year.stemBranch}年`)
    if (stemEffect)
      lines.push(...line(`    ${year.stem}年四化：`, stemEffect.summary), ...fieldsOf('    ', stemEffect))
    if (branchEffect)
      lines.push(
        ...line(`    ${year.branch}年：`, branchEffect.traits),
        ...line('    利于：', branchEffect.goodFor),
        ...line('    留意：', branchEffect.risks),
      )
    lines.push('')
  }
  if (limit?.palaceEffect)
    lines.push(
      `  ◎ 当前小限：${limit.palaceName} · ${limit.stemBranch}`,
      `    ${limit.palaceEffect.summary}`,
      ...fieldsOf('    ', limit.palaceEffect),
      '',
    )
  return { title: '运势解读', lines }
}

function month({ monthlyData }: ZiweiReportSource): Section {
  const { palaceName, stemBranch, starEffect, palaceEffect } = monthlyData ?? {}
  return {
    title: `当前流月（${palaceName} · ${stemBranch}月）`,
    lines: [
      ...(starEffect
        ? [
            ...line('  主星：', starEffect.summary),
            ...fieldsOf('  ', starEffect),
            ...line('  建议：', starEffect.advice),
          ]
        : []),
      ...(palaceEffect
        ? [lightRule, ...line('  宫位：', palaceEffect.summary), ...fieldsOf('  ', palaceEffect)]
        : []),
    ],
  }
}

const rootsOfStar = {
  ming: '命宫·初印象',
  shen: '身宫·行为主导',
  fu: '福德·思维模式',
  ji: '疾厄·情绪身心',
  taisui: '太岁·本性原型',
}
const themes = { marriage: '婚姻', career: '事业', wealth: '财运', health: '健康' }

function notes({ talvenceData }: ZiweiReportSource): Section {
  const { biaoli, combos = [], sandai = [], shiduan = {} } = talvenceData ?? {}
  const verdicts = (indent: string, items: typeof combos) =>
    numbered(
      indent,
      items.map(({ palace, title, verdict }) => ({
        title: when(palace, `[${palace}宫] `) + title,
        text: verdict,
      })),
    )
  const told = Object.entries(themes).flatMap(([key, theme]) =>
    shiduan[key]?.length ? [{ theme, items: shiduan[key] }] : [],
  )
  const total = told.reduce((sum, { items }) => sum + items.length, 0)
  const blocks = [
    biaoli
      ? [
          `  ▣ 主星双象·五宫根性（${biaoli.starName}）`,
          ...line('    · 外象·陌生视角：', biaoli.outer),
          ...line('    · 内象·六合真心：', biaoli.inner),
          ...Object.entries(rootsOfStar).flatMap(([key, label]) =>
            line(`    · ${label}：`, biaoli.five[key]),
          ),
        ]
      : [],
    combos.length ? [`  ▣ 星曜组合·格局识别（${combos.length}条）`, ...verdicts('    ', combos)] : [],
    sandai.length
      ? [`  ▣ 三代四化叠合·生年/大运/流年（${sandai.length}条）`, ...verdicts('    ', sandai)]
      : [],
    told.length
      ? [
          `  ▣ 主题断语·人生四柱（${total}条）`,
          ...told.flatMap(({ theme, items }) => [
            `    【${theme}】（${items.length}条）`,
            ...verdicts('      ', items),
          ]),
        ]
      : [],
  ].filter((block) => block.length)
  return {
    title: 'Talvence笔记·深度解读',
    lines: blocks.flatMap((block, at) => (at ? ['', ...block] : block)),
  }
}

function heluo({ batchHeluoJifa }: ZiweiReportSource): Section {
  const { qishuwei = [], sanxiong = [], topics = [], zhuanji = [] } = batchHeluoJifa ?? {}
  const group = (title: string, lines: string[]) => (lines.length ? [`  ▣ ${title}`, ...lines] : [])
  return {
    title: '河洛四化断诀',
    lines: [
      ...group(
        '气数位总断',
        qishuwei.map(({ description }) => `    • ${description}`),
      ),
      ...group(
        '同步断诀·忌星三凶位',
        sanxiong.map(({ description }) => `    • ${description}`),
      ),
      ...group(
        '主题断事',
        topics.map(({ topic, description }) => `    •【${topic}】${description}`),
      ),
      ...group(
        '飞星转忌链',
        zhuanji.map(({ name, description }) => `    • ${name}：${description}`),
      ),
    ],
  }
}

const sections: ((source: ZiweiReportSource) => Section)[] = [
  characterByClass,
  soulStars,
  ({ interpretData }) => ({ title: '命盘格局', lines: patternLines(interpretData?.patterns) }),
  ({ extendedPatternsData: found }) => ({
    title: `扩展格局检测（${found?.length}项）`,
    lines: patternLines(found),
  }),
  oldBooks,
  reach,
  bodyPalace,
  allPalaces,
  transformations,
  runningTimes,
  month,
  notes,
  heluo,
]

function head({ center = {}, clientName, sex, birthDate, hourZhi }: ZiweiReportSource): string[] {
  return [
    `╔${'═'.repeat(38)}╗`,
    `║${' '.repeat(8)}紫 微 斗 数 命 盘 报 告${' '.repeat(8)}║`,
    `╚${'═'.repeat(38)}╝`,
    '',
    `命主：${clientName || '未命名'}`,
    `性别：${sex || '—'}`,
    `出生：${datesShown(birthDate || '—')} ${hourZhi ?? ''}时`,
    ...line('农历：', center.lunarDate),
    ...line('干支：', center.chineseDate),
    ...line('五行局：', center.fiveElementsClass),
    ...line('命主星：', center.soul),
    ...line('身主星：', center.body),
    ...line('命宫：', center.soulPalace),
    ...line('身宫：', center.bodyPalace),
    '',
  ]
}

/** Empty when there is no chart. */
export function buildZiweiReport(source: ZiweiReportSource, writtenAt: Date): string {
  if (!source.palaces?.length) return ''
  const told = sections.map((write) => write(source)).filter(({ lines }) => lines.length)
  return [
    ...head(source),
    ...told.flatMap(({ title, lines }, at) => [
      ...[heavyRule, `${numerals[at]}、${title}`, heavyRule, ...lines],
      // Some sections end their last group with a gap of their own.
      ...(lines.at(-1) ? [''] : []),
    ]),
    heavyRule,
    `报告生成时间：${writtenAt.toLocaleString('zh-CN')}`,
    '本报告由Quelvan排盘 · 紫微斗数系统生成，仅供参考。',
    heavyRule,
  ].join('\n')
}
