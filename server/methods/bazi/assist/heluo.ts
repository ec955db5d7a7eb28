import type { HeluoDayunGua, HeluoGua, HeluoYaoMark } from '../../../../contracts/bazi/heluo.ts'
import { luckOf, readLine } from '../../../classics/zhouyi-lines.ts'
import { hexagramOf, lineNames } from '../../../classics/zhouyi.ts'
import {
  birthHexagrams,
  eras,
  heluoBirth,
  isSovereign,
  pillarNumbers,
  type BirthHexagrams,
  type HeluoBirth,
  type HeluoNumber,
  type PlacedHexagram,
} from '../../heluo/birth-hexagrams.ts'
import { lifeLine } from '../../heluo/life-line.ts'
import { heluoPeriods, type Period } from '../../heluo/periods.ts'
import type { ToldReadings } from '../assist.ts'
import type { BaziCast } from '../cast.ts'

const lineType = (line: number | undefined) => (line ? '阳爻' : '阴爻')

function lineText({ lines, position }: Pick<Period, 'lines' | 'position'>): string {
  const { name, text } = hexagramOf(lines).lineTexts[position]!
  return `${name}：${text}`
}

function guaOf(placed: PlacedHexagram, half: '前半生' | '后半生'): HeluoGua {
  const { lines, yuantang } = placed
  const { name, judgement, image } = hexagramOf(lines)
  return {
    name,
    lines: [...lines],
    xiangyi: image,
    yijing: `${judgement}\n${lineText({ lines, position: yuantang })}`,
    plain: lifeLine(placed, half).plain,
  }
}

const marksOf = ({ lines, yuantang }: PlacedHexagram): HeluoYaoMark[] =>
  lines.map((line, pos) => ({ pos, type: line ? '阳' : '阴', isYuantang: pos === yuantang }))

function periodOf(period: Period): HeluoDayunGua {
  const { lines, position, isLater, startAge, endAge } = period
  const { name, short, lineTexts } = hexagramOf(lines)
  return {
    period: `${startAge}-${endAge}岁`,
    startAge,
    guaName: name,
    guaShort: short,
    yaoName: lineNames[position]!,
    yaoType: lineType(lines[position]),
    yaoPos: position,
    ...luckOf(lineTexts[position]!.text),
    source: isLater ? '后天卦' : '先天卦',
    yijing: lineText(period),
    plain: readLine(lines, position).plain,
    // The rules for the hexagrams of years, months and days aren't settled from a readable copy of the book.
    liunianList: [],
  }
}

function derivation(birth: HeluoBirth, { heaven, earth, isHeavenAbove, natal }: BirthHexagrams): string {
  const { year, month, day, hour } = birth.pillars
  const pillars = [year, month, day, hour].map((pillar) => {
    const [stem, ...branch] = pillarNumbers(pillar)
    return `${pillar[0]}${stem} ${pillar[1]}${branch.join('、')}`
  })
  const step = (label: string, own: number, { sum, rest, trigram }: HeluoNumber) => {
    const trigramStep = rest === 5 ? `五居中宫，${eras[birth.era]}寄${trigram.name}卦` : `配${trigram.name}卦`
    return `${label}${sum}${sum > own ? `，减${own}得${sum - own}` : ''}，取${rest}，${trigramStep}`
  }
  const sides = isHeavenAbove ? '阳男阴女，天数在上、地数在下' : '阴男阳女，地数在上、天数在下'
  return [
    pillars.join('；'),
    `奇数相加为${step('天数', 25, heaven)}`,
    `偶数相加为${step('地数', 30, earth)}`,
    `${sides}，得${hexagramOf(natal.lines).name}`,
    `${hour[1]}时生，元堂在${lineNames[natal.yuantang]}`,
  ].join('\n')
}

export function compute({ birth: clock, lunar, pillars, isMale, luck }: BaziCast): ToldReadings {
  if (!luck) return {}
  const birth = heluoBirth(clock, pillars, isMale)
  const hexagrams = birthHexagrams(birth)
  const { heaven, earth, natal, later } = hexagrams
  const periods = heluoPeriods(hexagrams)
  const dayunList = periods.map(periodOf)

  const { age } = luck.liuNian[luck.selected.liunian]!
  const at = periods.findIndex(({ startAge, endAge }) => startAge <= age && age <= endAge)
  const firstLater = periods[6]!

  return {
    heluoResult: {
      genderLabel: isMale ? '乾造' : '坤造',
      sanYuan: eras[birth.era]!,
      isZhizun: isSovereign(natal),
      yearGanzhi: pillars.year,
      monthGanzhi: pillars.month,
      dayGanzhi: pillars.day,
      hourGanzhi: pillars.hour,
      tianShu: heaven.sum,
      diShu: earth.sum,
      tianGuaName: heaven.trigram.name,
      diGuaName: earth.trigram.name,
      tianGuaNum: heaven.number,
      diGuaNum: earth.number,
      numDetail: derivation(birth, hexagrams),
      xiantian: guaOf(natal, '前半生'),
      houtian: guaOf(later, '后半生'),
      xiantianYao: marksOf(natal),
      houtianYao: marksOf(later),
      yuantang: { name: lineNames[natal.yuantang]!, yaoType: lineType(natal.lines[natal.yuantang]) },
      xtYuantang: natal.yuantang,
      htYuantang: later.yuantang,
      zhinian: `${firstLater.startAge}岁（${lunar.year + firstLater.startAge - 1}年）起，由后天卦值年，从${lineNames[later.yuantang]}走起。`,
      dayunList,
      timing: {
        matchedDayun: dayunList[at] ?? null,
        matchedLiunian: null,
        matchedLiuyue: null,
        matchedLiuri: null,
        activeYuantang: periods[at]?.position ?? 0,
        allLiuyueGua: [],
        allLiuriGua: [],
      },
    },
  }
}
