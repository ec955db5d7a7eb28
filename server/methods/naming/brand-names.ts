import type { IndustryGroups } from '../../../contracts/naming/proposals.ts'
import { joinRows } from './given-names.ts'
import { pickBest, readPool, scorerFor, type Bearer, type ScoredName } from './proposals.ts'

/** Each group of industries has the element that it works with. */
const industries: [group: string, element: string, names: string][] = [
  ['文教设计', '木', '教育培训 图书出版 文化艺术 设计创意 办公文具'],
  ['服装家居', '木', '服装鞋帽 家居家具 花艺园林 母婴用品 中药养生'],
  ['餐饮能源', '火', '餐饮小吃 茶饮咖啡 能源电力 照明灯具 美容美发'],
  ['科技电子', '火', '互联网 软件开发 人工智能 电子通信 影视直播'],
  ['地产农业', '土', '房地产 建筑装修 农业种植 陶瓷建材 物业管理'],
  ['金融机械', '金', '金融投资 机械制造 汽车服务 珠宝首饰 法律咨询'],
  ['贸易物流', '水', '国际贸易 物流运输 旅游酒店 广告传媒 水产饮品'],
]

export const industryGroups: IndustryGroups = Object.fromEntries(
  industries.map(([group, , names]) => [group, names.split(' ').map((name) => ({ name }))]),
)

const elementOfIndustry = (industry: string): string | undefined =>
  industries.find(([, , names]) => names.split(' ').includes(industry))?.[1]

/** Names of each tone, by their first character. */
const tones: Record<string, string> = {
  大气: '恒泰源盛远达瑞润丰宇信 鼎盛泰新丰源坤峰域辉 宏远图业达泰源博瑞昌宇 盛世源达景泰合凯唐和 泰和禾然达源兴昌安 瀚海宇林泽森洋文辰 峰盛华达源岳汇 天成元和泽诚宇润辰钧 元亨盛和通泰启一 正泰和源道恒鑫',
  文雅: '雅集居颂风轩韵颐 墨香林池言白韵轩 兰亭轩台舍泽香溪 清和泉源风雅竹嘉禾 书香林简田院屿锦 韵林泽声禾 静园泽安水湖林 竹里溪语林影 素然心舍白禾锦 若水谷木拙兰',
  创新: '启明航元程新辰帆创星 创想源维美艺景智 锐思进捷新意点行达 跃动升然川 维新度思拓意景 新锐域程元知意启 易行致达简联尚成 探源界知路 立新方达言诚信 先行锋知达觉',
  传统: '德馨润和厚盛昌仁信 福源泰满临瑞禾安 祥瑞和云泰顺源 瑞福和昌祥丰源林 义和成信诚德聚 信达义诚和立恒 和顺盛昌祥泰兴裕 永昌盛兴和丰安泰 同和兴盛德心福 裕丰德泰隆昌和华',
  国际化:
    '环球宇亚洋达海 宇通泰航晟辰联 博远览睿纳汇通 联合创拓通邦海 达成远通来信 通宇海联远瑞 海纳联越润川丰 欧亚瑞雅尚 世纪通联达景 汇通海川达洋英',
  亲和: '乐活家园享邻途善 心意语悦适安享 家和悦乐禾园康 友邻善爱家和 悦享家己然心食 佳和美园禾仁品 安心家然好享居 暖心阳屋禾意家 禾木家田悦园乐 美家佳味好满邻',
  科技: '智联云创芯慧行能海 云图启帆智联集途 数联智源维聚启 讯通联捷达云 芯源联视动智 科达创新锐远联 星云图联河驰辰 迅捷联达驰 维度智迅拓创 晶源锐芯华联',
  高端: '臻品美善选萃宝 璟宸瑞泰和园悦 尊享雅品悦 御品景园风和 铂悦金雅睿 誉品峰华景嘉 玺悦园雅宸 珑悦玥御湾 尚品雅格美居 凯旋悦瑞尊 华庭宸樾 紫宸御宫',
}

/** Firms that everybody knows. Whoever founds another one may not use their names. */
const taken = new Set('宇通 联通 联邦 汇通 恒瑞 正泰 信达 智联 尚品 美佳 永和'.split(' '))

const pools = new Map(
  Object.entries(tones).map(([tone, table]) => [tone, joinRows(table).filter((name) => !taken.has(name))]),
)

/** Names for a company, a brand or a product: the tone decides which, trade and owner their order. */
export function namesForBrand(
  bearer: Bearer,
  { industry, tone, isBrand }: { industry: string; tone: string; isBrand: boolean },
  count: number,
): ScoredName[] {
  const score = scorerFor({ ...bearer, surname: [], industryElement: elementOfIndustry(industry) })
  const names = readPool(pools.get(tone) ?? pools.get('大气')!).map(score)
  // A brand is read at a glance, on a small sign.
  const strokesOf = ({ given }: ScoredName) => given.reduce((sum, { strokes }) => sum + strokes, 0)
  const rated = isBrand
    ? names.map((name) => ({ ...name, score: name.score - Math.max(0, strokesOf(name) - 16) / 2 }))
    : names
  return pickBest(rated, { count, sameFirst: 9, sameLast: 7, sameSound: 9 })
}
