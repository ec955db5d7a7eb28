import { lineOf } from '../../../classics/listener.ts'
import type { Judged, Position } from '../judged.ts'
import { isHeavy, isThere, isVisible, weightOf } from '../judged.ts'
import { markedPillars } from '../marked-pillars.ts'
import { signsNamed, tellWeight, tellWhere } from '../telling.ts'
import type { Draft } from '../themes.ts'

/** Learning by 印 (taking in) and 食 (giving out), and by the stars of letters. */

function takingIn(judged: Judged): Draft {
  const [star] = signsNamed(judged, '印')
  const basis = [...tellWhere(judged, '印'), tellWeight(judged, '印')]
  const statement = (tone: Draft['tone'], title: string, text: string, more: string[]): Draft => ({
    theme: 'study',
    subCategory: 'ability',
    tone,
    title,
    text,
    basis: [...basis, ...more],
    source: '十神推导',
  })
  if (!star)
    return statement(
      'zhong',
      '不见印星',
      '坐着听讲不是你的长处，边做边学记得最牢，找个肯带着你动手的人。',
      [],
    )
  if ((isVisible(judged, '财') || isHeavy(judged, '财')) && weightOf(judged, '财') > weightOf(judged, '印'))
    return statement(
      'xiong',
      '财印相碍',
      '学得会，也容易被玩乐和零碎的事打断，一段时间只学一样，学完再换。',
      [...tellWhere(judged, '财', 1), tellWeight(judged, '财')],
    )
  const isWide = star.god === '偏印'
  return isThere(judged, '印') && weightOf(judged, '印') >= 1
    ? statement(
        'ji',
        `${star.god}有根`,
        isWide
          ? '领悟快，冷门的学问也钻得进去，越是没人教的越学得好。'
          : '读书坐得住，基础打得牢，按部就班，学什么都学得深。',
        ['财星不重，不来相克'],
      )
    : statement('zhong', `${star.god}较轻`, '悟性有，定力要靠安排：每天固定一段时间，比临时用功有效。', [])
}

function givingOut(judged: Judged): Draft[] {
  if (!isVisible(judged, '食') || !isHeavy(judged, '食')) return []
  const [star] = signsNamed(judged, '食')
  return [
    {
      theme: 'study',
      subCategory: 'skill',
      tone: 'ji',
      title: `${star!.god}透出`,
      text:
        star!.god === '食神'
          ? lineOf(
              '学到的东西能慢慢做成手艺，写作、烹调、教人都合适。 | 学到的东西爱动手试，搭积木、做点心都合适。',
            )
          : lineOf(
              '想法多、表达强，文艺、设计和新技术学得最快。 | 想法多、话也多，唱歌和画画学得最快。 | 想法多、话也多，文艺和新鲜东西学得最快。',
            ),
      basis: [...tellWhere(judged, '食'), tellWeight(judged, '食')],
      source: '十神推导',
    },
  ]
}

const times: Record<Position, [text: string, child: string, late: string]> = {
  year: ['从小读书就不费力', '读书不费力', '从小读书就不费力'],
  month: ['越是要紧的考试越发挥得好', '考试里发挥得好', '越是要紧的考试越发挥得好'],
  day: ['工作以后继续进修，收获最大', '工作以后继续进修，收获最大', '工作以后学到的最多'],
  hour: [
    '越往后越有书卷气，什么时候学都不迟',
    '越往后越有书卷气，什么时候学都不迟',
    '到今天还有书卷气，学什么都不迟',
  ],
}

const letters: Record<string, string> = { 文昌贵人: '记得快', 学堂: '底子好', 词馆: '会写会说' }

/** Stars on one pillar speak of the same time of life, which is told once. */
function stars(judged: Judged): Draft[] {
  const marks = markedPillars(judged, Object.keys(letters))
  return [...new Set(marks.map(({ at }) => at[0]!))].map((position) => {
    const own = marks.filter(({ at }) => at[0] === position)
    const told = own.map(({ star }) => letters[star]).join('，')
    const [text, child, late] = times[position]
    return {
      theme: 'study',
      subCategory: 'exam',
      tone: 'ji',
      title: own.map(({ star }) => star).join('、'),
      // At fifty examinations are over.
      text: {
        text: `${told}，${text}。`,
        child: `${told}，${child}。`,
        late: `当年${told}，${late}。`,
        lateFrom: 50,
      },
      basis: own.flatMap(({ basis }) => basis),
      source: '核心参数',
    }
  })
}

export const statements = (judged: Judged): Draft[] => [
  takingIn(judged),
  ...givingOut(judged),
  ...stars(judged),
]
