import { blobOfText, browserFiles } from '../browser/files'
import type { Files } from '../files'
import { bridge } from './bridge'

const plugin = () => import('@capacitor/filesystem')

/** What was picked in a file field stays in memory: a video is too large for the way to the phone's side. */
export const pickedFiles = browserFiles()
const isPicked = (path: string) => path.startsWith('blob:')

async function placeOf(name: string) {
  const { Directory } = await plugin()
  return { path: name, directory: name.startsWith('temp/') ? Directory.Cache : Directory.Data }
}

export function shellFiles(): Files {
  const files: Files = {
    async write(name, content) {
      const { Filesystem } = await plugin()
      const blob = typeof content === 'string' ? blobOfText(content) : content
      const place = await placeOf(name)
      return (await Filesystem.writeFile({ ...place, data: await base64Of(blob), recursive: true })).uri
    },
    async read(path) {
      if (isPicked(path)) return pickedFiles.read(path)
      const response = await fetch(bridge().convertFileSrc(path))
      if (!response.ok) throw new Error('file not found')
      const blob = await response.blob()
      return new File([blob], decodeURIComponent(path.split('/').pop()!), { type: blob.type })
    },
    async exists(path) {
      if (isPicked(path)) return pickedFiles.exists(path)
      const { Filesystem } = await plugin()
      return Filesystem.stat({ path }).then(
        () => true,
        () => false,
      )
    },
    async remove(path) {
      if (isPicked(path)) return pickedFiles.remove(path)
      const { Filesystem } = await plugin()
      await Filesystem.deleteFile({ path }).catch(() => {})
    },
    async move(path, name) {
      // Renaming fails where the folder is missing or the name is taken; writing does neither.
      const moved = await files.write(name, await files.read(path))
      await files.remove(path)
      return moved
    },
    displayUrl: (path) => (path.startsWith('file:') ? bridge().convertFileSrc(path) : path),
    canDownloadBlob: () => false,
    download: () => 'failed',
    async open(path, mimeType) {
      const { FileOpener } = await import('@capacitor-community/file-opener')
      return FileOpener.open({ filePath: await onDisk(path), contentType: mimeType }).then(
        () => true,
        () => false,
      )
    },
    canShareFile: () => true,
    async shareFile(blob, fileName) {
      const { Share } = await import('@capacitor/share')
      try {
        await Share.share({ files: [await files.write(`temp/share/${fileName}`, blob)] })
        return 'shared'
      } catch (error) {
        return /cancel/i.test(String(error)) ? 'cancelled' : 'failed'
      }
    },
  }

  /** Other apps can't reach the page's memory. */
  async function onDisk(path: string): Promise<string> {
    if (!isPicked(path)) return path
    const file = (await pickedFiles.read(path)) as File
    return files.write(`temp/picked/${file.name}`, file)
  }
  return files
}

const base64Of = (blob: Blob) =>
  new Promise<string>((done, fail) => {
    const reader = new FileReader()
    reader.onload = () => done((reader.result as string).replace(/^[^,]*,/, ''))
    reader.onerror = () => fail(reader.error)
    reader.readAsDataURL(blob)
  })
