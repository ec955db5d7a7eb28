import { feedback } from '../feedback'
import { files, type Files } from '../files'
import type { PickedFile, Pictures } from '../pictures'
import { withoutPlace } from './small-photos'

let lastPick = 0
/** Older browsers don't say that the user cancelled: then the next pick ends the one before. */
let endPick = () => {}

/** Keeps what was picked in `store`. */
export function browserPictures(store: Files = files): Pictures {
  return {
    async pickImages({ count = 9, source = 'both' } = {}) {
      const picked = (await pick('image/*', count > 1, source === 'camera')).slice(0, count)
      const isLong = picked.length > 1
      if (isLong) feedback.showLoading({ title: '正在处理图片…', mask: true })
      const small: File[] = []
      // One after the other: a phone has no room for nine photos at full size.
      for (const file of picked)
        await withoutPlace(file).then(
          (copy) => small.push(copy),
          (error) => console.error('A photo could not be made small:', error),
        )
      if (isLong) feedback.hideLoading()
      if (small.length < picked.length) feedback.toast('有照片处理不了，请换一张')
      return keep(small, store)
    },
    pickVideo: async () => (await keep((await pick('video/*', false, false)).slice(0, 1), store))[0] ?? null,
    saveToAlbum: async () => false,
  }
}

/** A new field for each call: an old one reports the choice of the same file as a cancel. */
function pick(accept: string, multiple: boolean, camera: boolean): Promise<File[]> {
  endPick()
  return new Promise((done) => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = accept
    input.multiple = multiple
    input.hidden = true
    if (camera) input.setAttribute('capture', 'environment')
    const end = (picked: File[]) => {
      input.remove()
      done(picked)
    }
    endPick = () => end([])
    input.onchange = () => end([...(input.files ?? [])])
    input.oncancel = () => end([])
    document.body.append(input)
    input.click()
  })
}

const keep = (picked: File[], store: Files): Promise<PickedFile[]> =>
  Promise.all(
    picked.map(async (file) => ({
      path: await store.write(`temp/picked/${++lastPick}-${file.name}`, file),
      name: file.name,
      size: file.size,
    })),
  )
