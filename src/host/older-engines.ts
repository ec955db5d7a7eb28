/**
 * Phones that no longer get updates keep browsers and web views from Chrome 80 on. The build turns new syntax into old;
 * these are the functions that the app calls and they lack. `npm run engines` tries them in such a browser.
 */

const define = (on: object, name: string, value: unknown) => {
  if (!(name in on)) Object.defineProperty(on, name, { value, configurable: true, writable: true })
}

function at(this: ArrayLike<unknown>, index: number): unknown {
  return this[index < 0 ? this.length + index : index]
}
define(Array.prototype, 'at', at)
define(String.prototype, 'at', at)

define(String.prototype, 'replaceAll', function (this: string, wanted: string | RegExp, by: string) {
  // With a function in place of "by" it works just as well.
  const everywhere =
    typeof wanted === 'string' ? new RegExp(wanted.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&'), 'g') : wanted
  return this.replace(everywhere, by)
})

define(
  Array.prototype,
  'findLast',
  function (this: unknown[], test: (value: unknown, index: number, all: unknown[]) => unknown) {
    for (let index = this.length - 1; index >= 0; index -= 1)
      if (test(this[index], index, this)) return this[index]
    return undefined
  },
)
define(Array.prototype, 'toReversed', function (this: unknown[]) {
  return [...this].reverse()
})
define(Array.prototype, 'with', function (this: unknown[], index: number, value: unknown) {
  const copy = [...this]
  copy[index < 0 ? copy.length + index : index] = value
  return copy
})

define(Object, 'hasOwn', (object: object, name: PropertyKey) =>
  Object.prototype.hasOwnProperty.call(object, name),
)

if (typeof Element !== 'undefined')
  define(Element.prototype, 'replaceChildren', function (this: Element, ...nodes: (Node | string)[]) {
    this.textContent = ''
    this.append(...nodes)
  })

/** What is drawn as one letter: with its accents, and pictures made of several. */
const letters = /(?:\p{Regional_Indicator}{2}|[^])(?:[\p{M}\p{Emoji_Modifier}]|\u200d[^])*/gu

/** Letter by letter, also for whoever asks for words: pictures of pages are then drawn so. */
class Segmenter {
  segment = (text: string) => (text.match(letters) ?? []).map((segment) => ({ segment }))
}
define(Intl, 'Segmenter', Segmenter)

define(URL, 'canParse', (url: string, base?: string) => {
  try {
    return Boolean(new URL(url, base))
  } catch {
    return false
  }
})

if (typeof AbortSignal !== 'undefined')
  define(AbortSignal, 'timeout', (ms: number) => {
    const controller = new AbortController()
    setTimeout(() => controller.abort(), ms)
    return controller.signal
  })
