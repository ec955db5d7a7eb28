import { standIn } from '@/utils/app/crash-reporter'
/** Of the drawn picture, in pixels: a card on the table of a wide phone, at three pixels to one. */
const width = 216
const height = 360

let drawing: Promise<void> | undefined

/**
 * The back of the cards. A table moves it 78 times at once, where a phone would draw the vectors again for each card: so
 * it is drawn once, and all cards share that picture.
 */
export const cardBack = {
  /** The vectors until `draw` is done, or where it fails. */
  address: '/static/images/tarot/tarot-card-back-light.svg',
  draw: (): Promise<void> => (drawing ??= drawOnce().catch(standIn(undefined))),
}

async function drawOnce(): Promise<void> {
  const picture = new Image(width, height)
  picture.src = cardBack.address
  await picture.decode()
  const canvas = document.createElement('canvas')
  Object.assign(canvas, { width, height })
  canvas.getContext('2d')!.drawImage(picture, 0, 0, width, height)
  const file = await new Promise<Blob | null>((done) => canvas.toBlob(done))
  const drawn = new Image()
  drawn.src = URL.createObjectURL(file!)
  // Before the cards change to it, or they would be gone for a frame.
  await drawn.decode()
  cardBack.address = drawn.src
}
