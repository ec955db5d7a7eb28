import type { QimenPalaceDetail } from '@contracts/qimen/palace-detail'

/** The reading of a palace as headings, rows and lines, in the order in which practitioners read it. */

export type SectionTone = 'plain' | 'accent' | 'success' | 'gold' | 'warning' | 'danger'

export interface SectionTag {
  text: string
  tone: SectionTone
}

export interface SectionRow {
  /** "" for lines as wide as the sheet. */
  label: string
  tags: SectionTag[]
  lines: string[]
}

export interface PalaceSection {
  title: string
  tags: SectionTag[]
  rows: SectionRow[]
}

type Detail = QimenPalaceDetail

const tag = (text: string, tone: SectionTone = 'plain'): SectionTag[] => (text ? [{ text, tone }] : [])
const line = (label: string, text: string): string[] => (text ? [label + text] : [])
const row = (label: string, lines: string[], tags: SectionTag[] = []): SectionRow[] =>
  tags.length || lines.some(Boolean) ? [{ label, tags, lines: lines.filter(Boolean) }] : []

/** 吉 and 大吉, 凶 and 大凶; whatever else is said lies between. */
function toneOfLuck(luck: string): SectionTone {
  if (luck.includes('吉') && !luck.includes('凶')) return 'success'
  return luck.includes('凶') && !luck.includes('吉') ? 'danger' : 'gold'
}

const goodStates = { star: ['生入', '克入', '比和'], door: ['交和', '结义', '比和'] }

function toneOfState(state: string, of: keyof typeof goodStates): SectionTone {
  if (goodStates[of].includes(state)) return 'success'
  return ['伏吟', '伏吟比和'].includes(state) ? 'gold' : 'danger'
}

/** Which way a star's force goes. */
function movementOf(state: string): string {
  if (/[生克]入/.test(state)) return '↑进神'
  return /[生克]出/.test(state) ? '↓退神' : ''
}

const patternRows = ({ gejuList }: Detail) =>
  gejuList.flatMap((pattern) => {
    const { comboKey, shortName, name, jigong, type, geju } = pattern
    const verdict = type || geju
    return row(
      comboKey || shortName || name || '格局',
      [
        pattern.hanyi || pattern.gushu,
        pattern.duanyu || pattern.miaoshu,
        ...line('应用：', pattern.xiangyi || pattern.yingyong),
      ],
      [
        ...tag(comboKey && shortName),
        ...tag(jigong ? '寄宫' : ''),
        ...tag(verdict, geju ? toneOfLuck(geju) : 'plain'),
      ],
    )
  })

interface ReadStem {
  char: string
  detail: string
  luogong: Detail['stemSkyLuogong']
  luogongGeju: Detail['stemSkyLuogongGeju']
}

/** "天干 庚(长生) · 火入水池" */
function stemSection(label: string, stem: ReadStem | null): PalaceSection[] {
  if (!stem?.char) return []
  const { char, detail, luogong, luogongGeju: pattern } = stem
  const place = luogong?.name ? `(${luogong.name})` : ''
  const state = [pattern?.guanxi, pattern?.jixiong].filter(Boolean).join(' · ')
  return [
    {
      title: `${label} ${char}${place}${pattern?.gejuName ? ` · ${pattern.gejuName}` : ''}`,
      tags: tag(state, toneOfLuck(pattern?.jixiong ?? '')),
      rows: row('', [
        detail,
        luogong?.note ?? '',
        ...line('断语：', pattern?.duanyu ?? ''),
        ...line('应用：', pattern?.yingyong ?? ''),
      ]),
    },
  ]
}

function starRow({ star }: Detail): SectionRow[] {
  if (!star?.name) return []
  const { zhuangtai: state = '', duanyu = '' } = star.luogongZhuangtai ?? {}
  return row(
    star.fullName || `天${star.name}星`,
    [
      duanyu,
      star.yuanming,
      ...line('概念：', star.description),
      ...line('性情：', star.xingqing),
      ...line('人物：', star.renwu),
      ...line('人体：', star.renti),
      ...line('行运：', star.xingyun.replaceAll('\n', '；')),
    ],
    [...tag(state, toneOfState(state, 'star')), ...tag(movementOf(state))],
  )
}

function doorRow({ door, doorHexie }: Detail): SectionRow[] {
  if (!door?.name) return []
  const { zhuangtai: state = '', duanyu = '' } = door.luogongZhuangtai ?? {}
  return row(
    door.fullName || door.name,
    [doorHexie, ...line('落宫：', duanyu), door.description],
    tag(state, toneOfState(state, 'door')),
  )
}

const godRow = ({ god }: Detail) =>
  god?.name ? row(god.fullName || god.name, [god.description, ...line('含义：', god.xiandaiJiedu)]) : []

const generalRows = ({ yuejiangJianchu }: Detail) =>
  yuejiangJianchu.flatMap((entry) => {
    const at = entry.zhi && `${entry.zhi}位`
    return [
      ...row(
        `${at}月将`,
        [entry.yuejiangXiangyi],
        [
          ...tag(entry.yuejiangName, entry.isTianmen ? 'accent' : 'plain'),
          ...tag(entry.isTianmen ? '天三门' : '', 'accent'),
        ],
      ),
      ...row(
        `${at}建除`,
        [entry.jianchuXiangyi, entry.duanyu],
        [
          ...tag(entry.jianchuName, entry.isDihu ? 'accent' : 'plain'),
          ...tag(entry.jianchuLuck, toneOfLuck(entry.jianchuLuck)),
          ...tag(entry.isDihu ? '地四户' : '', 'accent'),
        ],
      ),
    ]
  })

