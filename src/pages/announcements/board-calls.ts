import type { Paging } from '@contracts/call-fields'
import {
  readAnnouncementComments,
  readAnnouncements,
  type Announcement,
  type AnnouncementForm,
} from '@contracts/community/announcement'
import { apiClient } from '@/services/api/cloud-adapter'
import type { HttpMethod } from '@/services/api/rest-client'
import { standIn } from '@/utils/app/crash-reporter'

/** What the board's server answers. Rejects with a sentence for the user. */
export async function callBoard(
  path: string,
  method: HttpMethod = 'GET',
  body: object = {},
): Promise<unknown> {
  const { result } = await apiClient.callServerAPI(`/announcements${path}`, body, method)
  if (result.code !== 0) throw new Error(result.msg || '请求失败，请重试')
  return result.data
}

/** Undefined when the rows didn't come: what stood stays. */
const rowsOf = <Answer>(path: string, read: (answer: unknown) => Answer): Promise<Answer | undefined> =>
  callBoard(path).then(read).catch(standIn(undefined))

export const fetchAnnouncements = ({ page, pageSize }: Paging) =>
  rowsOf(`?page=${page}&pageSize=${pageSize}`, readAnnouncements)

export const fetchComments = (id: number, { page, pageSize }: Paging) =>
  rowsOf(`/${id}/comments?page=${page}&pageSize=${pageSize}`, readAnnouncementComments)

/** `formKey` keeps a second try from making a second announcement. */
export const saveAnnouncement = (
  id: Announcement['id'] | null,
  form: AnnouncementForm & { formKey: string },
) => (id === null ? callBoard('', 'POST', form) : callBoard(`/${id}`, 'PUT', form))
