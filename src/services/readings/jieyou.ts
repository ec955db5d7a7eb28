import {
  readJieyouPanBundle,
  readJieyouRecord,
  readJieyouRecordPage,
  type JieyouCastRequest,
  type JieyouPanBundle,
  type JieyouRecord,
  type JieyouRecordPage,
} from '@contracts/jieyou'
import { asRecord, integer } from '@contracts/read'
import { apiClient } from '@/services/api/cloud-adapter'
import type { HttpMethod } from '@/services/api/rest-client'
import { isBug } from '@/utils/app/crash-reporter'

/** Questions with the charts of their minute (解忧), as the server keeps them. */

/** Why the server didn't do what was asked, or that it couldn't be reached. */
export class JieyouRefusal extends Error {
  constructor(
    message: string,
    readonly code: number,
  ) {
    super(message)
    this.name = 'JieyouRefusal'
  }

  get isMissing(): boolean {
    return this.code === 404
  }
}

async function call<Answer>(
  path: string,
  read: (answer: unknown) => Answer,
  body: object = {},
  method: HttpMethod = 'GET',
): Promise<Answer> {
  const { result } = await apiClient.callServerAPI(`/jieyou/${path}`, body, method)
  if (!result.success) throw new JieyouRefusal(result.msg, result.code)
  try {
    return read(result.data)
  } catch (error) {
    if (isBug(error)) throw error
    throw new JieyouRefusal('收到的内容不完整，请稍后重试', -1)
  }
}

/** Answers the record's id. */
export const castQuestion = (request: JieyouCastRequest): Promise<number> =>
  call('cast', (answer) => integer(asRecord(answer), 'id'), request, 'POST')

export const recordsPageSize = 15

export const fetchJieyouRecords = (page: number): Promise<JieyouRecordPage> =>
  call(`records?page=${page}&pageSize=${recordsPageSize}`, readJieyouRecordPage)

export const fetchJieyouRecord = (id: number): Promise<JieyouRecord> =>
  call(`records/${id}`, readJieyouRecord)

export const fetchJieyouPans = (id: number): Promise<JieyouPanBundle> =>
  call(`records/${id}/pans`, readJieyouPanBundle)

/** "unlock" begins the reading, "retry" begins one anew that failed. */
export const beginJieyouReading = (id: number, way: 'unlock' | 'retry'): Promise<JieyouRecord> =>
  call(way, readJieyouRecord, { recordId: id }, 'POST')
