import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http, type HttpRequest } from '@/host/http'
import { storage } from '@/host/storage'
import { casting } from './casting'
import { comparison } from './comparison'

const Page = defineComponent({ mixins: [casting, comparison], render: () => null })

const born = { date: { year: 1988, month: 3, day: 2 } }
const wife = { ...born, name: '林清越', gender: 'female' as const, role: '妻子' }
const colleague = { ...born, name: '赵小满', gender: 'male' as const, role: '同事' }

beforeEach(() => {
  useFake(storage, memoryStorage())
  const answer = ({ body }: HttpRequest) => {
    const isByStars = (body as { target?: string }).target === 'xingzuo'
    const lovePhilosophy = isByStars ? '直率' : '慢热'
    const compatibility = { score: 62, label: '合得来', sections: [], love: null }
    const compared = { [isByStars ? 'vsXingzuoCompat' : 'vsLingshuCompat']: compatibility }
    return {
      body: {
        success: true,
        data: { version: 'bazi-result-v1', basic: { dayGan: '辛' }, lovePhilosophy, ...compared },
      },
    }
  }
  useFake(http, scriptedHttp(answer))
})

test('somebody compared by star sign takes neither name nor answer of the one compared by life number', async () => {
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
  expect(page.vsTogether?.title).toBe('一起共事')
  page.onAssistModuleChange('lingshu')
  expect(page.vsTogether).toBeNull()
  expect([page.vsOpponentName, page.vsOpponentRole]).toEqual(['林清越', '妻子'])
  expect([page.vsLingshuLovePhilosophy, page.vsXingzuoLovePhilosophy]).toEqual(['慢热', '直率'])
})
