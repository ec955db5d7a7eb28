// @vitest-environment node
import { readJieyouPanBundle } from '@contracts/jieyou'
import { readJinkueLesson } from '@contracts/jinkue'
import { readLiurenView } from '@contracts/liuren'
import { readLiuyaoChart, readLiuyaoDisplay, readLiuyaoShensha } from '@contracts/liuyao'
import { readQimenChart } from '@contracts/qimen/chart'
import { readQimenSurface } from '@contracts/qimen/layers'
import { describe, expect, test } from 'vitest'
import { layChart } from '@/utils/methods/qimen-chart'
import type { CastTime } from '@contracts/calendar'
import { castTimeText } from '@/utils/readings/jieyou'
import type { Call, Compute } from '../../../server/frame/call'
import { castQuestion } from '../../../server/jieyou/cast'
import { jinkouLesson, liurenLayout, qimenHorse, qimenPalaces } from './layouts'

const types = import.meta.glob<{ compute: Compute }>(
  ['../../../server/compute/{qimen,liu,jinkue}*.ts', '!**/*.test.ts'],
  {
    eager: true,
  },
)

/** What a method's own page gets. */
const ask = (type: string, input: object): unknown => {
  const { compute } = types[`../../../server/compute/${type}.ts`]!
  return JSON.parse(JSON.stringify(compute({ ...input }, {} as Call)))
}

const members = <Name extends string>(from: object, names: readonly Name[]) =>
  Object.fromEntries(names.map((name) => [name, (from as Record<Name, unknown>)[name]]))

/** Twenty minutes of a hundred years, the same each time; the last four at the edges of a day. */
const minutes = Array.from({ length: 20 }, (_, at) => {
  const moment = new Date(Date.UTC(1950, 0, 1) + ((at * 7919 + 13) % 20) * 2_753_921_000 * 60 + at * 60_000)
  return {
    year: moment.getUTCFullYear(),
    month: moment.getUTCMonth() + 1,
    day: moment.getUTCDate(),
    ...(at < 16
      ? { hour: moment.getUTCHours(), minute: moment.getUTCMinutes() }
      : { hour: [0, 23][at % 2]!, minute: 59 }),
  }
})

const question = '这笔货款月底能收回来吗'

// In New York, before and after 立春, which came at 20:46 there.
const abroad = [30, 59].map((minute) => ({ year: 2027, month: 2, day: 3, hour: 20, minute, sunAhead: -780 }))

describe.each([...minutes, ...abroad])('$year-$month-$day $hour:$minute', (moment) => {
  const { bundle } = castQuestion(
    { question, gender: '女', ziweiOptions: { algorithm: 'default', dayDivide: 'forward' } },
    moment,
    null,
  )
  const { pans, display, liuyaoDisplay } = readJieyouPanBundle(JSON.parse(JSON.stringify(bundle)))
  const { year, month, day, hour, minute, sunAhead } = moment as CastTime

  test('the 奇门 plate is that of its page', () => {
    const answer = readQimenChart(ask('qimen', { ...moment, customJu: '', panMode: '时盘', qiJu: 'zhirun' }))
    const asked = { info: answer.info, palaces: answer.palaces, variant: 'qimen-result' }
    const page = layChart(answer, readQimenSurface(ask('qimen-surface', asked)))
    const drawn = ['id', 'god', 'star', 'door', 'doorStyle', 'showKongWang', 'stemSky', 'stemEarth'] as const
    const shown = ({ stemSkyList, stemEarthList, ...palace }: (typeof page.palaces)[number]) => ({
      ...members(palace, drawn),
      colors: [...stemSkyList, ...stemEarthList].map(({ color }) => color),
    })
    expect(qimenPalaces(display!.qimen!).map(shown)).toEqual(page.palaces.map(shown))
    expect(qimenHorse(display!.qimen!)).toBe(page.chartInfo.maXing)
    expect(page.outerLabels).toMatchObject(display!.qimen!.outerLabels)
    expect(display!.qimen!.palaces.some(({ godRumu }) => godRumu)).toBe(page.chartInfo.zhiFuPalace === 2)
    expect(pans.qimen!.info).toEqual(members(answer.info, ['ju', 'zhiFu', 'zhiShi', 'kongWang', 'maXing']))
  })

  test('the 六爻 board is that of its page', () => {
    const tossed = liuyaoDisplay!.yaoDisplay.toReversed()
    const yaoData = {
      yaoList: tossed.map(({ yaoXiang }) => yaoXiang),
      yaoMark: tossed.map(({ hasDong }) => (hasDong ? '○' : '')),
    }
    const cast = readLiuyaoChart(ask('liuyao', { mode: 'paipan', yaoData, dateInfo: moment }))
    const page = readLiuyaoDisplay(ask('liuyao-display', { data: { ...cast, dateInfo: moment } }))
    const { movingLabels } = readLiuyaoShensha(ask('liuyao-shensha', { ctx: page.shenshaCtx }))
    const rows = page.display.yaoDisplay.map((row, at) => ({
      ...row,
      shenshaLabels: movingLabels[5 - at],
      bianYaoXiang: row.bianYaoXiang || row.yaoXiang,
    }))
    expect(liuyaoDisplay!.yaoDisplay).toEqual(rows)
    expect(pans.liuyao!.paiPan.bianGua.guaName).toBe(page.display.bianGua.guaName)
    expect(liuyaoDisplay).toMatchObject({
      benGong: page.display.benGuaGong,
      bianGong: page.display.bianGuaGong,
      yuePo: page.display.reportMetadata.yuePo,
      kongWang: page.display.kongWangDay,
    })
  })

  test('the 大六壬 lesson is that of its page', () => {
    const page = readLiurenView(
      ask('liuren-view', {
        date: [year, month, day, hour, minute],
        sunAhead,
        panMode: 'normal',
        options: {},
      }),
    )
    const layout = liurenLayout(pans.liuren!)
    expect(layout.transmissions).toEqual(page.sanChuanDisplay)
    expect(layout.lessons).toEqual(page.siKeDisplay)
    // The centre of the plate has no cells.
    const rim = (rows: object[][]) =>
      rows.flat().flatMap((cell) => ('tianPan' in cell && cell.tianPan ? [cell] : []))
    expect(rim(layout.plate)).toEqual(
      rim(page.yinpanRows).map((cell) => expect.objectContaining(withoutEarth(cell))),
    )
  })

  test('the 金口诀 lesson is that of its page', () => {
    const branch = pans.liuren!.info.zhanShi
    const page = readJinkueLesson(
      ask('jinkue', { action: 'computeKeshi', view: 'page-v3', ...moment, difen: branch }),
    )
    const drawn = ['gan', 'zhi', 'name', 'wuxing', 'isYong', 'isKong', 'motionTagsArr', 'shensha'] as const
    const strengths = ['wuxingStatusInner', 'wuxingStatusOuter'] as const
    for (const [name, position] of Object.entries(jinkouLesson(display!.jinkou!.rows)!))
      expect(members(position, [...drawn, ...strengths])).toEqual(
        members(page[name as 'renyuan'], [...drawn, ...strengths]),
      )
  })
})

const withoutEarth = (cell: object) =>
  Object.fromEntries(Object.entries(cell).filter(([name]) => name !== 'diPan'))

test('a cast keeps its minute on a phone whose own summer time leaves that hour out', () => {
  const own = process.env.TZ
  process.env.TZ = 'America/New_York'
  expect(new Date('2027-03-14T02:30').getHours()).toBe(3)
  expect(castTimeText('2027-03-14T02:30')).toMatch(/3月14日 02:30$/)
  process.env.TZ = own
})
