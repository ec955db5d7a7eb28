import type { Plugin } from 'vite'

/**
 * Before Chrome 84 and iOS 14.5 boxes in a row or column have no gaps: "祭祀沐浴" in place of "祭祀 沐浴". From the built
 * styles this writes a file of margins that do the same, which index.html loads for such phones alone.
 */

const valueOf = (rules: string, name: string) =>
  new RegExp(`(?:^|;)${name}:([^;]+?)(?:!important)?(?=;|$)`).exec(rules)?.[1]

/** "0 calc(1px + 2px)" is two lengths. */
const lengthsOf = (value = '') => value.match(/(?:[^\s(]+(?:\((?:[^()]|\([^()]*\))*\))?)+/g) ?? []

const isPushed = (length = '') => /^(?:auto|-|calc\(.*-1\))/.test(length)

/** All margins below have the same weight, so that the later rule wins, as among the gaps. */
function marginsFor(selectors: string, rules: string): string {
  // A comma within brackets divides no selectors.
  const each = (ending: string) =>
    selectors
      .split(/,(?![^(]*\))/)
      .filter((selector) => !selector.includes('::'))
      .map((selector) => selector + ending)
      .join()
  const write = (ending: string, margins: string) => {
    const list = each(ending)
    return list && `${list}{${margins}}`
  }

  const [top, right = top, , left = right] = lengthsOf(valueOf(rules, 'margin'))
  const ownLeft = valueOf(rules, 'margin-left') ?? valueOf(rules, 'margin-inline-start') ?? left
  const ownTop = valueOf(rules, 'margin-top') ?? valueOf(rules, 'margin-block-start') ?? top
  // What is pushed to the far end, or laid over its neighbour, stays there. The name of no element adds weight.
  const kept =
    (isPushed(ownLeft) ? write(':not(#_)', `margin-left:${ownLeft}!important`) : '') +
    (isPushed(ownTop) ? write(':not(#_)', `margin-top:${ownTop}!important`) : '')

  const [rowGap = '0', columnGap = rowGap] = lengthsOf(valueOf(rules, 'gap'))
  const between = valueOf(rules, 'column-gap') ?? columnGap
  const below = valueOf(rules, 'row-gap') ?? rowGap
  if (!/(?:^|;)display:(?:inline-)?flex/.test(rules) || !/gap:/.test(rules)) return kept
  if (/flex-(?:direction|flow):column/.test(rules))
    return write('>*+*', `margin-top:${below}!important`) + kept
  // Where a row goes on in the next line, nobody knows which box begins it.
  if (!/(?:^|;)flex-(?:wrap|flow):(?:row )?wrap/.test(rules))
    return write('>*+*', `margin-left:${between}!important`) + kept
  return (
    write('>:not(:last-child)', `margin-right:${between}!important`) +
    (parseFloat(below) === 0 ? '' : write('>*', `margin-bottom:${below}!important`)) +
    kept
  )
}

/** Reads minified styles. What stands in a media query stays in it. */
export function marginsForGaps(css: string): string {
  const open: string[] = ['']
  const written: string[] = ['']
  for (const [, start = '', end] of css.matchAll(/([^{}]*)([{}])/g)) {
    if (end === '{') {
      open.push(start.slice(start.lastIndexOf(';') + 1).trim())
      written.push('')
      continue
    }
    const head = open.pop()!
    const inner = written.pop()!
    const isRule = !head.startsWith('@')
    const text = isRule
      ? marginsFor(head, start)
      : inner && /^@(?:media|supports)/.test(head) && `${head}{${inner}}`
    written[written.length - 1] += text || ''
  }
  return written[0]!
}

export const gapsOnOldPhones: Plugin = {
  name: 'gaps-on-old-phones',
  apply: 'build',
  generateBundle: {
    order: 'post',
    handler(_options, bundle) {
      const styles = Object.values(bundle).flatMap((file) =>
        file.type === 'asset' && file.fileName.endsWith('.css') ? [String(file.source)] : [],
      )
      this.emitFile({ type: 'asset', fileName: 'old-gaps.css', source: styles.map(marginsForGaps).join('') })
    },
  },
}