const branchRows = ({ sanweiBranches }: Detail) =>
  sanweiBranches.flatMap((entry) => [
    ...row(
      `${entry.zhi}位`,
      [],
      [
        ...tag(entry.guishenName && `贵神 ${entry.guishenName}`),
        ...tag(entry.yuejiangName && `月将 ${entry.yuejiangName}`),
        ...tag(entry.gyRelation),
      ],
    ),
    ...row('贵神临支', [entry.guishenDuanyu]),
    ...row('月将临支', [entry.yuejiangDuanyu]),
    ...row('神将关系', [entry.gyNote]),
  ])

const sourceNames: Record<string, string> = {
  'sky-hosted': '寄天干',
  earth: '地干',
  'earth-hosted': '寄地干',
}

function acupointRows({ zhenjiuAnalysis }: Detail): SectionRow[] {
  if (!zhenjiuAnalysis) return []
  const { items, skyZhenjiu, earthZhenjiu } = zhenjiuAnalysis
  const entries =
    items ??
    [
      { point: skyZhenjiu, sources: ['sky'] },
      { point: earthZhenjiu, sources: ['earth'] },
    ].flatMap(({ point, sources }) => (point ? [{ ...point, sources }] : []))
  const known = entries.filter(({ stem, xuewei }) => stem && xuewei)
  // A stem that stands here twice is told once, with both places.
  const points = known.filter(({ stem }, at) => known.findIndex((other) => other.stem === stem) === at)
  const [first] = points
  return [
    ...points.flatMap((point) => {
      const { stem, xueweiJianCheng, jingmai, qimai, guaWei, xueweiWeizhi } = point
      const sources = new Set(known.flatMap((other) => (other.stem === stem ? other.sources : [])))
      const places = [...sources].map((source) =>
        source === 'zhifu' ? '值符作甲' : `${sourceNames[source] ?? '天干'} ${stem}`,
      )
      return [
        ...row(places.join('、') || `天干 ${stem}`, [
          `${xueweiJianCheng}穴（${jingmai}）`,
          `通${qimai}｜配卦${guaWei}`,
        ]),
        ...row('取穴', [xueweiWeizhi]),
      ]
    }),
    ...row('备数', [first?.zhenshuBei ?? '']),
    ...row('节奏', [first?.jiezou ? `${first.yaohua} ${first.jiezou}`.trim() : '']),
  ]
}

function furtherRows({ zibaiFeixing: star, liurenGuishen, ziweiMinggong: house }: Detail): SectionRow[] {
  const joined = (name: string, ...more: (string | undefined)[]) =>
    [name, ...more.filter(Boolean)].join(' - ')
  return [
    ...row('飞星', [
      star?.name
        ? joined(star.name, star.nature?.description) + (star.luogongDuanyu && ` | ${star.luogongDuanyu}`)
        : '',
    ]),
    ...liurenGuishen.flatMap(({ name, info }) => (name ? row(name, [info?.gainian ?? '']) : [])),
    ...row('命宫', [house?.name ? joined(house.name, house.info?.duanyu) : '']),
  ]
}

const sayingRows = (items: readonly { name: string; duanyu: string }[]) =>
  items.flatMap(({ name, duanyu }) => row(name, [duanyu]))

/** Nothing without a row. */
const section = (title: string, rows: SectionRow[], tags: SectionTag[] = []): PalaceSection[] =>
  rows.length ? [{ title, tags, rows }] : []

export function palaceSections(detail: Detail): PalaceSection[] {
  const { matter, xingMenGua, menGongGua, minggongXiangyi: houses } = detail
  const patterns = patternRows(detail)
  return [
    ...section('命盘', row('', [detail.lifeNote])),
    ...section(
      `所问 · ${matter?.kind}`,
      (matter?.items ?? []).flatMap(({ name, text }) => row(name, [text])),
    ),
    ...section('天干格局', patterns, patterns.length > 1 ? tag(String(patterns.length)) : []),
    ...section(
      '八门克应',
      sayingRows(detail.keyingItems),
      detail.keyingIsYongshen ? tag('用神宫', 'success') : [],
    ),
    ...stemSection('天干', {
      ...detail.stemSky,
      luogong: detail.stemSkyLuogong,
      luogongGeju: detail.stemSkyLuogongGeju,
    }),
    ...stemSection('地干', {
      ...detail.stemEarth,
      luogong: detail.stemEarthLuogong,
      luogongGeju: detail.stemEarthLuogongGeju,
    }),
    ...stemSection('寄·天干', detail.jiGongStemSky),
    ...stemSection('寄·地干', detail.jiGongStemEarth),
    ...section('星门神', [...starRow(detail), ...doorRow(detail), ...godRow(detail)]),
    ...section('八神八门组合', sayingRows(detail.shenmenItems)),
    ...section(`星门卦 · ${xingMenGua?.guaName}`, [
      ...row('组合', [xingMenGua?.xingMen ?? '']),
      ...row('', [xingMenGua?.text ?? '']),
    ]),
    ...section(`门宫卦 · ${menGongGua?.guaName}`, [
      ...row('组合', [menGongGua?.menGong ?? '']),
      ...row('', [menGongGua?.text ?? '']),
    ]),
    ...section('月将建除', generalRows(detail)),
    ...section('贵神·月将·地支', branchRows(detail)),
    ...section('命宫象意', [
      ...row('分组', [houses?.group ?? '']),
      ...row('总论', [houses?.text ?? '']),
      ...row(`${houses?.zhi}宫`, [houses?.detail ?? '']),
    ]),
    ...section('穴位', acupointRows(detail)),
    ...section('辅助参考', furtherRows(detail)),
  ]
}
