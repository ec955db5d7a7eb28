/**
 * What people lose today. The books know none of it: each goes with the old things of its branch that it is most like, a
 * purse with money and a telephone with letters. That is our own choice, and the page says so.
 */
const today: [label: string, branch: string][] = [
  ['手机', '午'],
  ['钱包', '酉'],
  ['门卡', '戌'],
  ['身份证', '戌'],
  ['银行卡', '酉'],
  ['耳机', '子'],
  ['眼镜', '午'],
  ['手表', '酉'],
  ['电脑', '午'],
  ['书包', '寅'],
  ['水杯', '子'],
  ['行李', '亥'],
]

/** What people have always lost, by the heavenly branch that it belongs to, after 六壬大全. */
const thingsByBranch: Record<string, string> = {
  子: '珠玉 笔墨 瓶子',
  丑: '牛 鞋',
  寅: '猫 书籍',
  卯: '车 船 驴 梳子 乐器',
  辰: '鱼 网 旧衣 水缸',
  巳: '瓷器 布匹 盒子',
  午: '马 衣服 字画',
  未: '羊 帽子 碗盘',
  申: '药 棉毛 刀剑',
  酉: '鸡 金银首饰 钱 小刀',
  戌: '狗 钥匙 证件印章',
  亥: '猪 伞 帐幕',
}

export interface Thing {
  label: string
  branch: string
  isAnimal: boolean
}

const animals = '牛 猫 驴 鱼 马 羊 鸡 狗 猪'.split(' ')

/** In the order in which they are offered. */
export const things: readonly Thing[] = [
  ...today.map(([label, branch]) => ({ label, branch, isAnimal: false })),
  ...Object.entries(thingsByBranch).flatMap(([branch, labels]) =>
    labels.split(' ').map((label) => ({ label, branch, isAnimal: animals.includes(label) })),
  ),
]
