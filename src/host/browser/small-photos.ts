/** Longest side of a photo, in px: enough for a licence to be read. */
const photoSide = 1600

/** An iPhone draws no more pixels on one canvas. */
const mostPixels = 16_000_000

/** How a camera's notes begin in each kind of picture. The place is among them. */
const cameraNotes = /Exif\0|eXIf|EXIF|exif:/

/** Not by `createImageBitmap`, which iOS 14 lacks. It turns a photo as its camera was held. */
async function imageOf(file: File): Promise<HTMLImageElement | undefined> {
  const image = new Image()
  image.src = URL.createObjectURL(file)
  try {
    await image.decode()
    return image
  } catch {
    return undefined
  } finally {
    URL.revokeObjectURL(image.src)
  }
}

async function smallCopy(file: File, hasNotes: boolean): Promise<File> {
  const image = await imageOf(file)
  // What can't be drawn here, the server refuses in its own words.
  if (!image) return file
  const { naturalWidth: width, naturalHeight: height } = image
  // The picture of a chart, or of a whole page: its text has to stay readable.
  const isTall = height > width * 2.5
  const wanted = Math.min(1, photoSide / (isTall ? width : Math.max(width, height)))
  if (wanted === 1 && !hasNotes) return file
  const scale = Math.min(wanted, Math.sqrt(mostPixels / (width * height)))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(width * scale)
  canvas.height = Math.round(height * scale)
  const context = canvas.getContext('2d')!
  // A JPEG has no transparency and would show black there.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(image, 0, 0, canvas.width, canvas.height)
  const small = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', 0.85))
  // An iPhone keeps the memory of a canvas for long after it was left.
  canvas.width = 0
  return small ? new File([small], file.name.replace(/\.\w+$/, '') + '.jpg', { type: small.type }) : file
}

/**
 * The picture as others may get it: a JPEG that is quickly sent, and doesn't say where it was taken. Drawings stay as they
 * are, since they may be transparent or move.
 */
export async function withoutPlace(file: File): Promise<File> {
  if (file.type === 'image/gif') return file
  const hasNotes = cameraNotes.test(await file.text())
  if (!hasNotes && /png|webp/.test(file.type)) return file
  return smallCopy(file, hasNotes)
}
