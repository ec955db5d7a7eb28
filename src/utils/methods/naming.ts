import type { NamingBasic } from '@contracts/naming/proposals'
import type { Gender } from '@/utils/people/genders'

/** What names are sought for, and how the pages of 取名 call it. */

interface NamingCategory {
  id: string
  label: string
  title: string
  /** Of a baby's name. */
  gender?: Gender
}

export const namingCategories: readonly NamingCategory[] = [
  { id: 'baby-boy', label: '男宝宝', title: '男宝宝取名', gender: 'male' },
  { id: 'baby-girl', label: '女宝宝', title: '女宝宝取名', gender: 'female' },
  { id: 'stage-name', label: '艺名', title: '艺名生成' },
  { id: 'company', label: '公司', title: '公司取名' },
  { id: 'brand', label: '品牌', title: '品牌取名' },
  { id: 'trademark', label: '商标', title: '商标取名' },
  { id: 'project', label: '项目', title: '项目取名' },
]

const categoryOf = (id: string) => namingCategories.find((each) => each.id === id)

export const categoryLabelOf = (id: string): string => categoryOf(id)?.label ?? id
export const categoryTitleOf = (id: string): string => categoryOf(id)?.title ?? '取名'

export const isBabyCategory = (id: string): boolean => Boolean(categoryOf(id)?.gender)
export const babyCategoryOf = (gender: Gender): string => (gender === 'male' ? 'baby-boy' : 'baby-girl')

/** A company, a brand or the like, which has a trade and a tone. */
export const isBusinessCategory = (id: string): boolean =>
  ['company', 'brand', 'trademark', 'project'].includes(id)

export const brandTones = ['大气', '文雅', '创新', '传统', '国际化', '亲和', '科技', '高端']

export const stageNameStyles = [
  { value: 'literary', label: '文艺范' },
  { value: 'elegant', label: '古风雅韵' },
  { value: 'modern', label: '时尚派' },
  { value: 'catchy', label: '好记响亮' },
]

/** Four pillars as the requests about names take them. */
export function basicOf(pillars: { year: string; month: string; day: string; hour: string }): NamingBasic {
  const { year, month, day, hour } = pillars
  const signAt = (pillar: string, at: 0 | 1) => pillar[at] ?? ''
  return {
    yearGan: signAt(year, 0),
    yearZhi: signAt(year, 1),
    monthGan: signAt(month, 0),
    monthZhi: signAt(month, 1),
    dayGan: signAt(day, 0),
    dayZhi: signAt(day, 1),
    timeGan: signAt(hour, 0),
    timeZhi: signAt(hour, 1),
  }
}
