import type { LunduanTone } from '../../../../contracts/bazi/lunduan.ts'
import { branchElement } from '../../../calendar/ganzhi.ts'
import { afterLabel } from '../../../classics/listener.ts'
import type { Judged } from '../judged.ts'
import { ageIn, isVisible } from '../judged.ts'
import { kindOf } from '../signs.ts'
import { standingOf } from '../standing.ts'
import { signsNamed, tellWhere } from '../telling.ts'
import type { Draft } from '../themes.ts'

/** Children by their star (官 for men, 食 for women) and by the hour (三命通会, 论六亲). Never how many. */

/** Few have children before the one age; at the other theirs have grown up. */
const [parentsFrom, freeFrom] = [28, 51]

/** `grown` where one speaks of bringing them up. */
function toParent(judged: Judged, text: string, grown = text, before = '将来，'): string {
  const age = judged.nowYear ? ageIn(judged, judged.nowYear) : null
  if (age === null) return text
  return age < parentsFrom ? afterLabel(text, before) : age < freeFrom ? text : grown
}

const bonds: Record<LunduanTone, string> = {
  ji: '和孩子缘分深，他们有自己的出息，也记得家里',
  zhong: '孩子有得意的时候，也有让你操心的时候，陪着就好',
  xiong: '和晚辈相处要多些耐心，亲近是慢慢来的',
}

const characters: Record<string, string> = {
  食神: '性子温和，会心疼人',
  伤官: '聪明，有自己的想法',
  正官: '懂规矩，让人放心',
  七杀: '胆子大，不服输',
}

const starOf = (judged: Judged) => standingOf(judged, judged.isMale ? '官' : '食')

/** The portrait of the pillars says the same. */
export function childrenIn(judged: Judged): string {
  const { tone, star } = starOf(judged)
  if (!star) return toParent(judged, '和晚辈亲不亲，看平时花多少时间相处。')
  return toParent(judged, `${bonds[tone]}。${isToldByHour(judged) ? '' : `孩子${characters[star.god]}。`}`)
}

function child(judged: Judged): Draft {
  const { tone, basis } = starOf(judged)
  return {
    theme: 'children',
    subCategory: 'child',
    tone,
    title: '子女星',
    text: childrenIn(judged),
    basis: [judged.isMale ? '男命以官杀看子女' : '女命以食伤看子女', ...basis],
    source: '十神分析',
  }
}

/** What the hour's stem says of bringing them up. */
const upbringing: Record<string, [LunduanTone, string, grown: string]> = {
  食神: ['ji', '孩子在宽松的家里长得最好，少催促，多一起吃饭。', '孩子性子宽和，一起吃顿饭，话就多了。'],
  伤官: [
    'xiong',
    '孩子聪明而不爱听话，讲道理比管教有用，让他自己试一次。',
    '孩子聪明，主意自己拿，道理说一遍就够。',
  ],
  正官: ['ji', '孩子愿意守规矩，约好的事你也做到，他就服你。', '孩子守规矩，答应你的事都会做到。'],
  正印: ['ji', '孩子坐得住、爱读书，家里多放几本书就够了。', '孩子爱读书，坐得住，遇事愿意和你商量。'],
}

const hourGod = ({ pillars }: Judged): string => pillars.hour && kindOf(pillars.day[0]!, pillars.hour[0]!).god

/** The hour is the children's own place: what it says of their temper holds, and the star would often contradict it. */
const isToldByHour = (judged: Judged): boolean => {
  const god = hourGod(judged)
  return god === '七杀' || god in upbringing
}

function hour(judged: Judged): Draft[] {
  const { pillars, isMale } = judged
  if (!pillars.hour) return []
  const god = hourGod(judged)
  const told = `时干${pillars.hour[0]}是日主${pillars.day[0]}的${god}`
  const statement = (
    tone: LunduanTone,
    title: string,
    [text, grown]: [text: string, grown?: string],
    basis: string[],
  ): Draft => ({
    theme: 'children',
    subCategory: 'edu',
    tone,
    title,
    text: toParent(judged, text, grown, '等你做了父母，'),
    basis,
    source: '十神分析',
  })
  if (god === '七杀') {
    // One 食 keeps it in order; none, or more than one, is too little or too much.
    const checks = signsNamed(judged, '食').filter(({ layer }) => layer === 'visible').length
    return [
      checks === 1
        ? statement(
            'ji',
            '时上七杀有制',
            ['孩子有胆量，又听得进道理，交给他一件大事，他会做好。'],
            [told, ...tellWhere(judged, '食', 1)],
          )
        : statement(
            'xiong',
            checks ? '时上七杀制过' : '时上七杀无制',
            checks
              ? ['管得太细，孩子放不开手脚，让他自己试几次。', '孩子的事少过问些，他自己会拿定主意。']
              : ['孩子主意大、脾气硬，规矩少而明确，说到就做到。', '孩子主意大、脾气硬，少劝几句更亲近。'],
            [told, checks ? `食伤透出${checks}处，制得太过` : '天干不见食伤来制'],
          ),
    ]
  }
  const found = upbringing[god]
  const rows = found ? [statement(found[0], `时上${god}`, [found[1], found[2]], [told])] : []
  const officer = signsNamed(judged, '官')[0]
  if (isMale && officer && branchElement(pillars.month[1]!) === officer.element && !isVisible(judged, '食'))
    rows.push(
      statement(
        'ji',
        '官星得时',
        ['孩子在正经的路上走得稳，你不必替他铺太多。', '孩子在正经的路上走得稳，不用你操心。'],
        [...tellWhere(judged, '官', 1), `生在${pillars.month[1]}月，${officer.element}当令，不见食伤来克`],
      ),
    )
  return rows
}

export const statements = (judged: Judged): Draft[] => [child(judged), ...hour(judged)]
