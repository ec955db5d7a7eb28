import type { MangpaiKoujue } from '../../../../contracts/bazi/match.ts'
import { elementRelation } from '../../../calendar/element-relation.ts'
import { branches, growthStage, mod, nayin, nayinElement } from '../../../calendar/ganzhi.ts'
import { yearPillar } from '../../../calendar/pillars.ts'
import { trigramNamed } from '../../../classics/zhouyi.ts'
import type { BaziCast } from '../cast.ts'
import type { MatchParty } from './person.ts'

/**
 * How matches were made in old times (吕才合婚), as 协纪辨方书 records it in order to refute it: by the palaces of the
 * birth years, and by the sound (纳音) of the year with the month. What the sounds fear is told by 三命通会.
 */

/** The year of the pillar, which births before 立春 share with the year before. */
const yearOf = ({ birth, pillars }: BaziCast) =>
  yearPillar(birth.year) === pillars.year ? birth.year : birth.year - 1

/** By the numbers of the 洛书, from 1 on. The middle has no trigram: men go to 坤, women to 艮. */
const palaces = [...'坎坤震巽中乾兑艮离']

/** Men count back from year to year, women forward; in 1864 they stood in 1 and 5. */
function palaceOf(cast: BaziCast): string {
  const years = yearOf(cast) - 1864
  const palace = palaces[mod(cast.isMale ? -years : years + 4, 9)]!
  return palace === '中' ? (cast.isMale ? '坤' : '艮') : palace
}

/** By which lines of the two trigrams differ, from the bottom up. */
const meetings: Record<string, [name: string, text: string]> = {
  '001': ['生气', '上等，家业兴旺'],
  '011': ['天医', '上等，少病少灾'],
  '110': ['福德', '上等，衣食丰足'],
  '111': ['绝体', '中等，要多包容'],
  '101': ['游魂', '中等，聚散不定'],
  '000': ['归魂', '中等，平淡安稳'],
  '100': ['五鬼', '口舌多，凡事先商量'],
  '010': ['绝命', '旧法最忌，意见宜早说开'],
}

function palacesMeet(man: BaziCast, woman: BaziCast): string {
  const [one, other] = [man, woman].map(palaceOf) as [string, string]
  const others = trigramNamed(other).lines
  const differing = trigramNamed(one).lines.map((line, at) => Number(line !== others[at]))
  const [name, text] = meetings[differing.join('')]!
  return `男命${one}宫，女命${other}宫，两卦相配得${name}：${text}。`
}

/** A stem whose stages are those of the element. Earth grows with water. */
const growing: Record<string, string> = { 木: '甲', 火: '丙', 土: '壬', 金: '庚', 水: '壬' }

/** What the month of birth does to the element that stands for the partner: what a man's rules, what rules a woman's. */
function partnerText({ pillars, isMale }: BaziCast): string {
  const own = nayinElement(pillars.year)
  const partner = Object.keys(growing).find(
    (element) => elementRelation(own, element) === (isMale ? 'rules' : 'isRuledBy'),
  )!
  const stage = growthStage(growing[partner]!, pillars.month[1]!)
  const isGrim = ['病', '死', '墓', '绝'].includes(stage)
  const effect = ['死', '墓', '绝'].includes(stage)
    ? '旧说伴侣这边辛苦些，多体谅'
    : ['病', '胎', '养'].includes(stage)
      ? '旧说退财，家用宜有计划'
      : '旧说益财，家业渐丰'
  return `${isMale ? '男命以所克之' : '女命以克我之'}${partner}为${isMale ? '妻' : '夫'}，生在${pillars.month[1]}月，${partner}在${stage}地${isGrim ? '（说气的强弱，与寿命无关）' : ''}，${effect}。`
}

/** 最怕: the year pillars that a year pillar fears. The others fear none by name. */
const fears: Record<string, string> = {
  甲子: '丁卯丁酉戊午',
  乙丑: '己丑己未',
  丁卯: '乙卯乙酉',
  壬申: '丙申丙寅戊午',
  癸酉: '丁酉',
  甲戌: '壬戌',
  乙亥: '癸亥丙午',
  丙子: '庚子',
  丁丑: '辛未丙辰丙戌',
  戊寅: '己亥庚寅辛卯',
  庚辰: '甲辰乙巳',
  辛巳: '丙寅乙巳戊午',
  壬午: '甲午',
  癸未: '庚戌乙未',
  甲申: '戊申庚子',
  乙酉: '己酉己卯戊申庚子辛丑',
  丁亥: '己亥辛卯',
  戊子: '丙午丁未',
  壬辰: '壬戌癸亥丙子',
  癸巳: '丙戌丁亥庚子',
  甲午: '丁卯丁酉戊子',
  乙未: '己未丙申丁酉',
  丙申: '甲申乙酉甲寅乙卯',
  丁酉: '甲申乙酉甲寅乙卯',
  己亥: '辛亥辛巳癸酉',
  甲辰: '壬辰壬戌丙午丁未',
  己酉: '辛卯辛酉',
  丙辰: '戊辰戊戌己亥辛卯',
  戊午: '丙午丁未',
  己未: '丙午丁未',
}

const isAfraid = (one: string, other: string) => !!fears[one]?.match(/../g)?.includes(other)

function fearBetween(man: string, woman: string): { relation: string; judgment: string } | null {
  const afraid = [
    isAfraid(man, woman) && `男命${man}（${nayin(man)}）最怕${woman}`,
    isAfraid(woman, man) && `女命${woman}（${nayin(woman)}）最怕${man}`,
  ].filter(Boolean)
  return afraid.length
    ? { relation: '最怕', judgment: `${afraid.join('，')}，旧书列为相忌，遇事各让一步。` }
    : null
}

/** 孤辰 for men and 寡宿 for women, by the month of birth alone: the month after the year's season, and the one before. */
function lonelyText({ pillars, isMale }: BaziCast): string {
  const season = Math.floor(mod(branches.indexOf(pillars.year[1]!) + 1, 12) / 3)
  const lonely = branches[mod(season * 3 + (isMale ? 2 : -2), 12)]!
  if (pillars.month[1] !== lonely) return ''
  return isMale ? '男命生月犯孤辰，性喜独处。' : '女命生月犯寡宿，性喜清静。'
}

/** Null for two of the same sex: the method knows only man and wife. */
export function oldMethod(one: MatchParty, other: MatchParty): MangpaiKoujue | null {
  if (one.cast.isMale === other.cast.isMale) return null
  const [man, woman] = one.cast.isMale ? [one.cast, other.cast] : [other.cast, one.cast]
  const [his, hers] = [man.pillars.year, woman.pillars.year]
  return {
    nianming: {
      maleWuxing: nayinElement(his),
      femaleWuxing: nayinElement(hers),
      text: partnerText(man) + partnerText(woman),
    },
    nayin: { male: { nayin: nayin(his) }, female: { nayin: nayin(hers) }, xiangke: fearBetween(his, hers) },
    zongjue: {
      title: '九宫配卦',
      steps: [
        palacesMeet(man, woman),
        ...[lonelyText(man), lonelyText(woman)].filter(Boolean),
        '清代《协纪辨方书》认为这些旧法没有依据，只供了解。',
      ],
    },
  }
}
