import { branchesCombine } from '../../../calendar/branch-relations.ts'
import { clashBranch } from '../../../calendar/ganzhi.ts'
import { say, type Line } from '../../../classics/listener.ts'
import type { Judged, Position } from '../judged.ts'
import { isVisible, listenerIn } from '../judged.ts'
import { markedPillars } from '../marked-pillars.ts'
import { branchesOf } from '../signs.ts'
import { tellWhere } from '../telling.ts'
import type { Draft } from '../themes.ts'

/** Who helps and what to be careful about, by the marks on the pillars. */

const helpers: Record<Position, Line> = {
  year: { text: '长辈和老家的人', late: '老家的人和老亲戚' },
  month: { text: '上司、同事和老同学', child: '老师和同学', late: '老同事和老同学' },
  day: { text: '身边最亲近的那个人', child: '每天陪着你的家里人' },
  hour: {
    text: '晚辈、下属和年轻的朋友',
    child: '一起玩的伙伴',
    youth: '合得来的朋友',
    late: '晚辈和年轻的朋友',
  },
}

const kindness: Record<string, string> = {
  天乙贵人: '有难处时肯伸手的',
  天德贵人: '能替你化解误会的',
  月德贵人: '待你和气、不计较的',
  太极贵人: '能点醒你的',
}

const nobles = (judged: Judged): Draft[] =>
  markedPillars(judged, Object.keys(kindness))
    .slice(0, 2)
    .map(({ star, at, basis }, place) => ({
      theme: 'resource',
      subCategory: 'network',
      tone: 'ji',
      title: star,
      text: `${kindness[star]}，多半是${at
        .slice(0, 2)
        .map((position) => say(listenerIn(judged, judged.nowYear), helpers[position]))
        .join('，或是')}${place ? '' : '，有事早些开口'}。`,
      basis,
      source: '核心参数',
    }))

const cautions: Record<string, Line> = {
  羊刃: {
    text: '做事冲得快，刀具、运动和驾车时慢半拍',
    child: '好动，容易摔着，刀剪用完就收好',
    youth: '做事冲得快，运动和用刀时慢半拍',
    late: '手脚快，上下楼和用刀时慢半拍',
  },
  飞刃: {
    text: '容易磕碰，搬重物、用工具先戴好护具',
    child: '容易磕碰，尖的、硬的东西放远些',
    youth: '容易磕碰，运动先戴好护具',
    late: '容易磕碰，重的东西请人搬',
  },
  流霞: '小伤口及时处理，按时体检',
  灾煞: { text: '水火电气勤检查，出门先看天气', child: '离水火电气远些，出门先看天气' },
}

const times: Record<Position, Line> = {
  year: { text: '小时候磕碰多，长大后反而稳', late: '小时候磕碰多，后来反而稳' },
  month: {
    text: '忙起来的日子尤其要留意',
    child: '刚到新地方时尤其要留意',
    late: '事情一多尤其要留意',
  },
  day: '在家里也要小心',
  hour: { text: '年纪大了以后更要当心', child: '长大以后也要记着', late: '这几年更要当心' },
}

function accidents(judged: Judged): Draft[] {
  const { pillars } = judged
  const listener = listenerIn(judged, judged.nowYear)
  const branches = branchesOf(pillars)
  return markedPillars(judged, Object.keys(cautions))
    .slice(0, 2)
    .map(({ star, at: [first], basis }, place, [before]) => {
      const branch = pillars[first!][1]!
      const isStirred = branches.includes(clashBranch(branch))
      const isHeld = branches.some((other) => branchesCombine(other, branch))
      return {
        theme: 'disaster',
        subCategory: 'accident',
        tone: isHeld && !isStirred ? 'zhong' : 'xiong',
        title: star,
        // Two on one pillar speak of the same time, which is told once.
        text: `${say(listener, cautions[star]!)}${place && before!.at[0] === first ? '' : `；${say(listener, times[first!])}`}。`,
        basis: [
          ...basis,
          ...(isStirred ? [`${branch}逢${clashBranch(branch)}冲`] : []),
          ...(isHeld ? [`${branch}逢六合，力量减轻`] : []),
        ],
        source: '凶象规则',
      }
    })
}

/** 伤官 against 官, both in the open: quarrels with rules and those who hold them. */
function quarrels(judged: Judged): Draft[] {
  if (!isVisible(judged, '伤官') || !isVisible(judged, '官')) return []
  const soothes = (['印', '财'] as const).find((family) => isVisible(judged, family))
  return [
    {
      theme: 'disaster',
      subCategory: 'lawsuit',
      tone: soothes ? 'zhong' : 'xiong',
      title: '伤官见官',
      text: soothes
        ? soothes === '印'
          ? '话说重了会惹来口舌，请懂规矩的人出面就能了结。'
          : {
              text: '话说重了会惹来口舌，各让一步、把钱的事说清就能了结。',
              child: '话说重了会惹来口舌，先道个歉、再讲道理就能了结。',
            }
        : {
            text: '合同、罚单和投诉要及时处理，文字凭证留好。',
            child: '不服管的时候容易顶撞，话放慢，把道理讲完。',
          },
      basis: [
        ...tellWhere(judged, '伤官', 1),
        ...tellWhere(judged, '官', 1),
        soothes ? `${tellWhere(judged, soothes, 1)[0]}，可以化解` : '天干不见印与财来化解',
      ],
      source: '凶象规则',
    },
  ]
}

export const statements = (judged: Judged): Draft[] => [
  ...nobles(judged),
  ...accidents(judged),
  ...quarrels(judged),
]
