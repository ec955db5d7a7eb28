export interface HttpRequest {
  url: string
  /** "GET" when absent. GET, HEAD and DELETE are sent without a body. */
  method?: string
  headers?: Record<string, string>
  /** Sent as JSON. */
  body?: unknown
  timeoutMs?: number
  /** "json" (the default) gives the parsed body, or its text when it isn't JSON. */
  answerAs?: 'json' | 'text' | 'bytes'
  signal?: AbortSignal
}

/** Every status is an answer. */
export interface HttpAnswer {
  status: number
  /** Names in lower case. */
  headers: Record<string, string>
  body: unknown
}

/** No answer came. The message of a time-out contains "timeout". */
export class HttpFailure extends Error {
  constructor(
    message: string,
    readonly kind: 'timeout' | 'network' | 'aborted',
  ) {
    super(message)
    this.name = 'HttpFailure'
  }
}

export interface UploadRequest {
  url: string
  /** A path from the picture picker or the files capability. */
  filePath: string
  fieldName: string
  headers?: Record<string, string>
  /** With `onProgress` it counts from the last byte that went out: a large file may take as long as it needs. */
  timeoutMs?: number
  onProgress?: (percent: number) => void
}

export interface DownloadRequest {
  url: string
  headers?: Record<string, string>
  timeoutMs?: number
  onProgress?: (percent: number) => void
}

export interface DownloadAnswer {
  status: number
  headers: Record<string, string>
  /** Empty unless the status is 2xx. */
  tempFilePath: string
  /** Body of a refused download, parsed when it is JSON. */
  body?: unknown
}

export interface Http {
  /** Rejects with an `HttpFailure` only when no answer came. */
  request(request: HttpRequest): Promise<HttpAnswer>
  upload(request: UploadRequest): Promise<HttpAnswer>
  download(request: DownloadRequest): Promise<DownloadAnswer>
  /** Sees every request before it is sent and may change its url and headers. Answers how to remove it. */
  intercept(
    change: (request: { url: string; method: string; headers: Record<string, string> }) => void,
  ): () => void
}
