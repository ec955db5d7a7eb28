import type { JieyouQimenPan, JieyouQimenPlateDisplay } from '../../../contracts/jieyou.ts'
import { palaceOf } from '../../methods/qimen/palaces.ts'
import { answerQuestion } from '../../methods/qimen/questions/answer-question.ts'
import { castYin, juText } from '../../methods/qimen/yin-plate.ts'
import type { Asked, CastChart } from '../charts.ts'
import { sayAnswer } from '../say-answer.ts'
import { showPlate } from '../qimen-plate.ts'

export function cast({
  moment,
  question,
  isMale,
}: Asked): CastChart<JieyouQimenPan, JieyouQimenPlateDisplay> {
  const plate = castYin(moment)
  const { star, starAt, door, doorAt, pillars, pillar, palaces } = plate
  const trigram = (id: number) => palaceOf(id).trigram
  const asked = answerQuestion(palaces, { ...pillars, pillar }, { question, isWoman: !isMale, moment })
  const facts = `${juText(plate)}，值符天${star}落${trigram(starAt)}宫，值使${door}门落${trigram(doorAt)}宫`
  return { ...showPlate(plate), said: sayAnswer(asked?.answer), facts }
}
