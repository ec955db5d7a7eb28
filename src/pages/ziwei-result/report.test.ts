import { ziweiPalace } from '@contracts/ziwei/chart'
import { readZiweiKnowledge, readZiweiSayings } from '@contracts/ziwei/readings'
import { expect, test } from 'vitest'
import { buildZiweiReport, type ZiweiReportSource } from './report'

const palaces = [ziweiPalace({ name: '命宫', isSoulPalace: true })]
const writtenAt = new Date(2026, 4, 5, 9, 30)

const report = (source: ZiweiReportSource) => buildZiweiReport({ palaces, ...source }, writtenAt)
const read = (knowledge: object) => readZiweiKnowledge({ interpretData: null, ...knowledge })

/** "一、命宫星曜" … */
const titles = (text: string) => text.split('\n').filter((line) => /^[一二三四五六七八九十]+、/.test(line))

test('a chart alone is told by its head, and no chart by nothing', () => {
  expect(buildZiweiReport({}, writtenAt)).toBe('')
  const text = report({ clientName: '林清越', birthDate: '1990-05-12', hourZhi: '未' })
  expect(text.split('\n').slice(4, 8)).toEqual(['命主：林清越', '性别：—', '出生：1990年5月12日 未时', ''])
  expect(titles(text)).toEqual([])
  expect(text).toContain('报告生成时间：2026/5/5 09:30:00')
})

test('every section has its number, whatever the server knows', () => {
  const effect = { summary: '平稳' }
  const titled = [{ palace: '命', title: '紫微', verdict: '稳' }]
  const knowledge = read({
    wuxingJuData: { fiveElementsClass: '土五局', summary: '厚重' },
    interpretData: {
      soulStars: [{ name: '紫微', brightness: '庙', mutagen: '权', effect: '有主见' }],
      patterns: [{ name: '极向离明', description: '大方' }],
      soulSanfang: [{ name: '财帛宫', stars: [] }],
      bodyInfo: { name: '官禄宫', domain: '工作' },
      allPalaces: [{ name: '命宫', isSoul: true, isEmpty: true }],
      sihuaList: [{ star: '太阳', tag: '禄', palace: '命宫' }],
    },
    extendedPatternsData: [{ name: '日月夹财' }],
    classicalDuanyuData: [
      { category: '直断古籍', name: '甲', description: '一' },
      { category: '生年四化', name: '乙', description: '二' },
      { category: '《骨髓赋》', name: '丙', description: '三' },
    ],
    yunshiData: { yearlyInfo: { stemBranch: '丙午', stem: '丙', stemEffect: effect } },
    monthlyData: { palaceName: '命宫', stemBranch: '壬辰', starEffect: effect },
    talvenceData: { combos: titled, shiduan: { career: titled } },
  })
  const { heluoJifa } = readZiweiSayings({ heluoJifa: { topics: [{ topic: '投资', description: '慎' }] } })
  const text = report({ ...knowledge, batchHeluoJifa: heluoJifa })
  expect(titles(text)).toEqual([
    '一、五行局命格解读（土五局）',
    '二、命宫星曜',
    '三、命盘格局',
    '四、扩展格局检测（1项）',
    '五、古籍断语解析（2条）',
    '六、命宫三方四正',
    '七、身宫（官禄宫）',
    '八、十二宫完整解读',
    '九、本命四化',
    '十、运势解读',
    '十一、当前流月（命宫 · 壬辰月）',
    '十二、Talvence笔记·深度解读',
    '十三、河洛四化断诀',
  ])
  const told = [
    '  ▸ 紫微（庙） 化权\n    有主见\n\n',
    '  【直断古籍】（1条）\n    1. 甲\n       一\n\n  【其他】（1条）\n    1. 丙\n       三\n\n━',
    '  财帛宫：空宫\n',
    '  命宫[命]  空宫\n    空宫，借对宫论断\n',
    '  化禄  太阳 在命宫\n',
    '    丙年四化：平稳\n\n━',
    '    1. [命宫] 紫微\n       稳\n\n  ▣ 主题断语·人生四柱（1条）\n    【事业】（1条）\n      1. [命宫] 紫微\n         稳\n',
    '    •【投资】慎\n',
  ]
  for (const part of told) expect(text).toContain(part)
})
