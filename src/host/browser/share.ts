import { files } from '../files'
import type { Share } from '../share'

export function browserShare(): Share {
  return {
    hasWechat: () => false,
    async send({ kind, title, summary, url, imagePath }) {
      // Firefox on a phone shares links but no files. Asking first leaves the tap to whatever is sent instead.
      const content: ShareData =
        kind === 'link'
          ? { title, text: summary, url }
          : { files: [asFile(await files.read(imagePath ?? ''), title)] }
      if (!navigator.share || (content.files && !navigator.canShare?.(content)))
        throw new Error('not available')
      try {
        await navigator.share(content)
      } catch (error) {
        if ((error as Error).name === 'AbortError') throw new Error('share cancelled', { cause: error })
        throw error
      }
    },
  }
}

const asFile = (picture: Blob, title: string) =>
  new File([picture], `${title}.${picture.type === 'image/png' ? 'png' : 'jpg'}`, { type: picture.type })
