// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { startApiServer } from '../../../tests/support/api-server'
import { openDeviceAt } from '../../../tests/support/device'
import { computeChartShenshu } from './shenshu-calc'

beforeEach(() => openDeviceAt('http://localhost'))

test('a chart takes the server’s word that 生肖神数 isn’t open, and calls nothing failed', async () => {
  const birth = { yearZhi: '午', timeZhi: '辰', lunarMonth: 4, lunarDay: 12, gender: 'female' as const }
  const server = await startApiServer()
  openDeviceAt(server.url)
  expect(await computeChartShenshu(birth)).toBeUndefined()
  server.close()
  // Now there is no server at all, and a retry may help.
  expect(await computeChartShenshu(birth)).toBeNull()
})
