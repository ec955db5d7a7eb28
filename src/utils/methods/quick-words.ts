import type { KangshiResult, NyrsResult, QiazhiPalaceResult } from '@contracts/qiazhi'
import type { TiangangChart } from '@contracts/tiangang'
import type { XunwuChart } from '@contracts/xunwu'
import type { XiaoliurenChart } from '@contracts/yizhan'

/** What the quick methods say, under names that people read: a shared link may arrive without its picture. */

type Words = Record<string, string>

export const palmWords = ({ minggong, fortuneLabel, timeMinggong, ...result }: QiazhiPalaceResult): Words => {
  const { name, desc, shixiang, yuanjin, dili, xingge, shiwu, hunyin } = result.fortuneDetail
  return {
    命宫: `${minggong} · ${fortuneLabel}`,
    刻命: timeMinggong,
    判断: `${name} ${desc}`,
    所占: shixiang,
    远近: yuanjin,
    地理: dili,
    性格: xingge,
    失物: shiwu,
    婚姻: hunyin,
    命理: result.groupDesc,
    行业: result.career,
  }
}

export const topicWords = ({ topic, tier, conclusion, yongshen }: NyrsResult): Words => ({
  [topic.name]: `${conclusion.tierText}${conclusion.summary}`,
  ...(yongshen && { 用神宫: `${yongshen.palace} · ${yongshen.branch}`, 吉凶: tier.level }),
})

/** By earth branch: the general on top, then the branch of heaven. */
export const threePlatesWords = ({ yuejiang, direction, dingpan, tianpan }: KangshiResult): Words => ({
  月将: yuejiang.name,
  天盘: direction,
  三盘: Object.entries(tianpan)
    .map(([earth, heaven]) => `${earth}上${heaven}${dingpan[earth] ?? ''}`)
    .join('、'),
})

export const sixRenWords = (cast: XiaoliurenChart): Words => ({
  课式: [cast.monthGong, cast.dayGong, cast.hourGong].filter(Boolean).join(' · '),
  身宫: `${cast.gongwei}：${cast.duanyu}`,
  日加时: cast.riJiaShiDuanyu,
  六神: cast.liushenDuanyu,
  六亲: cast.liuqinDuanyu,
})

export const tiangangWords = ({ tiangangResult: at, zonglunData, ...chart }: TiangangChart): Words => ({
  天罡: at,
  ...(zonglunData && { 总论: `${zonglunData.title}：${zonglunData.poem}` }),
  ...Object.fromEntries([
    ...(zonglunData?.aspects ?? []).map(({ label, text }) => [label, text]),
    ...chart.sections.flatMap(({ items }) => items.map(({ type, results }) => [type, results[at] ?? ''])),
  ]),
})

export const lostThingWords = ({ zoushiRows, xunwuRows, liurenFullText }: XunwuChart): Words => ({
  ...Object.fromEntries([...zoushiRows, ...xunwuRows].flat().map(({ label, value }) => [label, value])),
  断语: liurenFullText,
})
