import { branchesCombine, trines } from '../../calendar/branch-relations.ts'
import { branchElement, clashBranch, growthStage, hiddenStems, stemElement } from '../../calendar/ganzhi.ts'
import type { FourPillars } from '../../calendar/pillars.ts'
import type { Family, Pattern, Sign, Strength } from './judged.ts'
import { branchesOf, kindOf } from './signs.ts'

/** 格局: what the month gives the day's stem to work with, and whether the visible stems let it. */

type Found = Pick<Pattern, 'name' | 'god' | 'family'> & { how: string }

const isStore = (branch: string) => '辰戌丑未'.includes(branch)

/** The stem of its own 三合 that a store month hides, and the middle branch that calls it out. */
const storedStems: Record<string, [stem: string, middle: string]> = {
  辰: ['癸', '子'],
  戌: ['丁', '午'],
  丑: ['辛', '酉'],
  未: ['乙', '卯'],
}

export function groupIn(groups: string[], branches: string[], member: string): string | undefined {
  return groups.find(
    (group) => group.includes(member) && [...group].every((branch) => branches.includes(branch)),
  )
}

function findPattern(pillars: FourPillars, signs: Sign[]): Found {
  const [dayStem, month] = [pillars.day[0]!, pillars.month[1]!]
  const named = (stem: string, how: string): Found => {
    const { god, family } = kindOf(dayStem, stem)
    // A store month of the day's own element that shows nothing else.
    return { god, family, how, name: family === '比' ? '月劫格' : `${god}格` }
  }
  const hidden = hiddenStems[month]!
  const main = hidden[0]!
  const own = kindOf(dayStem, main)

  if (own.family === '比' && !isStore(month)) {
    const stage = growthStage(dayStem, month)
    const isBlade = stage === '帝旺' && '甲丙庚壬'.includes(dayStem)
    const name = stage === '临官' ? '建禄格' : isBlade ? '阳刃格' : '月劫格'
    return { ...own, name, how: `月令${month}为日主${dayStem}的${own.god}当令` }
  }

  const visible = signs.filter(({ layer }) => layer === 'visible').map(({ stem }) => stem)
  const shown = hidden.filter((stem) => visible.includes(stem) && kindOf(dayStem, stem).family !== '比')
  if (isStore(month) && shown.length) {
    const [stored, middle] = storedStems[month]!
    const isCalled = shown.includes(stored) && branchesOf(pillars).includes(middle)
    return isCalled
      ? named(stored, `月令${month}藏${stored}，透干，又会${middle}`)
      : named(shown[0]!, `月令${month}藏${shown[0]}，透干`)
  }
  if (shown.includes(main)) return named(main, `月令${month}本气${main}透干`)
  if (shown.length === 1) return named(shown[0]!, `月令${month}藏${shown[0]}，透干`)

  const trine = groupIn(trines, branchesOf(pillars), month)
  const element = trine && branchElement(trine[1]!)
  if (element && element !== stemElement(dayStem)) {
    const stem = hidden.find((each) => stemElement(each) === element)!
    return named(stem, `地支${trine}三合${element}局，月令在其中`)
  }
  return named(main, `月令${month}以本气${main}取格`)
}

/** How a pattern is formed or broken, and what saves it from each break. Only unbound stems do harm. */
interface Conditions {
  ok: (string | false)[]
  bad: [is: boolean, what: string, saved?: (string | false)[]][]
}

