import { files } from '../files'
import type { Share as ShareCapability } from '../share'

/** Through the phone's share sheet. 微信 itself would want a plugin of its own. */
export function shellShare(): ShareCapability {
  return {
    hasWechat: () => false,
    async send({ kind, title, summary, url, imagePath = '' }) {
      const { Share } = await import('@capacitor/share')
      // A cancel rejects with "Share canceled".
      if (kind === 'link') await Share.share({ title, text: summary, url })
      else {
        const picture = imagePath.startsWith('file:')
          ? imagePath
          : await files.write('temp/share/picture.jpg', await files.read(imagePath))
        await Share.share({ title, files: [picture] })
      }
    },
  }
}
