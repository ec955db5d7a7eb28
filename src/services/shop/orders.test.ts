import { afterEach, expect, test, vi } from 'vitest'
import { apiClient } from '@/services/api/cloud-adapter'
import { cancelOrder, confirmReceipt, requestRefund } from './orders'

afterEach(() => vi.restoreAllMocks())

const changes = [
  ['a cancelled order', () => cancelOrder('7'), 'cancelled', 'pending'],
  ['a receipt', () => confirmReceipt('7'), 'completed', 'shipped'],
  ['money asked back', () => requestRefund('7', '买错了'), 'refunding', 'paid'],
  ['money sent back', () => requestRefund('7', '买错了'), 'refunded', 'paid'],
] as const

test.each(changes)('%s whose answer got lost is no failure', async (_, change, done, before) => {
  let status: string = done
  vi.spyOn(apiClient, 'callFunction').mockImplementation(async ({ data }) => ({
    result:
      data!.action === 'getDetail'
        ? { code: 0, success: true, msg: '', data: { id: 7, status } }
        : { code: -1, success: false, msg: '网络请求失败', data: {} },
  }))
  await change()
  status = before
  await expect(change()).rejects.toThrow('网络请求失败')
})
