/** What the trigrams stand for when a cast is explained, after the lists of 梅花易数. */
export interface TrigramSigns {
  direction: string
  /** The branches of the days on which it shows. Together they make up the twelve. */
  days: string
  /** What comes when it bears 体, and which direction is good then. */
  brings: string
  favours: string
  /** What threatens when it rules 体. */
  threatens: string
  /** Where a lost thing lies when the hexagram changes into it. */
  hides: string
  /** Where it hurts when it is 体 and ruled. */
  hurts: string
  /** How somebody fares who is away, and how a journey goes. */
  travels: string
  weather: string
}

const rows = `
乾｜西北｜戌亥｜长辈、上司或公家方面会帮上忙｜得罪长辈、上司，或牵进公家的事｜高处、办公的大楼，或金石、圆形的东西旁边｜头部｜宜动，走得开｜晴
兑｜西｜酉｜朋友往来、饮食言谈之间有好处｜口舌争执，或东西损坏｜水塘低地、破墙缺口旁边｜口齿、咽喉｜多争执，言语要留神｜阴
离｜南｜午｜文书、证件顺利，也利南方｜文书出错，或火烛电器｜厨房炉灶、明亮的窗边，或书本文件之间｜眼睛、心火｜宜走陆路｜晴
震｜东｜卯｜外头的动静对你有利，也利东方｜虚惊，心神不定｜树丛、大路旁，或热闹的地方｜脚、腿｜宜动，但一路匆忙｜雷
巽｜东南｜辰巳｜买卖流通、花木茶果一类有好处｜有人背后算计，拿不定主意｜菜园花木旁，或木制的箱柜里｜大腿、手臂｜顺风，也可走水路｜风
坎｜北｜子｜近水的事有好处，也利北方｜失窃、陷入困境，酒后要当心｜水边、沟渠、厕所厨房的下水处｜耳朵、肾与血｜有险阻，看好财物｜雨
艮｜东北｜丑寅｜田宅山林有好处，事情有始有终｜处处受阻，事情卡住｜门边、小路旁、山石或土堆间｜手指、鼻、背｜有阻隔，宜停一停｜云，久雨则止
坤｜西南｜未申｜田土房产、乡邻或女性长辈会帮上忙｜小人暗中妨碍，田宅有损｜平地、仓库，或陶器、方形的容器里｜腹部、脾胃｜宜留不宜走｜阴`
  .trim()
  .split('\n')
  .map((row) => row.split('｜') as [string, string, string, string, string, string, string, string, string])

const towards = /，也利.方$/

const signs = new Map(
  rows.map(([name, direction, days, brings, threatens, hides, hurts, travels, weather]) => [
    name,
    {
      direction,
      days,
      brings: brings.replace(towards, ''),
      favours: towards.exec(brings)?.[0] ?? '',
      threatens,
      hides,
      hurts,
      travels,
      weather,
    },
  ]),
)

export const signsOf = (trigram: string): TrigramSigns => signs.get(trigram)!
