import type { JieyouLiuyaoDisplay, JieyouLiuyaoPan } from '../../../contracts/jieyou.ts'
import { clashBranch, voidBranches } from '../../calendar/ganzhi.ts'
import { fourPillars } from '../../calendar/pillars.ts'
import { buildBoard } from '../../methods/liuyao/board.ts'
import { tossCoins, writeCast, type LiuyaoCast } from '../../methods/liuyao/cast.ts'
import { hexagramsOf } from '../../methods/liuyao/chart.ts'
import { buildLabels } from '../../methods/liuyao/labels.ts'
import { buildReading } from '../../methods/liuyao/reading.ts'
import type { Asked, CastChart } from '../charts.ts'
import { sayAnswer } from '../say-answer.ts'

export function cast({ moment, question, isMale }: Asked): CastChart<JieyouLiuyaoPan, JieyouLiuyaoDisplay> {
  const pillars = fourPillars(moment)
  // By the minute every question of two hours would get the same hexagram.
  const cast: LiuyaoCast = { ...tossCoins(), pillars, at: moment }
  const { main, changed, rows } = buildBoard(cast, pillars.day)
  const paiPan = hexagramsOf(cast)
  const { movingLabels } = buildLabels(writeCast(cast))
  const world = main.lines[main.world]!
  const { answer } = buildReading(cast, question, isMale ? 'male' : 'female')
  const names = `${paiPan.benGua.guaName} → ${paiPan.bianGua.guaName}`
  return {
    pan: { paiPan },
    display: {
      benGong: main.palace,
      bianGong: changed.palace,
      guaXing: main.generation,
      kongWang: voidBranches(pillars.day),
      yuePo: clashBranch(pillars.month[1]!),
      guaShen: main.body,
      // The board draws both hexagrams whole, also where no line moves.
      yaoDisplay: rows.map((row, at) => ({
        ...row,
        bianYaoXiang: row.bianYaoXiang || row.yaoXiang,
        // These begin at the bottom line.
        shenshaLabels: movingLabels[5 - at]!,
      })),
    },
    said: sayAnswer(answer),
    facts: `${names}，世爻${world.relative}${world.branch}`,
  }
}
