const patienceMs = 15_000

/** Whether this phone plays what lies at an address. The address of a web page looks just like one. */
export function canPlayVideo(url: string): Promise<boolean> {
  const video = document.createElement('video')
  return new Promise<boolean>((done) => {
    video.onloadedmetadata = () => done(true)
    video.onerror = () => done(false)
    setTimeout(done, patienceMs, false)
    Object.assign(video, { preload: 'metadata', muted: true, src: url })
    // An iPhone loads nothing before it is told to.
    video.load()
  }).finally(() => {
    video.onerror = null
    video.removeAttribute('src')
    video.load()
  })
}
