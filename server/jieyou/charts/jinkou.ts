import type { JieyouJinkouPan, JieyouPanDisplay } from '../../../contracts/jieyou.ts'
import { jinkuePositions } from '../../../contracts/jinkue.ts'
import { hourBranch } from '../../calendar/ganzhi.ts'
import { computeLesson } from '../../methods/jinkue/answer.ts'
import { castLesson } from '../../methods/jinkue/cast-lesson.ts'
import { readCast } from '../../methods/jinkue/cast.ts'
import { readingOf } from '../../methods/jinkue/reading.ts'
import type { Asked, CastChart } from '../charts.ts'
import { sayAnswer } from '../say-answer.ts'

const labels = ['人元', '贵神', '将神', '地分']

export function cast({
  moment,
  question,
}: Asked): CastChart<JieyouJinkouPan, NonNullable<JieyouPanDisplay['jinkou']>> {
  // 地分 is the hour's branch, as on a lesson cast by the clock.
  const input = { ...moment, difen: hourBranch(moment.hour) }
  const lesson = computeLesson(input)
  const rows = jinkuePositions.map((name, at) => ({ ...lesson[name], label: labels[at]! }))
  const used = rows.find(({ isYong }) => isYong)!
  const { answer } = readingOf(castLesson(readCast(input)), question)
  return {
    pan: {
      output: rows
        .map(({ label, ganzhi, name, wuxing, wuxingStatus }) =>
          [`${label}：${ganzhi}`, name, wuxing, wuxingStatus].filter(Boolean).join(' '),
        )
        .join('\n'),
    },
    display: {
      rows: rows.map(({ label, gan, zhi, name, wuxing, isYong, isKong, motionTagsArr, shensha, ...row }) => ({
        label,
        gan,
        zhi,
        name,
        wuxing,
        isYong,
        isKong,
        motionTagsArr,
        motionCol: false,
        inner: row.wuxingStatusInner,
        outer: row.wuxingStatusOuter,
        shenshaRows: shensha.map((spirit) => [spirit]),
      })),
      nature: Object.fromEntries(
        Object.entries(lesson.shenshaNatureView).map(([name, { key }]) => [name, key === 'xiong']),
      ),
    },
    said: sayAnswer(answer),
    facts: `用爻${used.label}${used.name}${used.ganzhi}，${used.wuxingStatus}`,
  }
}
