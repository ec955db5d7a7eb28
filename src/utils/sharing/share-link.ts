import { isShareToken } from '@contracts/records/shared-chart'

/** What one share carries. */
export interface ShareData {
  /** It is about a chart. Until the server keeps that, there is no link: one to the app alone would pass for it. */
  isChart: boolean
  title: string
  summary: string
  /** Of the chart that the server keeps, "" when it keeps none. */
  recordId: string
  /** Opens that record; "" until the server gave it. */
  shareToken: string
  /** Path of the page's picture on this device, "" without one. */
  imageFile: string
  /** Address of the uploaded picture, "" without one. */
  imageUrl: string
}

export const buildShareData = (typeName = '排盘'): ShareData => ({
  isChart: false,
  title: `${typeName}结果分享 - Quelvan排盘`,
  summary: '快来看看我的排盘结果吧！',
  recordId: '',
  shareToken: '',
  imageFile: '',
  imageUrl: '',
})

interface LinkParts {
  recordId?: string
  shareToken?: string
  /** Of whoever shares: newcomers count as his guests. */
  inviteCode?: string
}

/** The link to a shared chart, or to the app when there is none. Throws when the chart's token is missing. */
export function buildShareUrl(base: string, { recordId, shareToken, inviteCode = '' }: LinkParts): string {
  const invited = encodeURIComponent(inviteCode)
  if (!recordId) return `${base}/h5${invited && `/#/?invite=${invited}`}`
  if (!isShareToken(shareToken)) throw new Error('分享凭据未就绪，请重新打开分享面板')
  const query = `id=${encodeURIComponent(recordId)}&t=${encodeURIComponent(shareToken)}`
  return `${base}/h5/#/pages/share-view/share-view?${query}${invited && `&from=${invited}`}`
}

/** The link to a page of the app, whose path may have a query. */
export const buildPageUrl = (base: string, path: string): string => `${base}/h5/#${path}`