export function patternOf(pillars: FourPillars, signs: Sign[], { points, isStrong }: Strength): Pattern {
  const { how, ...found } = findPattern(pillars, signs)
  const tops = signs.filter(({ layer }) => layer === 'visible')
  const has = (name: string) => tops.some(({ god, family }) => god === name || family === name)
  const harms = (name: string) =>
    tops.some(({ god, family, isBound }) => !isBound && (god === name || family === name))
  const month = pillars.month[1]!
  const element = stemElement(pillars.day[0]!)
  const others = branchesOf({ ...pillars, month: '' })
  const isBorne = points >= -2
  // 合杀: the one harmful stem is held, and the pattern's own god is left to itself.
  const isHeld = has('七杀') && !harms('七杀')
  const tenths = (family: Family) =>
    signs.reduce((sum, sign) => sum + (sign.family === family ? Math.round(sign.weight * 10) : 0), 0)

  const conditions: Record<string, () => Conditions> = {
    正官格: () => ({
      ok: [has('财') && '财生官', has('印') && '印护官', isHeld && '七杀被合，官星得清'],
      bad: [
        [harms('伤官'), '伤官见官', [has('印') && '印制伤官']],
        [harms('七杀'), '七杀混官'],
        [
          others.includes(clashBranch(month)),
          `月令${month}逢冲`,
          [others.some((branch) => branchesCombine(branch, month)) && `月令${month}逢六合`],
        ],
      ],
    }),
    财格: () => ({
      ok: [
        has('正官') && '财旺生官',
        has('食') && isBorne && '食伤生财',
        has('印') && '财印并用',
        isHeld && '七杀被合，财星得清',
      ],
      bad: [
        [harms('比'), '比劫分财', [has('食') && '食伤化比劫', has('官') && '官杀制比劫']],
        [harms('七杀'), '财生七杀', [has('食神') && '食神制杀']],
      ],
    }),
    印格: () => {
      // Too much support: a little of what controls it does good.
      const isTooMuch = isStrong && tenths('印') >= 20 && tenths('财') < 15
      return {
        ok: [
          has('官') && '官杀生印',
          has('食') && isBorne && '身强印旺，以食伤泄秀',
          has('财') && isTooMuch && '印多，以财来裁',
        ],
        bad: [[harms('财') && !isTooMuch, '财破印', [has('比') && '比劫制财']]],
      }
    },
    食神格: () => {
      // Wood in summer burns, and water is welcome.
      const isHot = element === '木' && '巳午未'.includes(month)
      const servesOfficer = has('七杀') && !has('财')
      return {
        ok: [
          has('财') && '食神生财',
          servesOfficer && '食神制杀',
          isHot && has('印') && '夏木火炎，喜印来润',
        ],
        bad: [
          [!isHot && !servesOfficer && harms('偏印'), '偏印夺食', [has('财') && '财制偏印']],
          [harms('财') && harms('七杀'), '食神生财而露七杀'],
        ],
      }
    },
    七杀格: () => ({
      ok: [has('食') && '食伤制杀', has('印') && '印化杀'],
      bad: [[harms('财') && !has('食'), '财党七杀而无制', [has('印') && '印化杀']]],
    }),
    伤官格: () => {
      // Metal born in winter is cold water: the fire of an officer warms it.
      const isCold = element === '金' && '亥子丑'.includes(month)
      return {
        ok: [has('财') && '伤官生财', has('印') && '伤官佩印', isCold && has('正官') && '金水伤官喜见官'],
        bad: [[!isCold && harms('正官'), '伤官见官', [has('财') && '财通伤官与官']]],
      }
    },
    阳刃格: () => {
      const isMain = signs.some(({ layer, family }) => layer === 'main' && family === '官')
      return {
        ok: [(has('官') || isMain) && '官杀制刃'],
        bad: [
          [!has('官') && !isMain, '有刃而无官杀'],
          [harms('食') && has('官'), '食伤制官杀', [has('印') && '印护官杀']],
        ],
      }
    },
    建禄格: () => {
      // Wood shines as fire in spring, metal as water in autumn.
      const isBright = (element === '木' || element === '金') && has('食')
      return {
        ok: [
          has('正官') && (has('财') || has('印')) && '用官而有财印相随',
          has('财') && has('食') && '用财而有食伤相生',
          has('七杀') && has('食') && '用杀而有食伤相制',
          isHeld && (has('财') || has('正官')) && '七杀被合，财官得清',
          isBright && !has('财') && !has('官') && '身旺，以食伤泄秀',
        ],
        bad: [[!has('财') && !has('官') && !isBright, '财官都不露']],
      }
    },
  }
  const kinds: Partial<Record<Family, string>> = { 财: '财格', 印: '印格' }
  const kind = found.name === '月劫格' ? '建禄格' : (kinds[found.family] ?? found.name)
  const { ok, bad } = conditions[kind]!()

  const said = (lines: (string | false)[]) => lines.filter((line) => line !== false)
  const breaks = bad.filter(([is]) => is).map(([, what, saved = []]) => ({ what, saved: said(saved) }))
  const formed = said(ok)
  const isSaved = breaks.every(({ saved }) => saved.length)
  return {
    ...found,
    grade: breaks.length ? (isSaved ? '破而有救' : '破格') : formed.length ? '成格' : '平常',
    basis: [how],
    ok: formed,
    bad: breaks.map(({ what }) => what),
    save: [...new Set(breaks.flatMap(({ saved }) => saved))],
  }
}
