import { expect, test } from 'vitest'
import { emptyLiurenView, readLiurenView } from '@contracts/liuren'
import { readLiurenCast } from '@/utils/methods/liuren-cast'
import { buildLiurenReport } from './report'

const cast = readLiurenCast({ year: 2026, month: 6, day: 29, hour: 10, birthYear: 1976, matter: '换工作' })!

const cells = (...signs: string[]) =>
  signs.map((sign) => ({ tianJiang: '青龙', tianPan: sign[0], diPan: sign[1] }))
const spirit = (name: string) => ({ name, pos: '初传辰', duanyu: '平稳', jixiong: '平' })

const view = readLiurenView({
  result: {
    info: { solar: '2026年6月29日 10:00', yueJiang: '小吉', zhanShi: '巳', jieqi: '夏至' },
    sanChuan: { chuanMethod: '涉害', chuanSubType: '见机' },
  },
  sizhu: Object.fromEntries(
    ['year:丙午', 'month:甲午', 'day:甲戌', 'hour:己巳'].flatMap((entry) => {
      const [name, pillar] = entry.split(':') as [string, string]
      return [
        [`${name}Gan`, pillar[0]],
        [`${name}Zhi`, pillar[1]],
      ]
    }),
  ),
  lunarDate: '五月十五',
  nianMing: '丙辰',
  kongWang: '申酉',
  yinpanRows: [
    cells('未巳', '申午', '酉未', '戌申'),
    cells('午辰'),
    cells('巳卯', '', '', '子戌'),
    cells('辰寅'),
  ],
  siKeDisplay: [
    { tianjiang: '玄武', shang: '寅', xia: '子' },
    { tianjiang: '六合', shang: '辰', xia: '甲' },
  ],
  sanChuanDisplay: [{ liuqin: '妻财', tiangan: '庚', dizhi: '辰', tianjiang: '六合' }],
  duanKeAnalysis: {
    keGeHints: [{ name: '斩关', jixiong: '平', duanyu: '利出行' }],
    wangXiangInfo: ['日干甲木休', '初传辰土相'],
    tianJiangXiangYi: ['初传辰乘六合'],
    shenShaHints: [...'一二三四五六七八九'].map(spirit),
    biFaHints: [{ title: '初遭夹克不由己', duanyu: '身不由己' }],
  },
  keTiNames: ['涉害', '斩关'],
  jieShuo: { fallback: true, keYi: '宜动', classics: '初遭夹克不由己' },
  shixiangList: [
    { label: '求财', text: '可求' },
    { label: '功名', text: '有成', matched: true },
  ],
})

test('the report of a lesson', () => {
  expect(buildLiurenReport({ ...view, ...cast })).toBe(`《大六壬课式》
────────────────────────────────────
占测时间：2026年6月29日 10:00（五月十五）
四柱：丙午年·甲午月·甲戌日·己巳时
月将：小吉  占时：巳时  节气：夏至
空亡：申酉
年命：丙辰（出生1976年）  男命
占事：换工作

《天将盘》（格式：天将 天盘 地盘）
  上排： 青龙 未/巳  青龙 申/午  青龙 酉/未  青龙 戌/申
  左侧： 青龙 午/辰                    右侧： 
  左侧： 青龙 巳/卯                    右侧： 青龙 子/戌
  下排： 青龙 辰/寅

《四课》（左→右：四课→一课）
  天将：  玄武   六合 
  上神：  寅    辰  
  下神：  子    甲  
  课名：  四课    三课    二课    一课

《三传》
  初传：妻财\u3000庚辰\u3000天将：六合
  起传法：涉害（见机）

《断课分析》
【课格】斩关（平）：利出行
【旺相】日干甲木休 | 初传辰土相
【天将象义】
  初传辰乘六合
【神煞】
${[...'一二三四五六七八'].map((name) => `  ${name}(初传辰)：平稳（平）`).join('\n')}
【毕法】初遭夹克不由己 — 身不由己

────────────────────────────────────
《大六壬参考解读》
课体：涉害、斩关
[*通用课格解读*]

【课义】宜动

────────────事项断语────────────
  【求财】可求
★ 【功名】有成

【毕法】初遭夹克不由己

────────────────────────────────────`)
})

test('a lesson without a verdict says so and no more', () => {
  const { keTiNames, shixiangList } = view
  const jieShuo = { ...emptyLiurenView().jieShuo, missing: true }
  const report = buildLiurenReport({
    ...readLiurenView({ sizhu: {}, jieShuo }),
    keTiNames,
    shixiangList,
    ...cast,
    panMode: 'yinpan',
  })
  expect(report).toContain('《阴盘六壬参考解读》\n课体：涉害、斩关\n断语待补全，仅展示课体名。\n\n──')
})
