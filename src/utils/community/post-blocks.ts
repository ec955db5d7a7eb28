/**
 * An article is text and pictures. Its HTML is only ever read into these blocks, and elements are made from them: what
 * else it holds neither runs nor loads anything.
 */

export type PostBlock = { text: string } | { picture: string }

const lineTags =
  /^(?:P|DIV|LI|UL|OL|DL|DT|DD|H[1-6]|BLOCKQUOTE|SECTION|ARTICLE|HEADER|FOOTER|PRE|TABLE|TR|FIGURE|FIGCAPTION)$/
const silentTags = /^(?:SCRIPT|STYLE|TEMPLATE|NOSCRIPT|IFRAME|OBJECT|SVG|MATH|TITLE|TEXTAREA|SELECT)$/

const uploadPath = /^\/api\/uploads\/[\w.-]+$/

/** `serverUrl` stands before the paths of pictures where the app doesn't come from the server. */
function isOwnPicture(address: string, serverUrl: string): boolean {
  return uploadPath.test(address.startsWith(serverUrl) ? address.slice(serverUrl.length) : address)
}

/** What stands in an element, such as an editor. */
export function blocksIn(root: Node, serverUrl: string): PostBlock[] {
  const blocks: PostBlock[] = []
  let line: string | null = null
  const endLine = () => {
    if (line !== null) blocks.push({ text: line.replaceAll('\u00a0', ' ').trimEnd() })
    line = null
  }
  const readText = (text: string) => {
    for (const [index, part] of text.split('\n').entries()) {
      if (index) endLine()
      // Blanks between two paragraphs are no line.
      if (line !== null || part.trim()) line = (line ?? '') + part
    }
  }
  const read = (node: Node) => {
    for (const child of node.childNodes) {
      const name = child.nodeName.toUpperCase()
      if (child.nodeType === Node.TEXT_NODE) readText(child.textContent ?? '')
      else if (child.nodeType !== Node.ELEMENT_NODE || silentTags.test(name)) continue
      else if (name === 'BR') {
        line ??= ''
        endLine()
      } else if (name === 'IMG') {
        endLine()
        const picture = (child as Element).getAttribute('src') ?? ''
        if (isOwnPicture(picture, serverUrl)) blocks.push({ picture })
      } else if (lineTags.test(name)) {
        endLine()
        read(child)
        endLine()
      } else read(child)
    }
  }
  read(root)
  endLine()
  return blocks
}

/** A parsed document has no window: nothing in it runs, and its pictures aren't fetched. */
export const postBlocks = (html: string, serverUrl: string): PostBlock[] =>
  blocksIn(new DOMParser().parseFromString(html, 'text/html').body, serverUrl)

export const blocksOfText = (text: string): PostBlock[] => text.split('\n').map((line) => ({ text: line }))

export const textOfBlocks = (blocks: PostBlock[]): string =>
  blocks.flatMap((block) => ('text' in block ? [block.text] : [])).join('\n')

function elementOf(block: PostBlock): HTMLElement {
  const paragraph = document.createElement('p')
  if ('text' in block) {
    paragraph.append(block.text || document.createElement('br'))
    return paragraph
  }
  const picture = document.createElement('img')
  picture.src = block.picture
  paragraph.append(picture)
  return paragraph
}

export const elementsOf = (blocks: PostBlock[]): HTMLElement[] => blocks.map(elementOf)

const escaped = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('"', '&quot;')

export const htmlOfBlocks = (blocks: PostBlock[]): string =>
  blocks
    .map((block) =>
      'text' in block
        ? `<p>${escaped(block.text) || '<br>'}</p>`
        : `<p><img src="${escaped(block.picture)}"></p>`,
    )
    .join('')
