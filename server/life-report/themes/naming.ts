import type { VipReportBoard, VipReportCard } from '../../../contracts/life-report.ts'
import { characterOf } from '../../classics/characters.ts'
import { hexagramSense } from '../../classics/hexagram-senses.ts'
import { Refusal } from '../../frame/call.ts'
import type { ElementTag } from '../../methods/judgement/judged.ts'
import { charsOf, fiveNumbers, nameHexagram, readName, type Name } from '../../methods/naming/name.ts'
import { luckOfNumber } from '../../methods/naming/number-luck.ts'
import { levelOf, soundOf } from '../../methods/naming/sound.ts'
import { card, section } from '../cards.ts'
import { isChild, type Person } from '../person.ts'

export function boards(person: Person): VipReportBoard[] {
  const name = wholeName(person.name)
  return section(
    'naming',
    elementsCard(person),
    name && numbersCard(name),
    name && soundCard(name),
    name && hexagramCard(name),
  )
}

/** Undefined for what isn't a surname with a name, such as a nickname in letters. */
function wholeName(text: string): Name | undefined {
  // Longer ones are what people call somebody, not his name.
  if ([...text].length > 4) return undefined
  try {
    return readName(text)
  } catch (error) {
    if (error instanceof Refusal) return undefined
    throw error
  }
}

function numbersCard(name: Name): VipReportCard {
  const { heaven, person, earth, outer, total } = fiveNumbers(name)
  const { name: image, text } = luckOfNumber(total)
  const own = luckOfNumber(person)
  return card(
    '名字的五个数',
    own.name === image
      ? `整个名字和姓名相接处都合“${image}”之数：${text}。`
      : `整个名字合“${image}”之数：${text}。姓与名相接处合“${own.name}”之数：${own.text}。`,
    [
      `${charsOf(name)
        .map(({ char, kangxi }) => `${char}${kangxi}画`)
        .join('，')}（按康熙字典）`,
      `天格${heaven}，人格${person}，地格${earth}，外格${outer}，总格${total}`,
    ],
  )
}

function soundCard(name: Name): VipReportCard {
  const chars = charsOf(name)
  const { issues } = soundOf(chars)
  return card('名字的声音', issues.length ? `${issues[0]}。` : '念着顺口，叫得响亮。', [
    chars.map((char) => `${char.char}${char.reading}，${levelOf(char)}声`).join('；'),
  ])
}

function hexagramCard(name: Name): VipReportCard {
  const { name: hexagram, number } = nameHexagram(name)
  const strokes = (chars: Name['given']) => chars.reduce((sum, char) => sum + char.strokes, 0)
  return card('名字起的卦', `以姓为上卦、名为下卦，得${hexagram}：${hexagramSense(number)}。`, [
    `姓${strokes(name.surname)}画，名${strokes(name.given)}画，按今天的写法`,
  ])
}

const helps: ElementTag[] = ['用', '喜']

function elementsCard(person: Person): VipReportCard | undefined {
  const { name, judged } = person
  const { useful } = judged
  const signs = [...new Set(name)].flatMap((char) => {
    const { element } = characterOf(char) ?? {}
    return element ? [{ char, element }] : []
  })
  if (!signs.length) return undefined
  const good = signs.filter(({ element }) => helps.includes(useful.tags[element]!))
  const { yong, xi } = useful
  return card(
    '名字里的五行',
    good.length
      ? `“${good.map(({ char }) => char).join('')}”带来${[...new Set(good.map(({ element }) => element))].join('和')}，正是帮你的。`
      : `名字里没有${yong}和${xi}，${isChild(person) ? '起小名' : '起笔名、网名'}时可以挑带${yong}的字。`,
    [signs.map(({ char, element }) => `${char}属${element}`).join('，'), `你最需要${yong}，其次是${xi}`],
  )
}
