// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startApiServer, type ApiServer } from '../../tests/support/api-server'

let server: ApiServer
beforeAll(async () => {
  server = await startApiServer()
})
afterAll(() => server.close())

const cast = async (type: string, input: object) => server.as().post(`/compute/${type}`, input)

// Every object has a "constructor", also the tables in which doors, lines and stars are looked up.
test('a word that is no door, line or kind of match is taken for none', async () => {
  const palaces = [{ id: 1, door: 'constructor', stemSky: '', stemEarth: '' }]
  expect((await cast('qimen-surface', { palaces })).data.rows).toMatchObject([{ problems: { menpo: false } }])
  const yaoList = Array<string>(6).fill('constructor')
  expect((await cast('liuyao', { yaoData: { yaoList, yaoMark: [] } })).status).toBe(400)
  expect((await cast('match-compare', { matchType: 'constructor', oldScore: 60 })).status).toBe(400)
})

test('a place that doesn’t exist is refused, on the globe as on a chart of 紫微', async () => {
  const birth = { birthParts: [1990, 1, 15, 8, 30], gender: '男', timeOption: 'true', cityLongitude: 1e15 }
  expect(await cast('tieban-view', { action: 'result', params: birth })).toMatchObject({
    status: 400,
    msg: expect.stringContaining('经度'),
  })
  const { data: chart } = await cast('ziwei-view', {
    input: {
      birthDate: '1990-05-12',
      birthHour: 8,
      birthMinute: 12,
      gender: 'male',
      sex: 1,
      horoscopeDate: '2026-5-5',
    },
  })
  const read = (index: number) => {
    const yearly = { ...chart.horoscope.yearly, index }
    return cast('ziwei-jieshuo', { ctx: { ...chart, horoscope: { ...chart.horoscope, yearly } } })
  }
  expect((await read(11)).status).toBe(200)
  for (const index of [-1, 13]) expect((await read(index)).status).toBe(400)
})
