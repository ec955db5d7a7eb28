import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { files } from '@/host/files'
import { pictures } from '@/host/pictures'
import { apiClient } from '@/services/api/cloud-adapter'
import FeedbackPage from './feedback.vue'

test('a picture that doesn’t get through is told at once, and two taps send one feedback', async () => {
  const toast = vi.fn()
  useFake(feedback, { toast, showLoading: () => {}, hideLoading: () => {} })
  useFake(files, { displayUrl: (path: string) => path })
  useFake(pictures, { pickImages: async () => ['a', 'b'].map((path) => ({ path }) as never) })
  vi.spyOn(apiClient, 'uploadPicture').mockImplementation(async (path) =>
    path === 'a' ? { url: '/api/uploads/a.png' } : { msg: '图片太大' },
  )
  const send = vi
    .spyOn(apiClient, 'callFunction')
    .mockResolvedValue({ result: { code: 0, success: true, msg: '', data: {} } })

  const page = mount(FeedbackPage)
  const button = (words: string) => page.findAll('button').find((each) => each.text().includes(words))!
  await page.get('input').setValue(' 闪退 ')
  await page.get('textarea').setValue('打开星盘后闪退')
  await button('0/3').trigger('click')
  await vi.waitFor(() => expect(toast).toHaveBeenLastCalledWith('已上传 1/2 张。图片太大'))
  await button('发送反馈').trigger('click')
  await button('发送反馈').trigger('click')
  await vi.waitFor(() => expect(toast).toHaveBeenLastCalledWith({ title: '反馈已发送', icon: 'success' }))
  expect(send.mock.calls).toEqual([
    [
      {
        name: 'user',
        data: {
          action: 'submitFeedback',
          data: {
            formKey: expect.any(String),
            title: '闪退',
            content: '打开星盘后闪退',
            images: ['/api/uploads/a.png'],
          },
        },
      },
    ],
  ])
})
