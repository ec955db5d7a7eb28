import { files, type Files } from '../files'
import type { PickedFile, Pictures } from '../pictures'

let lastPick = 0
/** Older browsers don't say that the user cancelled: then the next pick ends the one before. */
let endPick = () => {}

/** Keeps what was picked in `store`. */
export function browserPictures(store: Files = files): Pictures {
  return {
    async pickImages({ count = 9, source = 'both' } = {}) {
      return keep((await pick('image/*', count > 1, source === 'camera')).slice(0, count), store)
    },
    pickVideo: async () => (await keep((await pick('video/*', false, false)).slice(0, 1), store))[0] ?? null,
    compress,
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

async function compress(
  path: string,
  { maxWidth = Infinity, quality = 0.8 }: { maxWidth?: number; quality?: number },
): Promise<string> {
  const source = await files.read(path)
  const bitmap = await createImageBitmap(source)
  const scale = Math.min(1, maxWidth / bitmap.width)
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(bitmap.width * scale)
  canvas.height = Math.round(bitmap.height * scale)
  const context = canvas.getContext('2d')!
  // A JPEG has no transparency and would show black there.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(bitmap, 0, 0, canvas.width, canvas.height)
  bitmap.close()
  const small = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', quality))
  if (!small) throw new Error('picture could not be compressed')
  const name = source instanceof File ? source.name : 'picture'
  return files.write(`temp/compressed/${++lastPick}-${name.replace(/\.\w+$/, '')}.jpg`, small)
}
