import type { DadingshuChart } from '../../contracts/dadingshu.ts'
import type { Sparse } from '../../contracts/shape.ts'
import type { ShenshuGua, ShenshuVerdict } from '../../contracts/shenshu.ts'
import type { WuxingAnswer } from '../../contracts/wuxing-ke.ts'

/**
 * Answers in the shape of methods whose rules nobody here knows, so that their pages can be tried. The numbers mean
 * nothing: no server may answer with them.
 */

export const dadingshuAnswer: Sparse<DadingshuChart> = {
  subject: '林女士',
  input: { gender: '女', sizhu: ['庚午', '辛巳', '辛未', '壬辰'] },
  age: '38',
  birthMeta: { text: '1990年5月6日 08:30' },
  benmingGuaStr: '水火既济',
  benmingGua: [
    {
      palace: '元',
      position: '年柱',
      gua: '坎',
      guaMark: '☵',
      num: '6',
      wuyin: '羽',
      isWuyin: true,
      zhongyao: [12, 345],
    },
    {
      palace: '会',
      position: '月柱',
      gua: '离',
      guaMark: '☲',
      num: '3',
      wuyin: '火',
      isWuyin: false,
      zhongyao: [],
    },
  ],
  allImportant: [12, 345, 1024, 2080],
  allNums: Array.from({ length: 40 }, (_, at) => 12 + at * 37),
  duanyu: {
    meanings: [
      {
        shu: 12,
        palaceTags: ['元', '会'],
        base: '样例：总说一句。',
        clauses: [{ text: '样例：分说一句，长到要在窄屏上换行，看看行距是否合适。', reason: '因年柱见庚' }],
        text: '样例：不该出现的全文。',
      },
      { shu: 345, text: '样例：只有全文的条目。' },
    ],
    duanming: [{ title: '样例节', hits: [12, 345], text: '样例：一节诀文。' }],
    wuyinForce: [{ palace: '元', gua: '坎', wuyin: '羽', ji: '样例：利远行', xiong: '样例：忌近水' }],
  },
  disclaimer: '样例数据，只用于检查版面。',
}

export const wuxingAnswer: Sparse<WuxingAnswer> = {
  result: {
    monthGeneral: '卯',
    season: '春',
    dayPosition: '午',
    useStar: '水星（辰星）',
    prosperityTable: [
      { element: '木', status: '旺' },
      { element: '火', status: '相' },
      { element: '水', status: '休' },
      { element: '金', status: '囚' },
      { element: '土', status: '死' },
    ],
    bodyElement: '木',
    useElement: '水',
    relationship: '用生体',
    explanation: '样例：一段解释，长到要在窄屏上换行，看看行距与边距是否合适。',
  },
  matterResults: [
    { name: '求财', text: '样例：断语一句。', summary: '样例诀文。' },
    { name: '出行', text: '样例：断语一句。' },
  ],
  // 卯 is missing.
  plate: [...'子丑寅辰巳午未申酉戌亥'].map((branch, at) => ({ branch, starElement: '水木火土金'[at % 5] })),
}

export const shenshuAnswer: Sparse<ShenshuGua> = {
  type: 'baoshu',
  xiantian: [3, 7],
  xiantianInfo: [
    { wuxing: '木', yinyang: '阳' },
    { wuxing: '火', yinyang: '阳' },
  ],
  houtian: [5, 10],
  pillars: [
    { pos: '内', num: '3', wuxing: '木', yinyang: '阳', fangwei: '东北', shengxiao: '虎' },
    { pos: '外', num: '7', wuxing: '火', yinyang: '阳', fangwei: '正南', shengxiao: '马' },
  ],
  relations: [
    { from: '内', to: '外', fromNum: '3', toNum: '7', rel: '生', label: '内生外', chong: { desc: '样例冲' } },
    {
      from: '外',
      to: '内',
      fromNum: '7',
      toNum: '3',
      rel: '克中带生',
      label: '样例',
      jue: { type: '样例诀' },
    },
  ],
  guaShi: { name: '样例式', yiyi: '只用于检查版面' },
  yangCount: 2,
  yinCount: 0,
  siZhengCount: 1,
  baXieCount: 1,
}

export const shenshuVerdicts: { duanyu: Sparse<ShenshuVerdict>[] } = {
  duanyu: [
    { cat: '财运', text: '样例：断语一。' },
    { cat: '婚姻', text: '样例：断语二，长到要在窄屏上换行，看看行距与边距是否合适。' },
    { cat: '财运', text: '样例：断语三。' },
    { text: '样例：没有类别的断语。' },
  ],
}
