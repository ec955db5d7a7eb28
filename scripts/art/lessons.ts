import { mkdirSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Page } from 'playwright-core'
import { lessons, secondsOfStep, subtitlesOf, type Lesson } from '../../server/samples/lessons/lessons.ts'

const folder = fileURLToPath(new URL('../../server/samples/lessons/', import.meta.url))

/** Films the lessons of the sample courses, each as long as it plays. */
export async function filmLessons(page: Page): Promise<void> {
  mkdirSync(folder, { recursive: true })
  // Without this, names in functions that go to the page would call a helper of the build.
  await page.evaluate('globalThis.__name = (value) => value')
  for (const [name, lesson] of Object.entries(lessons)) {
    const film = await page.evaluate(filmOf, { lesson, secondsOfStep })
    writeFileSync(`${folder}${name}.mp4`, Buffer.from(film, 'base64'))
    writeFileSync(`${folder}${name}.srt`, subtitlesOf(lesson))
  }
}

/** Runs in the page. Signs in a ring or in rows light up one step after the other, arrows grow from one to the next. */
async function filmOf({ lesson, secondsOfStep }: { lesson: Lesson; secondsOfStep: number }): Promise<string> {
  const colours = {
    木: '#47774c',
    火: '#b3452d',
    土: '#a67c33',
    金: '#8a8468',
    水: '#33587d',
  }
  const [paper, ink, pale] = ['#f5eddc', '#3b3128', '#d9ccb2']
  const canvas = document.createElement('canvas')
  canvas.width = 960
  canvas.height = 540
  const pen = canvas.getContext('2d')!
  const { signs, steps, title } = lesson
  const isRing = signs.length === 5
  const radius = isRing ? 50 : 42
  const places = signs.map((_, at) => {
    if (isRing) {
      const turn = (at / 5) * 2 * Math.PI - Math.PI / 2
      return { x: 480 + 172 * Math.cos(turn), y: 282 + 158 * Math.sin(turn) }
    }
    const inRow = signs.length / 2
    return { x: 480 + ((at % inRow) - (inRow - 1) / 2) * 128, y: at < inRow ? 205 : 335 }
  })

  const write = (text: string, x: number, y: number, size: number, colour: string) => {
    pen.font = `600 ${size}px "Noto Serif CJK SC", "Noto Serif SC", serif`
    pen.fillStyle = colour
    pen.fillText(text, x, y)
  }
  const arrow = (from: number, to: number, grown: number, colour: string) => {
    const [a, b] = [places[from]!, places[to]!]
    const length = Math.hypot(b.x - a.x, b.y - a.y)
    const [dx, dy] = [(b.x - a.x) / length, (b.y - a.y) / length]
    const reach = radius + 10 + (length - 2 * radius - 24) * grown
    const [x, y] = [a.x + dx * reach, a.y + dy * reach]
    pen.strokeStyle = pen.fillStyle = colour
    pen.lineWidth = 6
    pen.beginPath()
    pen.moveTo(a.x + dx * (radius + 10), a.y + dy * (radius + 10))
    pen.lineTo(x, y)
    pen.stroke()
    pen.beginPath()
    pen.moveTo(x + dx * 14, y + dy * 14)
    pen.lineTo(x - dx * 6 - dy * 11, y - dy * 6 + dx * 11)
    pen.lineTo(x - dx * 6 + dy * 11, y - dy * 6 - dx * 11)
    pen.fill()
  }
  const draw = (seconds: number) => {
    const current = Math.min(steps.length - 1, Math.floor(seconds / secondsOfStep))
    const grown = Math.min(1, (seconds - current * secondsOfStep) / 0.8)
    pen.fillStyle = paper
    pen.fillRect(0, 0, 960, 540)
    pen.textBaseline = 'middle'
    pen.textAlign = 'left'
    write(title, 56, 66, 38, ink)
    pen.textAlign = 'center'
    steps.forEach(({ arrow: ends, element }, at) => {
      if (!ends || at > current) return
      pen.globalAlpha = at === current ? 1 : 0.35
      arrow(ends[0], ends[1], at === current ? grown * (2 - grown) : 1, colours[element])
      pen.globalAlpha = 1
    })
    signs.forEach(({ sign, element }, at) => {
      const { x, y } = places[at]!
      const isSeen = isRing || steps.some(({ lit }, step) => step <= current && lit.includes(at))
      const isLit = steps[current]!.lit.includes(at)
      pen.beginPath()
      pen.arc(x, y, radius + (isLit ? 4 * grown : 0), 0, 2 * Math.PI)
      pen.fillStyle = isSeen ? colours[element] : pale
      pen.globalAlpha = isLit || !isSeen ? 1 : 0.55
      pen.fill()
      pen.globalAlpha = 1
      write(sign, x, y - 1, isRing ? 46 : 40, isSeen ? paper : ink)
    })
  }

  draw(0)
  const recorder = new MediaRecorder(canvas.captureStream(15), {
    mimeType: 'video/mp4;codecs=avc1.42E01F',
    videoBitsPerSecond: 150_000,
  })
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => pieces.push(data)
  const ended = new Promise((done) => (recorder.onstop = done))
  recorder.start()
  const began = performance.now()
  await new Promise<void>((done) => {
    const next = () => {
      const seconds = (performance.now() - began) / 1000
      draw(seconds)
      if (seconds < steps.length * secondsOfStep) requestAnimationFrame(next)
      else done()
    }
    next()
  })
  recorder.stop()
  await ended
  const bytes = new Uint8Array(await new Blob(pieces).arrayBuffer())
  return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))
}
