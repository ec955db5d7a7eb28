import { ownRole } from './people'

/** What the roles in a group tell of two people. A role says what somebody is to the user himself. */

export const partnerRoles = '妻子 丈夫 老公 老婆 男友 女友 男朋友 女朋友 伴侣 爱人 恋人 对象'.split(' ')

const generations =
  '父亲 母亲 爸爸 妈妈 儿子 女儿 爷爷 奶奶 外公 外婆 叔叔 阿姨 舅舅 姑姑 婶婶 伯伯 公公 婆婆 岳父 岳母'.split(
    ' ',
  )

export const familyRoles = [
  ...generations,
  ...'哥哥 姐姐 弟弟 妹妹 兄弟 姐妹 表哥 表姐 表弟 表妹 堂哥 堂姐 堂弟 堂妹 嫂子 姐夫 妹夫'.split(' '),
]

const couples =
  '父亲母亲 爸爸妈妈 爷爷奶奶 外公外婆 公公婆婆 岳父岳母 叔叔婶婶 伯伯婶婶 兄弟嫂子 哥哥嫂子 姐妹姐夫 姐姐姐夫 姐妹妹夫 妹妹妹夫'.split(
    ' ',
  )

interface Relative {
  /** Empty for somebody who was typed in. */
  role: string
  birthYear: number
}

/** The least that lies between two generations. */
const yearsApart = 16

const isPair = (first: string, second: string) =>
  couples.some((pair) => [first + second, second + first].includes(pair))

/** Whether a love pairing may be told of them. Without roles nothing speaks against it. */
export function mayBeCouple(one: Relative, other: Relative): boolean {
  if (areRelatives(one, other)) return false
  const [first, second] = [one, other].map(({ role }) => ([ownRole, '命主'].includes(role) ? '' : role))
  if (first && second) return isPair(first, second)
  const role = first || second
  return !role || partnerRoles.includes(role)
}

/** Whether they are of one family and no couple. */
export function areRelatives(one: Relative, other: Relative): boolean {
  const roles = [one.role, other.role]
  if (!roles.some((role) => familyRoles.includes(role))) return false
  // Whoever types a birth beside that of his daughter asks for her and her friend, unless he is old enough to be her father.
  if (!one.role || !other.role)
    return (
      roles.some((role) => generations.includes(role)) &&
      Math.abs(one.birthYear - other.birthYear) >= yearsApart
    )
  const isOfFamily = (role: string) => [ownRole, '命主', ...partnerRoles, ...familyRoles].includes(role)
  const [first, second] = roles
  return roles.every(isOfFamily) && !isPair(first!, second!)
}
