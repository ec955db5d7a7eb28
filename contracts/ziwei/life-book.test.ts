import { expect, test } from 'vitest'
import { buildZiweiLifeBook, type ZiweiBookSource } from './life-book.ts'
import { ziweiPalace } from './chart.ts'
import { readZiweiKnowledge, readZiweiSayings } from './readings.ts'

const palaces = [
  { name: '命宫', isSoulPalace: true },
  { name: '父母', majorStars: [{ name: '太阳', brightness: '旺', mutagen: '忌' }], minorStars: ['左辅'] },
  { name: '仆役', majorStars: ['天府'] },
].map(ziweiPalace)

const read = (knowledge: object) => readZiweiKnowledge({ interpretData: null, ...knowledge })
const said = (sayings: object) => readZiweiSayings(sayings)

/** Titles, each with its texts below it. */
const bookOf = (source: ZiweiBookSource) =>
  Object.fromEntries(
    buildZiweiLifeBook({ palaces, ...source }).map(({ title, blocks }) => [
      title,
      blocks.map(({ text }) => text),
    ]),
  )

test('without readings the book holds what the chart says, and no number is left out', () => {
  expect(bookOf({})).toEqual({
    '壹 · 命主基本信息': ['姓名：命主　性别：—', '出生：—　时辰：—时', '五行局：—　命宫主星：无主星'],
    '贰 · 命宫格局总论': ['命宫无主星坐守。'],
    '叁 · 十二宫位详解': [
      '命宫　主星：空宫',
      '断语见「命宫格局总论」。',
      '交友宫　主星：天府',
      '父母宫　主星：太阳(旺)　辅星：左辅　四化：太阳化忌',
    ],
    '肆 · 四化飞星解读': ['• 太阳化忌 在 父母宫'],
  })
})

test('both stars of 命宫 are named, with readings and without', () => {
  const stars = [{ name: '紫微' }, { name: '天相' }]
  const soul = ziweiPalace({ name: '命宫', isSoulPalace: true, majorStars: stars })
  const { interpretData } = read({ interpretData: { soulStars: stars } })
  for (const source of [{ palaces: [soul] }, { palaces: [soul], interpretData }])
    expect(bookOf(source)['壹 · 命主基本信息']).toContain('五行局：—　命宫主星：紫微、天相')
})

test('the 四化 of the birth are told once, and a palace by its older name finds its sayings', () => {
  const { palaceDuanyu } = said({
    palaceDuanyu: {
      交友宫: ['朋友可靠', { category: '生年四化', description: '天府化科' }],
      父母: { duanyuList: ['长辈照顾'] },
    },
  })
  const { interpretData } = read({
    interpretData: { sihuaList: [{ star: '太阳', tag: '忌', palace: '父母宫', effect: '多费心' }] },
  })
  const book = bookOf({ batchPalaceDuanyuMap: palaceDuanyu, interpretData })
  expect(book['叁 · 十二宫位详解']!.slice(2)).toEqual([
    '交友宫　主星：天府',
    '朋友可靠',
    '父母宫　主星：太阳(旺)　辅星：左辅　四化：太阳化忌',
    '长辈照顾',
  ])
  expect(book['肆 · 四化飞星解读']).toEqual(['太阳化忌 入 父母宫【凶】', '多费心'])
})

test('old lines on one palace stand with the palace as soon as its sayings are there', () => {
  const { classicalDuanyuData } = read({
    classicalDuanyuData: [{ category: '直断古籍', name: '甲', description: '一' }, '二'],
  })
  expect(bookOf({ classicalDuanyuData })['伍 · 古籍断语辑要']).toEqual([
    '直断古籍',
    '▪ 甲',
    '一',
    '其他',
    '二',
  ])
  const batchPalaceDuanyuMap = said({ palaceDuanyu: { 命宫: ['三'] } }).palaceDuanyu
  const book = bookOf({ classicalDuanyuData, batchPalaceDuanyuMap })
  expect(book['伍 · 古籍断语辑要']).toEqual(['其他', '二'])
  expect(book['贰 · 命宫格局总论']).toEqual(['命宫断语', '三'])
})

test('patterns, times and 河洛 are told as far as they are known', () => {
  const { interpretData, extendedPatternsData, yunshiData } = read({
    interpretData: { patterns: [{ name: '三奇加会', level: '成格', evidence: '命宫太阳' }] },
    extendedPatternsData: [{ name: '三奇嘉会' }, { name: '日月夹财', description: '利积蓄' }],
    yunshiData: {
      decadalInfo: {
        stem: '甲',
        branch: '子',
        palaceName: '财帛宫',
        palaceEffect: { career: '稳', love: '平' },
      },
    },
  })
  const { heluoJifa } = said({
    heluoJifa: { sanxiong: [{ name: '同步断诀·忌入父母', description: '慎' }] },
  })
  const book = bookOf({ interpretData, extendedPatternsData, yunshiData, batchHeluoJifa: heluoJifa })
  expect(book['伍 · 格局论断']).toEqual(['◆ 三奇加会【成格】', '盘面依据：命宫太阳', '◆ 日月夹财：利积蓄'])
  expect(book['陆 · 大限流年运势']).toEqual(['当前大限：甲子限　落财帛宫', '事业：稳　感情：平'])
  expect(book['柒 · 河洛四化断诀']!.slice(1)).toEqual(['同步断诀·忌星三凶位', '• 忌入父母：慎'])
})
