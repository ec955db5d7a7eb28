import { feedback } from '@/host/feedback'
import { apiClient } from './cloud-adapter'

/**
 * For the pictures of a form that is kept: the server has each of them before the form is sent, since a picked one wouldn't
 * outlive the app. Answers their addresses; what didn't get through was told.
 */
export async function uploadPicked(paths: readonly string[]): Promise<string[]> {
  if (!paths.length) return []
  feedback.showLoading({ title: '上传中...', mask: true })
  const sent = await Promise.all(paths.map((path) => apiClient.uploadPicture(path)))
  feedback.hideLoading()
  const urls = sent.flatMap((each) => ('url' in each ? each.url : []))
  const refusal = sent.find((each) => 'msg' in each)?.msg
  if (!refusal) feedback.toast({ title: '上传成功', icon: 'success' })
  else feedback.toast(urls.length ? `已上传 ${urls.length}/${paths.length} 张。${refusal}` : refusal)
  return urls
}
