import { expect, test } from 'vitest'
import { monthPillar } from './pillars.ts'

// The verse on the first month of a year (甲己之年丙作首 and so on); its last two, 子 and 丑, continue the row.
test.each([
  ['甲己', '丙寅 丁卯 乙亥 丙子 丁丑'],
  ['乙庚', '戊寅 己卯 丁亥 戊子 己丑'],
  ['丙辛', '庚寅 辛卯 己亥 庚子 辛丑'],
  ['丁壬', '壬寅 癸卯 辛亥 壬子 癸丑'],
  ['戊癸', '甲寅 乙卯 癸亥 甲子 乙丑'],
])('the months of the years %s', (years, months) => {
  for (const year of years)
    expect([...'寅卯亥子丑'].map((branch) => monthPillar(year, branch)).join(' ')).toBe(months)
})
