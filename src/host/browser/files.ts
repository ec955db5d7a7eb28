import type { Delivery, Files } from '../files'

/** How long a download may take to begin before its address ends. */
const addressLifeMs = 60_000

/** Types that a tab may show: any other, such as a page, would run as a part of the app. */
const viewable = /^(application\/pdf|image\/(png|jpeg|gif|webp)|text\/plain)\b/

/** Files live in memory for this run. A file's path is its object address, so images can show it as it is. */
export function browserFiles(): Files {
  const files = new Map<string, File>()
  const paths = new Map<string, string>()

  function keep(name: string, content: Blob): string {
    const replaced = paths.get(name)
    if (replaced) forget(replaced)
    // A picked file keeps its own name: uploads hand it on.
    const fileName = content instanceof File ? content.name : name.split('/').at(-1)!
    const file = new File([content], fileName, { type: content.type })
    const path = URL.createObjectURL(file)
    files.set(path, file)
    paths.set(name, path)
    return path
  }

  function forget(path: string): void {
    if (!files.delete(path)) return
    for (const [name, kept] of paths) if (kept === path) paths.delete(name)
    URL.revokeObjectURL(path)
  }

  function fileOf(path: string): File {
    const file = files.get(path)
    if (!file) throw new Error('file not found')
    return file
  }

  return {
    write: async (name, content) => keep(name, typeof content === 'string' ? blobOfText(content) : content),
    read: async (path) => fileOf(path),
    exists: async (path) => files.has(path),
    remove: async (path) => forget(path),
    async move(path, name) {
      const file = fileOf(path)
      const moved = keep(name, new Blob([file], { type: file.type }))
      forget(path)
      return moved
    },
    displayUrl: (path) => path,
    canDownloadBlob: () => true,
    download(blob, fileName) {
      const url = URL.createObjectURL(blob)
      const link = document.createElement('a')
      link.href = url
      link.download = fileName
      link.rel = 'noopener'
      document.body.append(link)
      link.click()
      link.remove()
      setTimeout(() => URL.revokeObjectURL(url), addressLifeMs)
      return 'saved'
    },
    async open(path, mimeType) {
      const file = files.get(path)
      if (!file || !viewable.test(mimeType)) return false
      const url = URL.createObjectURL(new Blob([file], { type: mimeType }))
      setTimeout(() => URL.revokeObjectURL(url), addressLifeMs)
      return window.open(url, '_blank') !== null
    },
    canShareFile: () => canShare(new File(['x'], 'probe.pdf', { type: 'application/pdf' })),
    async shareFile(blob, fileName) {
      const file = new File([blob], fileName, { type: blob.type || 'application/octet-stream' })
      if (!canShare(file)) return 'unsupported'
      try {
        await navigator.share({ files: [file] })
        return 'shared'
      } catch (error) {
        return shareFailure((error as Error).name)
      }
    },
  }
}

const canShare = (file: File): boolean => navigator.canShare?.({ files: [file] }) ?? false

function shareFailure(name: string): Delivery {
  if (name === 'AbortError') return 'cancelled'
  return name === 'NotAllowedError' || name === 'SecurityError' ? 'not-allowed' : 'failed'
}

/** A data url becomes what it stands for. */
export function blobOfText(content: string): Blob {
  const [, type, base64 = ''] = /^data:([\w+./-]+);base64,(.*)$/s.exec(content) ?? []
  if (!type) return new Blob([content], { type: 'text/plain;charset=utf-8' })
  return new Blob([Uint8Array.from(atob(base64), (letter) => letter.charCodeAt(0))], { type })
}
