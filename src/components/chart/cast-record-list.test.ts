import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { pages } from '@/host/pages'
import CastRecordList from './cast-record-list.vue'

test('from sixteen casts on the open list leads to the records page, with the methods of this one', async () => {
  const open = vi.spyOn(pages, 'open').mockImplementation(() => {})
  const casts = Array.from({ length: 16 }, (_, id) => ({
    id,
    matter: '求财',
    createTime: '2026-09-04 09:05',
    storageKey: id % 2 ? ('taigongQimenHistory' as const) : ('qimenChuantongHistory' as const),
  }))
  const pageWith = (count: number, showHistoryList = true) => ({
    historyList: casts.slice(0, count),
    showHistoryList,
    toggleHistory: () => {},
    openRecord: () => true,
    deleteRecord: () => Promise.resolve(true),
  })
  const list = mount(CastRecordList, { props: { page: pageWith(16) } })
  const link = () => list.findAll('button').find((button) => button.text().startsWith('查看全部记录'))
  expect(link()!.text()).toBe('查看全部记录 (16) ›')
  await link()!.trigger('click')
  expect(open).toHaveBeenCalledWith('/pages/history/history?tab=qimenChuantong,taigong')
  for (const page of [pageWith(15), pageWith(16, false)]) {
    await list.setProps({ page })
    expect(link()).toBeUndefined()
  }
})
