import { readGiven } from './name.ts'
import { pickBest, readPool, scorerFor, type Bearer, type ScoredName } from './proposals.ts'

interface Style {
  /** What follows a surname. */
  names: string[]
  /** What goes before or after a character of the present name. */
  before?: string
  after?: string
}

const words = (text: string) => text.trim().split(/\s+/)

const styles: Record<string, Style> = {
  literary: {
    names:
      words(`野 屿 舟 川 渡 砚 墨 吟 知秋 听雨 望舒 南乔 慕白 书白 一舟 晚舟 青野 云深 见山 知远 未央 拾光 北野 子墨 青禾 念初 如初 听风 问竹
      南枝 清欢 行舟 言蹊 星野 暮云 初晴 木心 书砚 牧云 望山 向晚 知鱼 以墨 之遥 归舟 云起 疏桐 山月 雪舟 临川 白露 安歌 怀谷 若水 远山 晴川`),
    after: '舟川野墨言山云秋',
  },
  elegant: {
    names:
      words(`清越 婉清 云裳 锦瑟 瑶光 若兰 怀瑾 子衿 凌霄 长歌 疏影 惊鸿 玉衡 明月 青鸾 霁月 沉璧 雪见 采薇 灵均 景行 思齐 素衣 琼华
      明镜 云深 扶摇 清辉 飞白 听澜 月白 晚晴 紫萱 青衣 含章 望舒 昭华 静姝 兰舟 幽兰 羽商 令仪 雅歌 灵犀 长卿 凤鸣 修竹 清商 秋水 流云`),
    after: '清兰瑶玉霜月华音',
  },
  modern: {
    names:
      words(`凡 漾 奕 乐 澈 予 艾 曼 诺 熙 晞 嘉一 奕凡 子沫 可凡 依诺 乐言 一然 以沫 予希 初一 梓曦 安可 亦凡 亦可 佳一 奕辰 沐阳 沐橙 晨一
      希希 一诺 星辰 安然 子奕 新一 知予 允熙 朗逸 熙然 天乐 嘉言 向阳 亦然 诗然 一鸣 卓然 北辰 悦然 思睿 安迪 艾米 乔一 子乔 亦乔`),
    after: '一凡希奕诺然熙予',
  },
  catchy: {
    names:
      words(`乐 朵 果 可 小满 小野 小北 大川 大山 小米 可乐 多多 朵朵 乐乐 果果 天天 一一 七七 小七 小鱼 阿九 冬冬 豆豆 圆圆 满满 元宝 大宝 晴天
      小暖 小雨 小雪 夏天 小鹿 小树 阳阳 贝贝 小贝 星星 月月 阿木 阿文 阿宁 大力 大为 小凡 小可 小雅 小安 三多 小田 小舟 阿乐 阿诚 大树`),
    before: '小阿大',
  },
}

/** Names for the stage, whole: the surname stays, and some keep a character of the present name. */
export function namesForStage(
  bearer: Bearer,
  { originalName, style }: { originalName: string; style: string },
  count: number,
): ScoredName[] {
  const { names, before = '', after = '' } = Object.hasOwn(styles, style) ? styles[style]! : styles.literary!
  const surname = bearer.surname.map(({ char }) => char).join('')
  const present = originalName.startsWith(surname) ? originalName.slice(surname.length) : originalName
  const score = scorerFor(bearer)
  const kept = [...present].flatMap((char) => [
    // No 大小 for somebody called 小明.
    ...(before.includes(char) ? [] : [...before].map((first) => first + char)),
    ...[...after].filter((last) => last !== char).map((last) => char + last),
  ])
  const keeping = pickBest(
    kept.filter((name) => name !== present).map((name) => score(readGiven(name))),
    { count: 12, sameFirst: 6 },
  )
  const known = new Set([present, ...kept])
  const fresh = readPool(names).filter((name) => !known.has(name.map(({ char }) => char).join('')))
  const others = pickBest(fresh.map(score), {
    count: count - keeping.length,
    sameFirst: 12,
    sameLast: 12,
    single: 12,
  })
  return [...keeping, ...others].sort((one, other) => other.score - one.score)
}
