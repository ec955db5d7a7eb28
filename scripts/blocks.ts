import { readdirSync, readFileSync } from 'node:fs'
import ts from 'typescript'

/** `npm run blocks [-- word…]`: the components that several pages share, as their own sources describe them. */

const folder = 'src/components/'

export function blocks(words: string[]): void {
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((name) =>
    name.endsWith('.vue'),
  )
  const shown = files
    .sort()
    .map(describe)
    .filter((text) => words.every((word) => text.toLowerCase().includes(word.toLowerCase())))
  console.log(shown.join('\n\n') || 'No block is described by these words.')
}

function describe(file: string): string {
  const source = readFileSync(folder + file, 'utf8')
  const script = /<script lang="ts">([\s\S]*?)<\/script>/.exec(source)?.[1] ?? ''
  const tree = ts.createSourceFile(file, script, ts.ScriptTarget.Latest, true)
  const component = tree.statements.find(ts.isExportAssignment)
  const call = component?.expression
  const options = call && ts.isCallExpression(call) ? call.arguments[0] : undefined
  const member = (name: string) =>
    options && ts.isObjectLiteralExpression(options)
      ? options.properties.filter(ts.isPropertyAssignment).find((each) => each.name.getText() === name)
          ?.initializer
      : undefined
  const slots = [...source.matchAll(/<slot(?:\s[^>]*?\bname="([\w-]+)")?/g)].map(
    ([, name]) => name ?? 'default',
  )
  return [
    file.slice(0, -'.vue'.length),
    component ? `  ${commentOf(script, component)}` : '',
    ...namesIn(member('props')).map(([name, note]) => `  - ${name}${note && `: ${note}`}`),
    line(
      'events',
      namesIn(member('emits')).map(([name]) => name),
    ),
    line('slots', [...new Set(slots)]),
  ]
    .filter((text) => text.trim())
    .join('\n')
}

const line = (title: string, names: string[]) => (names.length ? `  ${title}: ${names.join(', ')}` : '')

/** Of an object or of a list of names, each with what is said above it. */
function namesIn(value: ts.Expression | undefined): [name: string, note: string][] {
  if (!value) return []
  if (ts.isArrayLiteralExpression(value))
    return value.elements.filter(ts.isStringLiteral).map(({ text }) => [text, ''])
  if (!ts.isObjectLiteralExpression(value)) return []
  return value.properties.map((each) => [
    each.name?.getText().replace(/^'|'$/g, '') ?? each.getText(),
    commentOf(value.getSourceFile().text, each),
  ])
}

const commentOf = (text: string, node: ts.Node): string =>
  (ts.getLeadingCommentRanges(text, node.getFullStart()) ?? [])
    .map(({ pos, end }) => text.slice(pos, end))
    .at(-1)
    ?.replace(/^\/\*\*?|\*\/$|^\/\//g, '')
    .replace(/\s*\n\s*\*?\s*/g, ' ')
    .trim() ?? ''
