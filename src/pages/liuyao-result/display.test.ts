import { emptyLiuyaoDisplay, liuyaoDisplayVersion } from '@contracts/liuyao'
import { beforeEach, expect, test } from 'vitest'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http, type HttpRequest } from '@/host/http'
import { storage } from '@/host/storage'
import { bumpAccountEpoch } from '@/utils/storage/safe-storage'
import { fetchLiuyaoView } from './display'

beforeEach(() => {
  useFake(storage, memoryStorage())
  bumpAccountEpoch()
})

const cast = {
  solarDate: '2024年4月21日',
  currentHour: '08',
  currentMinute: '05',
  dayGanZhi: '乙卯',
  occupy: '求财',
  yaoList: ['⚊', '--', '--', '--', '--', '--'],
  yaoMark: ['', '', '', '', '×', ''],
  liuShen: ['青龙', '朱雀', '勾陈', '螣蛇', '白虎', '玄武'],
  benGua: { guaName: '地雷复' },
  bianGua: { guaName: '水雷屯' },
}

test('a chart that the device knows is asked for once, and never stands in for a cast of its own minute or lines', async () => {
  const server = scriptedHttp(({ body }: HttpRequest) => {
    const { data } = body as { data: typeof cast }
    const display = { ...emptyLiuyaoDisplay(), ...data, rawData: data, yaoDisplay: Array(6).fill({}) }
    return { body: { success: true, data: { version: liuyaoDisplayVersion, display, shenshaCtx: {} } } }
  })
  useFake(http, server)
  const shown = async (changes: object) => (await fetchLiuyaoView({ ...cast, ...changes })).display
  await shown({})
  expect(await shown({ occupy: '开店' })).toMatchObject({ occupy: '开店', rawData: { occupy: '开店' } })
  expect(server.sent).toHaveLength(1)
  expect(await shown({ currentMinute: '50' })).toMatchObject({ currentMinute: '50', occupy: '求财' })
  expect(await shown({ yaoMark: Array(6).fill('') })).toMatchObject({ yaoMark: Array(6).fill('') })
  expect(server.sent).toHaveLength(3)
})
