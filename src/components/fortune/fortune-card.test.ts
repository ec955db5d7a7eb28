import { shallowMount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { pages } from '@/host/pages'
import { readResultParams } from '@/utils/charts/result-params'
import { saveFortuneProfile } from '@/utils/methods/fortune-profile'
import { compute as calendar } from '../../../server/compute/calendar.ts'
import { openDeviceAt, signInAs } from '../../../tests/support/device'
import FortuneCard from './fortune-card.vue'

test('the 命盘 of a summer birth is cast for standard time, as on its own page', async () => {
  openDeviceAt('http://localhost')
  signInAs(1)
  useFake(
    http,
    scriptedHttp(async ({ url, body }) => ({
      body: {
        success: true,
        data: url.endsWith('/calendar') ? await calendar(body as never, {} as never) : {},
      },
    })),
  )
  const open = vi.spyOn(pages, 'open').mockImplementation(() => {})
  saveFortuneProfile({ name: '小满', gender: '女', birthDate: '1988-07-01', birthTime: '13:10' })
  await shallowMount(FortuneCard).vm.goToYinpanQimen()
  const query = new URLSearchParams(open.mock.lastCall![0].split('?')[1])
  expect(readResultParams('qimen_result_params', query.get('paramsKey')!)).toMatchObject({
    ...{ year: 1988, month: 7, day: 1, hour: 12, minute: 10, panMode: '命盘' },
  })
})
