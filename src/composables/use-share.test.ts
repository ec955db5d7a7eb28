import { createPinia, setActivePinia } from 'pinia'
import { afterEach, expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { clipboard } from '@/host/clipboard'
import { feedback } from '@/host/feedback'
import { files } from '@/host/files'
import { buildShareData } from '@/utils/sharing/share-link'
import { useShare } from './use-share'

afterEach(() => vi.unstubAllGlobals())

const phones: [string, shares: 'pictures' | 'links' | 'nothing', withPicture: boolean, sent: string][] = [
  ['Safari gets the picture', 'pictures', true, 'picture'],
  ['Firefox for Android, which shares no files, gets the link', 'links', true, 'link'],
  ['a chart without a picture goes as a link', 'pictures', false, 'link'],
  ['a browser without a share sheet has the link copied', 'nothing', true, 'copied'],
]
for (const [name, shares, withPicture, expected] of phones)
  test(`a chart for a friend: ${name}`, async () => {
    setActivePinia(createPinia())
    const did: string[] = []
    vi.stubGlobal('navigator', {
      canShare: ({ files }: ShareData) => !files || shares === 'pictures',
      share:
        shares === 'nothing'
          ? undefined
          : async ({ files, url }: ShareData) => {
              if (files && shares === 'links') throw new TypeError('no files')
              did.push(files ? 'picture' : url?.includes('/h5') ? 'link' : 'an empty card')
            },
    })
    const restore = [
      useFake(clipboard, { write: async (text) => text.includes('/h5') && did.push('copied') > 0 }),
      useFake(feedback, { toast: (told) => void (typeof told === 'string' && did.push(told)) }),
    ]
    const imageFile = withPicture ? await files.write('temp/chart.jpg', 'x') : ''
    await useShare().shareToFriend({ ...buildShareData('八字'), imageFile })
    restore.forEach((end) => end())
    expect(did).toEqual([expected])
  })
