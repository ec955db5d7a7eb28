/** Pictures that stand for goods without one of their own. Cards cut a band out of the middle, so it holds all. */

import { cardBack } from './cards/back.ts'
import { greaterArcana } from './cards/greater-arcana.ts'
import { coinBack, coinFront } from './coins.ts'
import { around, circle, polar, rays, type Point } from './shapes.ts'

const size = 480
const centre: Point = [size / 2, size / 2]

const onPaper = (content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}">` +
  '<defs><linearGradient id="wood" x2="1" y2="1"><stop offset="0" stop-color="#8f4630"/>' +
  '<stop offset="1" stop-color="#6a2e20"/></linearGradient>' +
  '<linearGradient id="brass" x2="1" y2="1"><stop offset="0" stop-color="#efd493"/>' +
  '<stop offset="1" stop-color="#c79a4b"/></linearGradient>' +
  '<linearGradient id="cloth" x2="1" y2="1"><stop offset="0" stop-color="#3d6079"/>' +
  '<stop offset="1" stop-color="#284458"/></linearGradient></defs>' +
  `<path fill="#efe5cf" d="M0 0h${size}v${size}H0z"/>${content}</svg>\n`

const ring = (radius: number, width: number) =>
  `<path fill="none" stroke="#7a4a22" stroke-width="${width}" d="${circle(...centre, radius)}"/>`

const marks = (inner: number, outer: number, count: number, width: number, from = 0) =>
  `<path stroke="#7a4a22" stroke-width="${width}" d="${rays(centre, inner, outer, around(count, from))}"/>`

/** 乾 on top, then clockwise 巽 坎 艮 坤 震 离 兑, as 伏羲 laid them. The first line lies innermost; 1 is a whole one. */
const trigrams = [0b111, 0b011, 0b010, 0b001, 0b000, 0b100, 0b101, 0b110]

const trigramLines = trigrams
  .flatMap((lines, place) =>
    [0, 1, 2].map((height) => {
      const [x, y] = polar(centre, 56 + height * 8, 0)
      const isWhole = (lines >> (2 - height)) & 1
      const stroke = isWhole ? `M${x - 12} ${y}h24` : `M${x - 12} ${y}h10m4 0h10`
      return `<path d="${stroke}" transform="rotate(${place * 45} ${centre.join(' ')})"/>`
    }),
  )
  .join('')

/** A geomancer's compass on its board. */
export const toolGoods = onPaper(
  '<rect x="98" y="106" width="296" height="292" rx="16" fill="#5b452b" opacity=".22"/>' +
    '<rect x="92" y="92" width="296" height="296" rx="14" fill="url(#wood)"/>' +
    '<path stroke="#d9ab5c" stroke-width="1.5" opacity=".75" d="M92 240h296M240 92v296"/>' +
    `<path fill="#3f1b12" opacity=".35" d="${circle(243, 245, 136)}"/>` +
    `<path fill="url(#brass)" d="${circle(...centre, 134)}"/>` +
    ring(132, 2.5) +
    ring(116, 1.5) +
    ring(98, 1.5) +
    ring(82, 1.5) +
    ring(46, 2.5) +
    marks(116, 132, 72, 1.2) +
    marks(98, 116, 24, 1.6, 7.5) +
    marks(82, 98, 12, 1.6, 15) +
    `<g stroke="#7a2e22" stroke-width="4">${trigramLines}</g>` +
    `<path fill="#fbf6e9" d="${circle(...centre, 38)}"/>` +
    '<g transform="rotate(24 240 240)"><path fill="#b8281c" d="M240 207l6 33h-12z"/>' +
    '<path fill="#2d3a44" d="M240 273l6-33h-12z"/></g>' +
    `<path fill="#c79a4b" d="${circle(...centre, 4.5)}"/>`,
)

/** A book bound with thread, with its title slip. */
const boundBook = (x: number, y: number, turn: number) => {
  const stitches = [18, 66, 134, 202, 250].map((at) => `M160 ${at}h26`).join('')
  return (
    `<g transform="translate(${x} ${y}) rotate(${turn} 93 134)">` +
    '<path fill="#5b452b" opacity=".22" d="M8 12h186v268H8z"/>' +
    '<path fill="#f3ead6" d="M3 4h186v268H3z"/><path fill="url(#cloth)" d="M0 0h186v268H0z"/>' +
    `<path fill="none" stroke="#f1e5c9" stroke-width="2" d="M160 0v268${stitches}"/>` +
    '<path fill="#f8f2e4" d="M18 20h40v150H18z"/>' +
    '<path fill="none" stroke="#7a4a22" stroke-width="1.5" d="M22 24h32v142H22z"/>' +
    '<path fill="#b8281c" d="M30 142h16v16H30z"/></g>'
  )
}

export const bookGoods = onPaper(boundBook(180, 104, 9) + boundBook(110, 106, -4))

/** Another drawing, laid down with its middle at a place. Its names for colours mustn't meet those of its neighbours. */
const laid = (drawing: string, [width, height]: Point, [x, y]: Point, turn: number, scale: number) => {
  const content = drawing.replace(/<\/?svg[^>]*>/g, '').replace(/(id="|url\(#|href="#)/g, `$1at${x}-`)
  const place = `translate(${x} ${y}) rotate(${turn}) scale(${scale}) translate(${-width / 2} ${-height / 2})`
  return `<g stroke-linecap="round" stroke-linejoin="round" transform="${place}">${content}</g>`
}

const card = (face: string, [x, y]: Point, turn: number) =>
  `<path fill="#5b452b" opacity=".22" transform="translate(${x + 5} ${y + 7}) rotate(${turn})" d="M-72-120h144v240h-144z"/>` +
  laid(face, [300, 500], [x, y], turn, 0.48)

/** Tarot cards, one of them still face down. */
export const cardGoods = onPaper(
  card(cardBack, [122, 246], -10) +
    card(greaterArcana.star!, [358, 246], 10) +
    card(greaterArcana.sun!, [240, 236], 0),
)

const thrown = (side: string, [x, y]: Point, turn: number) =>
  `<path fill="#5b452b" opacity=".25" d="${circle(x + 5, y + 7, 68)}"/>` +
  laid(side, [120, 120], [x, y], turn, 1.2)

/** The three coins of a hexagram's line. */
export const coinGoods = onPaper(
  thrown(coinFront, [132, 196], -12) + thrown(coinBack, [346, 188], 24) + thrown(coinFront, [242, 304], 8),
)
