/** From 子 on. Branches beside a corner share it. */
const sides = '北 东北 东北 东 东南 东南 南 西南 西南 西 西北 西北'.split(' ')

/** The side of the sky that a branch stands for: "东北"; "" for what is no branch. */
export const sideOfBranch = (branch: string): string =>
  sides[[...'子丑寅卯辰巳午未申酉戌亥'].indexOf(branch)] ?? ''
