/**
 * What stars, doors, gods and stems stand for. Stars after 遁甲演义 1 and 奇门旨归 35, doors after 奇门旨归 35, gods and
 * stems after 奇门遁甲统宗 2 and 3.
 */

const table = <Names extends string>(names: readonly Names[], rows: string) =>
  Object.fromEntries(
    rows
      .trim()
      .split('\n')
      .map((row) => {
        const [sign = '', ...said] = row.split(' ')
        return [sign, Object.fromEntries(names.map((name, at) => [name, said[at] ?? '']))]
      }),
  ) as Record<string, Record<Names, string> | undefined>

export const starSenses = table(
  ['fits', 'people'],
  `
蓬 宜守备、修筑，不宜婚嫁、经商，出门防盗 盗贼，也主水火之事
芮 宜求学、交友，不宜婚嫁、动工 教师和良友，也主疾病
冲 宜竞争、讨回公道，不宜婚嫁、经商 武人
辅 宜教学、婚嫁、远行 文人和普通百姓
禽 宜祭祀、受赏、经商 巫师和法师
心 宜求医用药、求职、经商，秋冬更好 名医和修道的人
柱 宜固守、低调，不宜出行、经商 隐士和修炼的人
任 宜见贵人、求财、婚嫁，不宜搬迁、动工 富裕人家
英 宜上书、会面、宴请，不宜婚嫁、经商、搬迁 炉冶工匠`,
)

export const doorSenses = table(
  ['fits'],
  `
休 宜见贵人、上任、婚嫁、搬迁、经商，不宜处罚断案
生 宜谋事、见贵人、婚嫁、搬迁，百事都可，不宜治丧
伤 宜渔猎、追捕、讨债，别的事不宜
杜 宜躲避、保密、堵塞漏洞，别的事不宜
景 宜上书献策、招揽人才、见贵人，别的事不宜
死 宜吊唁、安葬、断案，别的事不宜
惊 宜追捕盗贼、争讼，别的事不宜
开 宜谋事、上任、应考、婚嫁、远行、经商，藏不住私密的事`,
)

export const godSenses = table(
  ['fullName', 'people', 'things', 'good', 'bad'],
  `
符 值符 贵人 印信、金银 喜庆宴席 愁闷
蛇 螣蛇 办事员、女性 绳索、怪异的东西 婚约 惊恐和噩梦
阴 太阴 文人、女助手 羽毛、字迹、雕刻 恩惠和婚喜 私情和暗中谋划
合 六合 隐士、工匠、医生 衣服、果品、书契 婚姻和合 口舌
虎 白虎 武人、病人 刀具、石头 权威 争讼、疾病、跌伤
勾 勾陈 武人、病人 刀具、石头 权威 争讼、疾病、跌伤
玄 玄武 文人、盗贼 印信、鱼、盐 求见长官 遗失和口舌
朱 朱雀 文人、盗贼 印信、鱼、盐 求见长官 遗失和口舌
地 九地 老人、医生、农人 粮食、布匹、旧物 安稳守成 忧愁、疾病、牢狱
天 九天 长官、僧道 金玉、刀、马 远行谋事，名声远扬 -
常 太常 - 宴席、祭品、布帛 - -`,
)

export const stemTempers: Record<string, string> = {
  甲: '正直，自负',
  乙: '柔和，善于依附',
  丙: '热烈，刚愎',
  丁: '秀气，心思难测',
  戊: '耿直，固执',
  己: '宽厚，能包容',
  庚: '刚强急躁，吃软不吃硬',
  辛: '沉静锐利，等待时机',
  壬: '流动多变，藏着险处',
  癸: '阴沉，又憨直',
}

/** 长生十二宫, as the growth of a matter. */
export const stageSenses: Record<string, string> = {
  长生: '刚刚起步，后劲足',
  沐浴: '还不稳定，容易反复',
  冠带: '渐渐成形，可以出面',
  临官: '力量充足，适合担当',
  帝旺: '到了顶点，注意收敛',
  衰: '开始走下坡，守住成果',
  病: '力不从心，不宜硬撑',
  死: '动不起来，不必强求',
  墓: '收藏起来，一时施展不开',
  绝: '旧的断了，新的还没有来',
  胎: '刚有苗头，还看不清',
  养: '正在酝酿，需要耐心',
}

interface NamedPlace {
  name: string
  luck: '吉' | '中' | '凶'
}

/** 乙丙丁 in the palaces, after 奇门法窍 3, 奇门遁甲秘笈大全 17 and 奇门遁甲统宗 2. */
const wonders = `
乙 1玉兔饮泉吉 2玉兔入墓凶 3日出扶桑吉 4玉兔乘风吉 6玉兔入林中 7玉女受制中 8玉兔步青云吉 9玉兔当阳吉
丙 1火入水池凶 2子居母腹吉 3月入雷门吉 4火行风起吉 6光明不全凶 7凤凰折翅凶 8凤入丹山吉 9月照端门吉
丁 1朱雀投江凶 2玉女游地户吉 3光耀通明吉 4玉女留神吉 6火照天门吉 7贵人升殿吉 8玉女游鬼门凶 9乘旺吉`

const wonderPlaces = new Map(
  wonders
    .trim()
    .split('\n')
    .flatMap((row) => {
      const [stem = '', ...entries] = row.split(' ')
      return entries.map((entry): [string, NamedPlace] => [
        stem + entry[0]!,
        { name: entry.slice(1, -1), luck: entry.at(-1) as NamedPlace['luck'] },
      ])
    }),
)

/**
 * Where 乙 is buried in 乾 (the yin plate), its names for 坤 and 乾 are left out: they follow the other tomb and would
 * contradict the mark on the board.
 */
export const wonderIn = (stem: string, id: number, school: 'yin' | 'traditional'): NamedPlace | undefined =>
  school === 'yin' && stem === '乙' && (id === 2 || id === 6) ? undefined : wonderPlaces.get(stem + id)
