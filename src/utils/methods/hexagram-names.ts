import { trigramNames } from './hexagram-lines'

const images = '天泽火雷风水山地'

/** By the upper trigram, then by the lower one, both in the order 乾兑离震巽坎艮坤. */
const names = [
  '乾 履 同人 无妄 姤 讼 遁 否',
  '夬 兑 革 随 大过 困 咸 萃',
  '大有 睽 离 噬嗑 鼎 未济 旅 晋',
  '大壮 归妹 丰 震 恒 解 小过 豫',
  '小畜 中孚 家人 益 巽 涣 渐 观',
  '需 节 既济 屯 井 坎 蹇 比',
  '大畜 损 贲 颐 蛊 蒙 艮 剥',
  '泰 临 明夷 复 升 师 谦 坤',
].map((row) => row.split(' '))

/** "火水未济" of "离坎", the upper trigram first. Anything else stays as it is. */
export function hexagramOf(trigrams: string): string {
  const [upper = -1, lower = -1] = [...trigrams].map((name) =>
    (trigramNames as readonly string[]).indexOf(name),
  )
  const name = names[upper]?.[lower]
  if (trigrams.length !== 2 || !name) return trigrams
  return upper === lower ? `${name}为${images[upper]}` : `${images[upper]}${images[lower]}${name}`
}
