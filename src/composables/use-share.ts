import { clipboard } from '@/host/clipboard'
import { feedback } from '@/host/feedback'
import { share, type ShareCard } from '@/host/share'
import { restBaseUrl } from '@/services/api/api-base'
import { useUserStore } from '@/stores/user'
import { standIn } from '@/utils/app/crash-reporter'
import { buildPageUrl, buildShareUrl, type ShareData } from '@/utils/sharing/share-link'

const defaultPicture = '/static/images/share-default.png'

export interface PageToShare {
  title: string
  /** Of the page, with its query. */
  path: string
  imageUrl?: string
}

/** Sends a link to a page of the app. Call it straight from the tap. */
export function sharePage({ title, path, imageUrl }: PageToShare): Promise<void> {
  const url = buildPageUrl(restBaseUrl(), path)
  return sendFirst(url, { scene: 'chat', kind: 'link', title, url, imagePath: imageUrl || defaultPicture })
}

/**
 * Sends the first of these that can be sent here. Many browsers share nothing, and some no pictures: the link can be
 * pasted all the same.
 */
async function sendFirst(url: string, ...cards: ShareCard[]): Promise<void> {
  for (const card of cards)
    try {
      return await share.send(card)
    } catch (error) {
      if (/cancel/i.test(String(error))) return
    }
  const isCopied = url !== '' && (await clipboard.write(url).catch(standIn(false)))
  feedback.toast(isCopied ? { title: '链接已复制', icon: 'success' } : '分享失败')
}

/** Delivers a share, and says so when that fails. Call its operations straight from the tap: browsers insist on it. */
export function useShare() {
  const user = useUserStore()
  // The server of the charts also serves the app, to people who only have the link.
  function linkOf({ isChart, recordId, shareToken }: ShareData): string {
    if (isChart && !recordId) throw new Error('the server has no chart yet')
    const inviteCode = user.userInfo?.inviteCode || user.userInfo?.invite_code
    return buildShareUrl(restBaseUrl(), { recordId, shareToken, inviteCode })
  }

  /** A chart that didn't reach the server has no link, but perhaps a picture. */
  function linkIfAny(data: ShareData): string {
    try {
      return linkOf(data)
    } catch {
      return ''
    }
  }

  function send(data: ShareData, scene: 'chat' | 'moments'): Promise<void> {
    const { title, summary, imageFile, imageUrl } = data
    const url = linkIfAny(data)
    const cards: ShareCard[] = []
    if (imageFile) cards.push({ scene, kind: 'image', title, imagePath: imageFile })
    if (url) cards.push({ scene, kind: 'link', title, summary, url, imagePath: imageUrl || defaultPicture })
    return sendFirst(url, ...cards)
  }

  return {
    shareToFriend: (data: ShareData) => send(data, 'chat'),
    shareToTimeline: (data: ShareData) => send(data, 'moments'),
    async copyLink(data: ShareData): Promise<void> {
      try {
        if (!(await clipboard.write(linkOf(data)))) throw new Error('not copied')
        feedback.toast({ title: '链接已复制', icon: 'success' })
      } catch {
        feedback.toast('复制失败，请重新打开分享面板')
      }
    },
  }
}
