import { capability } from './capability'
import { browserPictures } from './browser/pictures'
import { shellPictures } from './shell/pictures'

export interface PickedFile {
  /** A path for the files capability and for uploads, never an http address. */
  path: string
  name: string
  /** Bytes. */
  size: number
}

export interface Pictures {
  /** Photos come small, and without the place where they were taken. Cancelling answers an empty list and never rejects. */
  pickImages(options?: { count?: number; source?: 'album' | 'camera' | 'both' }): Promise<PickedFile[]>
  pickVideo(): Promise<PickedFile | null>
  /**
   * Saves to the phone's album. Rejects with a message that contains "deny" or "auth" when the user refused.
   * A browser has no album: it answers false without a word.
   */
  saveToAlbum(path: string): Promise<boolean>
}

export const pictures: Pictures = capability({ browser: browserPictures, shell: shellPictures })
