import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import { casting } from './casting'
import { comparison } from './comparison'

const Page = defineComponent({ mixins: [casting, comparison], render: () => null })

const born = { birthYear: 1988, birthMonth: 3, birthDay: 2 }
const wife = { ...born, name: '林清越', gender: 2 as const, role: '妻子' }
const colleague = { ...born, name: '赵小满', gender: 1 as const, role: '同事' }

beforeEach(() => {
  useFake(storage, memoryStorage())
  const data = { version: 'bazi-result-v1', basic: { dayGan: '辛' }, lovePhilosophy: '慢热' }
  useFake(http, scriptedHttp({ body: { success: true, data } }))
})

test('somebody compared by star sign doesn’t take the name of the one compared by life number', async () => {
  const page = mount(Page).vm
  page.setBirth({ birthClock: '1990-05-06 08:30' })
  await page.initData()
  for (const [method, person] of [
    ['lingshu', wife],
    ['xingzuo', colleague],
  ] as const) {
    page.onAssistModuleChange(method)
    page.onVsClick(method)
    page.onVsMemberSelected(person)
    await vi.waitFor(() =>
      expect([page.vsOpponentName, page.vsIsRomantic]).toEqual([person.name, person === wife]),
    )
  }
  page.onAssistModuleChange('lingshu')
  expect([page.vsOpponentName, page.vsOpponentRole]).toEqual(['林清越', '妻子'])
})
