import { heluoPillars, type HeluoLisuAnswer } from '../../../contracts/heluo-lisu.ts'
import { branches, mod, pillarPosition } from '../../calendar/ganzhi.ts'
import { beijingNow, clockMs, firstYear } from '../../calendar/moment.ts'
import { pillarYear, type FourPillars } from '../../calendar/pillars.ts'
import { findMoments } from '../../calendar/reverse-lookup.ts'
import { hexagramOf, trigramOf, type Lines } from '../../classics/zhouyi.ts'
import { birthHexagrams, eraOf, heluoBirth, pillarNumbers, type HeluoBirth } from './birth-hexagrams.ts'
import { lifeLine } from './life-line.ts'
import { heluoPeriods } from './periods.ts'

/** 河洛理数 when nobody knows the date behind the four pillars. */

/** Its era and its half of the year, by the latest date that carries the pillars. */
function birthOf(pillars: FourPillars, isMale: boolean): HeluoBirth {
  const now = beijingNow()
  const date = findMoments(pillars, firstYear, now.year).findLast((each) => clockMs(each) <= clockMs(now))
  if (date) return heluoBirth(date, pillars, isMale)
  // They never met, as in the examples of some books. Our own choice: the latest such year, and the half by the month.
  const thisYear = pillarYear(now)
  const year = thisYear - mod(thisYear - 4 - pillarPosition(pillars.year), 60)
  return { pillars, isMale, year, era: eraOf(year), isWaxing: branches.indexOf(pillars.month[1]!) < 6 }
}

function trigramIn(half: Lines) {
  const { name, image } = trigramOf(half)
  return { gua: name, nature: image }
}

export function readFourPillars(pillars: FourPillars, isMale: boolean): HeluoLisuAnswer {
  const hexagrams = birthHexagrams(birthOf(pillars, isMale))
  const { lines, yuantang } = hexagrams.natal
  const { name, lineTexts } = hexagramOf(lines)
  const { quote, plain } = lifeLine(hexagrams.natal, '前半生')
  const [first] = heluoPeriods(hexagrams)
  const numbersOf = (pillar: string) => {
    const [stem, ...branch] = pillarNumbers(pillar)
    return { ganzhi: pillar, ganNum: String(stem), zhiNum: branch.join('、') }
  }
  return {
    gua: { name, upper: trigramIn(lines.slice(3)), lower: trigramIn(lines.slice(0, 3)), lines: [...lines] },
    heluoNumbers: Object.fromEntries(heluoPillars.map((each) => [each, numbersOf(pillars[each])])),
    totalNumber: hexagrams.heaven.sum + hexagrams.earth.sum,
    yao: {
      position: yuantang + 1,
      name: lineTexts[yuantang]!.name,
      period: `${first!.startAge}-${first!.endAge}岁`,
    },
    tiawen: `${quote}\n${plain}`,
    relatedTiawen: lineTexts.flatMap(({ name, text }, at) =>
      at === yuantang ? [] : { yao: at + 1, text: `${name}：${text}` },
    ),
  }
}
