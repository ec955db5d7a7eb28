/**
 * What the editor sends is text and pictures. The server keeps just these, written anew: nothing of foreign HTML is
 * left that could run, load or look like something else.
 */

type Block = { text: string } | { picture: string }

/**
 * Whatever begins as a tag is one, to the end if need be, as in a browser. Could it fail there, it would be tried again
 * from each "<" on, and a long article of nothing else would keep the server busy for minutes.
 */
const tokens =
  /<!--[^]*?(?:-->|$)|<(script|style)\b[^]*?(?:<\/\1\s*>|$)|<\/?([a-z][a-z0-9]*)((?:"[^"]*(?:"|$)|'[^']*(?:'|$)|[^'">]+)*)(?:>|$)|[^<]+|</gi

/** Their ends are ends of lines. */
const blockTags =
  /^(p|div|li|ul|ol|h[1-6]|blockquote|section|article|header|footer|pre|table|tr|figure|figcaption)$/

const entities: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", nbsp: ' ' }

const plain = (html: string): string =>
  html.replace(/&(?:#(\d{1,7})|#x([0-9a-f]{1,6})|([a-z]+));/gi, (whole, decimal, hex, name) => {
    if (name) return entities[name.toLowerCase()] ?? whole
    const code = decimal ? Number(decimal) : parseInt(hex, 16)
    return code <= 0x10ffff ? String.fromCodePoint(code) : ''
  })

const escaped = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('"', '&quot;')

function blocksOf(html: string, pictureOf: (address: string) => string | undefined): Block[] {
  const blocks: Block[] = []
  let line: string | null = null
  const endLine = () => {
    if (line !== null) blocks.push({ text: line.trimEnd() })
    line = null
  }
  for (const [token, , tag, attributes = ''] of html.matchAll(tokens)) {
    const name = tag?.toLowerCase()
    if (name === 'br') {
      line ??= ''
      endLine()
    } else if (name === 'img') {
      endLine()
      const [, , address = ''] = /\ssrc\s*=\s*(["']?)([^"'\s>]*)\1/i.exec(attributes) ?? []
      const picture = pictureOf(plain(address))
      if (picture) blocks.push({ picture })
    } else if (name) {
      if (blockTags.test(name)) endLine()
    } else if (!/^<(?:!--|script|style)/i.test(token) && (line !== null || token.trim())) {
      line = (line ?? '') + plain(token)
    }
  }
  endLine()
  return blocks
}

/** The same as plain paragraphs, and its text alone. `pictureOf` answers the stored path of a picture that may stay. */
export function readPostHtml(
  html: string,
  pictureOf: (address: string) => string | undefined,
): { html: string; text: string } {
  const blocks = blocksOf(html, pictureOf)
  return {
    html: blocks
      .map((block) =>
        'picture' in block
          ? `<p><img src="${escaped(block.picture)}"></p>`
          : `<p>${escaped(block.text) || '<br>'}</p>`,
      )
      .join(''),
    text: blocks.flatMap((block) => ('text' in block ? [block.text] : [])).join('\n'),
  }
}

export const picturesIn = (html: string): string[] =>
  [...html.matchAll(/<img src="([^"]+)">/g)].map(([, path]) => path!)
