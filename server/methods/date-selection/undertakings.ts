/** Which gods and days speak for an undertaking and which against it, after 协纪辨方书. */

const names = (text: string) => text.split(' ')

/** The six that mend what else is bad about a day. */
export const virtues = names('天德 月德 天德合 月德合 天赦 天愿')
const friends = [...virtues, ...names('月恩 四相 时德')]
const harms = names('月破 平 收 劫煞 灾煞 月煞 月刑 月厌 四废')
const deaths = [...harms, ...names('大时 天吏')]

interface Undertaking {
  good: string[]
  bad: string[]
}

const rule = (good: string[], bad: string[]): Undertaking => ({ good, bad })
const without = (list: string[], name: string) => list.filter((each) => each !== name)

const engagement = [...deaths, ...names('建 满 闭 月害 四忌 四穷 五墓 五离 八专 分至')]
const moving = rule(
  [...friends, ...names('民日 驿马 天马 成 开')],
  [...deaths, ...names('闭 五墓 归忌 往亡 分至')],
)
const trade = names('月害 小耗 四耗 四穷 五墓 九空')
const contract = rule(names('天愿 民日 三合 满 六合 五富 五合'), [...deaths, ...trade, ...names('五离 分至')])
const earthworks = names('土符 地囊 土王用事')
const building = rule([...friends, ...names('三合 开')], [...deaths, ...names('建 闭 五墓'), ...earthworks])
const beams = rule(building.good, [...deaths, ...names('建 闭 五墓')])
const burial = [...harms, ...names('建 月害 五墓 复日 重日')]

export const undertakings: Record<string, Undertaking> = {
  嫁娶: rule(
    [...virtues, ...names('三合 天喜 六合 不将')],
    [...deaths, ...names('闭 月害 厌对 四忌 四穷 五墓 往亡 八专 亥日 分至')],
  ),
  订盟: rule([...friends, ...names('民日 三合 天喜 六合 五合')], engagement),
  纳采: rule([...friends, ...names('民日 三合 天喜')], engagement),
  安床: rule(['危'], [...deaths, ...names('闭 五墓 申日')]),
  裁衣: rule([...friends, ...names('王日 三合 满 开 复日')], harms),
  移徙: moving,
  入宅: moving,
  开市: rule(names('天愿 民日 满 成 开 五富'), [...deaths, ...trade, ...names('闭 分至')]),
  立券: contract,
  交易: contract,
  纳财: rule(names('天愿 母仓 月恩 四相 时德 民日 三合 满 收 六合 五富 天仓'), [
    ...without(deaths, '收'),
    ...without(trade, '五墓'),
  ]),
  修造: building,
  动土: building,
  起基: building,
  上梁: beams,
  盖屋: rule(beams.good, [...beams.bad, '午日']),
  拆卸: rule(['破'], [...names('建 劫煞 灾煞 月煞 月刑 月厌'), ...earthworks]),
  出行: rule(
    [...friends, ...names('王日 驿马 天马 建 吉期 天喜 开')],
    [...deaths, ...names('闭 天贼 五墓 往亡 巳日 分至')],
  ),
  赴任: rule(
    [...friends, ...names('王日 官日 守日 相日 临日 建 吉期 天喜 开')],
    [...deaths, ...names('满 闭 五墓 往亡 分至')],
  ),
  会亲友: rule(
    [...friends, ...names('天恩 王日 民日 三合 福德 天喜 开 六合 五合')],
    [...harms, ...names('闭 月害 五离 酉日 分至')],
  ),
  求医: rule(
    [...without(friends, '天愿'), ...names('天后 除 破 天医 开 解神 除神')],
    [...without(deaths, '月破'), ...names('建 满 闭 月害 游祸 死气 五墓 往亡 未日 初一 十五 弦日')],
  ),
  理发: rule(names('除 解神 除神'), names('建 月破 劫煞 灾煞 月煞 月刑 月厌 丁日 十二 十五')),
  扫舍: rule(names('除 除神'), []),
  入学: rule(names('成 开'), []),
  祭祀: rule([...friends, ...names('天巫 开 普护 福生 圣心 益后 续世')], names('天狗 寅日')),
  祈福: rule(
    [...friends, ...names('天巫 开 普护 福生 圣心 益后 续世')],
    [...deaths, ...names('建 月害 游祸 天狗 寅日')],
  ),
  求嗣: rule([...friends, ...names('开 益后 续世')], [...deaths, ...names('建 月害 游祸 天狗 寅日')]),
  安葬: rule([...virtues, ...names('六合 鸣吠')], [...burial, ...names('开 四忌 四穷')]),
  破土: rule(names('鸣吠 鸣吠对'), [...burial, ...names('开'), ...earthworks]),
  启钻: rule(['鸣吠对'], [...burial, '开']),
}

/** 岁破 bars what a family does once in years. The small things of life go on. */
export const greatMatters = names(
  '嫁娶 订盟 纳采 入宅 移徙 安香 作灶 开市 置产 修造 动土 起基 上梁 盖屋 赴任 安葬 破土 启钻 修坟 立碑',
)

/** What nobody begins on the days of the dead. */
export const joyfulMatters = names('嫁娶 订盟 纳采 入宅 移徙 开市 挂匾')

/** What goes on at the end of a lunar month and on the eves of the seasons. */
export const humbleMatters = names('祭祀 理发 扫舍 拆卸')
