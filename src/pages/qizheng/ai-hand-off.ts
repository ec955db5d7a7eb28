import type { QizhengChart } from '@contracts/qizheng'
import type { JsonRecord } from '@contracts/read'

/** What the AI page gets: where everything stands, so that it needn't invent it, but none of our own readings. */
export function chartForAi({ input, ming, daytime, bodies, palaces, reading }: QizhengChart): JsonRecord {
  const sayings = reading.sections.map(({ title, text }) => `${title}：${text}`)
  const limit = reading.sections.find(({ title }) => title === '洞微大限')?.text.split('\n')[0]
  return {
    input,
    title: `七政四余 · 命宫${ming.palace}宫`,
    dateStr: `${input.date} ${input.time}`,
    // What part of life it is now is asked for most.
    overview: [reading.overview, limit].filter(Boolean).join('\n'),
    chart: {
      命度: `${ming.palace}宫（${ming.ci}）${ming.mansion}宿${ming.mansionDegree}度`,
      宫主: ming.palaceLord,
      度主: ming.degreeLord,
      昼夜: daytime ? '昼生' : '夜生',
      十一曜: bodies.map(
        ({ name, retrograde, palace, role, mansion, mansionDegree, nature }) =>
          `${name}${retrograde ? '（逆行）' : ''}：${palace}宫，${role}，${mansion}宿${mansionDegree}度，${nature}曜`,
      ),
      十二宫: palaces.map(({ branch, role }) => `${branch}：${role}`),
      断语: sayings,
    },
  }
}
