import { readLunduanInput, type LunduanAnswer } from '../../contracts/bazi/lunduan.ts'
import { figure } from '../../contracts/shape.ts'
import { chart } from '../frame/call.ts'
import { careerOf, wealthOf } from '../methods/judgement/estimates.ts'
import { judgeInput } from '../methods/judgement/judge.ts'
import { kinOf, portrayDay, portrayPillars } from '../methods/judgement/portraits.ts'
import { yingqiCombo } from '../methods/judgement/timing.ts'

/** The judgement that is kept with a chart: what its screens can't do without, and the input for all the rest. */
function lunduanAnswer(body: Record<string, unknown>): LunduanAnswer {
  const input = readLunduanInput(body)
  const judged = judgeInput(input)
  return {
    overview: {
      dayGan: input.basic.dayGan,
      dayZhi: input.basic.dayZhi,
      wealthLevel: wealthOf(judged),
      careerHeight: careerOf(judged),
      kin: kinOf(judged),
    },
    yingqiCombo: yingqiCombo(judged),
    input,
  }
}

export const routes = [
  chart('POST', '/v2/bazi/lunduan/compute', ({ body }) => lunduanAnswer(body)),
  chart('GET', '/v2/bazi/rizhu-analysis', ({ query }) =>
    portrayDay(query.dayPillar ?? '', figure(query.age) || null),
  ),
  chart('POST', '/v2/bazi/rizhu-analysis/four-pillars', ({ body }) => portrayPillars(body)),
]
