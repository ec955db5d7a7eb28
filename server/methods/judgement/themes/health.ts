import { elementRuling } from '../../../calendar/element-relation.ts'
import { clashBranch, elements, stemElement, stems } from '../../../calendar/ganzhi.ts'
import { elementOrgans } from '../../bazi/palm-texts.ts'
import type { Judged } from '../judged.ts'
import { weightOf } from '../judged.ts'
import { knownPillars } from '../signs.ts'
import { positionNames, signsNamed, tellSign } from '../telling.ts'
import type { Draft } from '../themes.ts'

/** Which organs to look after (三命通会, 论疾病). Leanings of a constitution, no diagnosis. */

const organs: Record<string, string> = {
  甲: '胆',
  乙: '肝',
  丙: '小肠',
  丁: '心脏',
  戊: '胃',
  己: '脾',
  庚: '大肠',
  辛: '肺',
  壬: '膀胱',
  癸: '肾',
}

const care: Record<string, string> = {
  木: '早些睡，少动气，眼睛和筋骨也要歇',
  火: '情绪平稳些，中午歇一会儿，睡得好就恢复得快',
  土: '三餐定时，少吃生冷和甜腻，吃饭时不想别的事',
  金: '换季添衣，少烟尘，多走路把气息养长',
  水: '多喝水，腰和脚注意保暖',
}

const ownStems = (element: string) => stems.filter((stem) => stemElement(stem) === element)

/** Nobody looks after his small intestine: the text names what he can feel. */
const felt = (element: string) => elementOrgans[element]![0]

/** The organs of the stems that the chart has; those of both stems when it has neither. */
function tellOrgans({ signs, pillars }: Judged, element: string): string {
  const there = ownStems(element).filter(
    (stem) => pillars.day[0] === stem || signs.some((sign) => sign.stem === stem),
  )
  return (there.length ? there : ownStems(element)).map((stem) => `${stem}配${organs[stem]}`).join('，')
}

function pressed(judged: Judged): Draft[] {
  return elements
    .filter((element) => {
      const weight = weightOf(judged, element)
      return weight > 0 && weight <= 1.5 && weightOf(judged, elementRuling(element)) >= 3
    })
    .map((element) => {
      const ruler = elementRuling(element)
      const [sign] = signsNamed(judged, ruler)
      return {
        theme: 'health',
        subCategory: 'body',
        tone: 'xiong',
        title: `${ruler}克${element}`,
        text: `平时多照顾${felt(element)}：${care[element]}。`,
        basis: [
          `${ruler}${weightOf(judged, ruler)}分，${element}只有${weightOf(judged, element)}分，${element}被克`,
          ...(sign ? [tellSign(judged.pillars, sign)] : []),
          tellOrgans(judged, element),
        ],
        source: '五行脏腑',
      }
    })
}

const absent = (judged: Judged): Draft[] =>
  elements
    .filter((element) => !weightOf(judged, element))
    .map((element) => ({
      theme: 'health',
      subCategory: 'body',
      tone: 'zhong',
      title: `四柱少${element}`,
      text: `${felt(element)}要常养着：${care[element]}。`,
      basis: [`四柱天干与藏干里${element}为0分`, tellOrgans(judged, element)],
      source: '五行脏腑',
    }))

/** A chart born in the cold without fire, or in the heat without water. */
function climate(judged: Judged): Draft[] {
  const month = judged.pillars.month[1]!
  const isCold = '亥子丑'.includes(month)
  const [wanted, text]: [string, Draft['text']] = isCold
    ? ['火', '底子偏寒，晒太阳和热食最养你。']
    : [
        '水',
        {
          text: '底子偏燥，容易上火，少熬夜、少辛辣，天热时慢半拍。',
          child: '底子偏燥，容易上火，多喝水，早些睡，天热时少在太阳下跑。',
        },
      ]
  if ((!isCold && !'巳午未'.includes(month)) || weightOf(judged, wanted) > 1) return []
  // Elsewhere on the page the chart may be told to keep away from it.
  if (['忌', '仇'].includes(judged.useful.tags[wanted]!)) return []
  return [
    {
      theme: 'health',
      subCategory: 'remedy',
      tone: 'zhong',
      title: isCold ? '冬生少火' : '夏生少水',
      text,
      basis: [`生在${month}月，${wanted}只有${weightOf(judged, wanted)}分`],
      source: '调候用神',
    },
  ]
}

function even(judged: Judged): Draft[] {
  const ordered = [...elements].sort((one, other) => weightOf(judged, other) - weightOf(judged, one))
  const [most, least] = [ordered[0]!, ordered[4]!]
  return [
    {
      theme: 'health',
      subCategory: 'body',
      tone: 'ji',
      title: '五行有制',
      text: `五脏大体均衡，底子不差；平常保养从${felt(least)}开始。`,
      basis: [
        `五行齐全，最重的${most}${weightOf(judged, most)}分，最轻的${least}${weightOf(judged, least)}分，没有被克得过重的`,
        tellOrgans(judged, least),
      ],
      source: '五行脏腑',
    },
  ]
}

/** Where the branches sit in the body (三命通会, 论疾病). */
const places: Record<string, string> = {
  子: '耳朵',
  丑: '肚子',
  寅: '双手',
  卯: '手指',
  辰: '肩膀和胸口',
  巳: '咽喉和牙齿',
  午: '眼睛',
  未: '脊背',
  申: '呼吸道',
  酉: '肠胃',
  戌: '腿和脚踝',
  亥: '头部',
}

/** The first two branches that clash: both of their places get tired. */
function clashes({ pillars }: Judged): Draft[] {
  const known = knownPillars(pillars)
  const pair = known.flatMap(([position, pillar], at) =>
    known
      .slice(at + 1)
      .filter(([, other]) => clashBranch(pillar[1]!) === other[1])
      .map(([otherPosition, other]) => [position, pillar[1]!, otherPosition, other[1]!] as const),
  )[0]
  if (!pair) return []
  const [position, branch, otherPosition, other] = pair
  const tired = `${places[branch]}、${places[other]}`
  const text = `忙乱的日子里，${tired}容易不舒服，隔一阵歇一歇。`
  return [
    {
      theme: 'health',
      subCategory: 'risk',
      tone: 'xiong',
      title: `${branch}${other}相冲`,
      text: { text, child: `玩累了，${tired}容易不舒服，早点歇下。`, youth: text },
      basis: [`${positionNames[position]}支${branch}与${positionNames[otherPosition]}支${other}相冲`],
      source: '地支关系',
    },
  ]
}

export function statements(judged: Judged): Draft[] {
  const troubles = [...pressed(judged), ...absent(judged)]
  return [...(troubles.length ? troubles : even(judged)), ...clashes(judged), ...climate(judged)]
}
