/**
 * The app's pages know headings ("## "), list items ("- ") and bold runs. Models are asked for no more and write it all
 * the same: here the rest becomes one of these.
 */
export function plainMarkdown(written: string): string {
  const lines = written
    .replace(/\r\n?/g, '\n')
    // The text between fences is often the whole answer.
    .replace(/^[^\S\n]*(```|~~~).*$/gm, '')
    .split('\n')
  const plain: string[] = []
  for (let at = 0; at < lines.length; at += 1) {
    const line = lines[at]!
    if (line.includes('|') && isTableRule(lines[at + 1])) {
      const heads = cellsOf(line)
      for (at += 2; lines[at]?.includes('|'); at += 1) plain.push(rowText(heads, cellsOf(lines[at]!)))
      at -= 1
      plain.push('')
    } else plain.push(plainLine(line))
  }
  return plain
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim()
}

const isTableRule = (line = '') => /^[\s|:-]*-[\s|:-]*$/.test(line) && line.includes('|')

const cellsOf = (line: string): string[] =>
  line
    .trim()
    .replace(/^\||\|$/g, '')
    .split('|')
    .map((cell) => plainRuns(cell.replace(/<br\s*\/?>/gi, '，')).trim())

/** "- **事业**：今年：稳，明年：动". A table of two columns needs no heads. */
function rowText(heads: string[], [first = '', ...rest]: string[]): string {
  const values = rest.flatMap((value, at) => {
    const head = rest.length > 1 ? (heads[at + 1] ?? '') : ''
    return value ? [head ? `${head}：${value}` : value] : []
  })
  const name = first.replaceAll('**', '')
  return `- ${[name && `**${name}**`, values.join('；')].filter(Boolean).join('：')}`
}

function plainLine(line: string): string {
  const text = line.trim().replace(/^(>\s*)+/, '')
  // A rule, or the underline of a heading.
  if (/^([-*_=])(\s*\1){2,}$/.test(text)) return ''
  const item =
    /^(?:[-*+•]\s+(?:\[[ x]\]\s+)?|[（(]\d{1,2}[)）]\s*|\d{1,2}(?:[)）、]\s*|\.\s+)|[①-⑳]\s*)(?=\S)(.*)$/i.exec(
      text,
    )
  return plainRuns(item ? `- ${item[1]}` : text)
}

/** Bold runs stay; of the other marks only their words. */
const plainRuns = (text: string): string =>
  text
    .replace(/<br\s*\/?>/gi, '\n')
    .replace(/!?\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(/__([^_\n]+)__/g, '**$1**')
    .replace(/~~([^~\n]+)~~/g, '$1')
    .replace(/`([^`\n]+)`/g, '$1')
    // A single star within a line: neither half of a pair.
    .replace(/(^|[^*])\*([^*\s](?:[^*\n]*[^*\s])?)\*(?!\*)/g, '$1$2')
