import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

const modules = fileURLToPath(new URL('../node_modules/', import.meta.url))

const places = `Places and their coordinates: GeoNames (https://www.geonames.org) and SimpleMaps (https://simplemaps.com), both under
CC BY 4.0 (https://creativecommons.org/licenses/by/4.0/), changed: chosen, joined, and named in Chinese.`

/** These bring code into the phone apps that no page needs to import. */
const shells = ['@capacitor', '@capacitor-community'].flatMap((maker) =>
  readdirSync(join(modules, maker)).flatMap((name) => (name === 'cli' ? [] : `${maker}/${name}`)),
)

function licenceOf(name: string): { title: string; text: string } {
  const folder = join(modules, name)
  const { version, license, author } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'))
  const file = readdirSync(folder).find((each) => /^licen[cs]e/i.test(each))
  const text = file ? readFileSync(join(folder, file), 'utf8') : `${license}, ${author?.name ?? author}`
  return { title: `${name} ${version}`, text: text.replaceAll('\r', '').trim() }
}

/** Others' licences ask that their notice travels with the app: all that is in the build, in one file beside it. */
export const licences: Plugin = {
  name: 'licences',
  apply: 'build',
  generateBundle(_, bundle) {
    const used = Object.values(bundle)
      .flatMap((file) => (file.type === 'chunk' ? file.moduleIds : []))
      .flatMap(
        (id) => /.*node_modules[\\/]((?:@[^\\/]+[\\/])?[^\\/]+)/.exec(id)?.[1]?.replace('\\', '/') ?? [],
      )
    const titles = new Map<string, string[]>()
    for (const name of [...new Set([...used, ...shells])].sort()) {
      if (!existsSync(join(modules, name, 'package.json'))) continue
      const { title, text } = licenceOf(name)
      titles.set(text, [...(titles.get(text) ?? []), title])
    }
    // The compiler comes under the same licence and brings its whole text.
    titles.set(licenceOf('typescript').text, ['On Android also: AndroidX, Firebase and Google Play services'])
    const parts = [...titles].map(([text, names]) => `${names.join('\n')}\n\n${text}`)
    const source = [places, ...parts].join(`\n\n${'-'.repeat(80)}\n\n`) + '\n'
    this.emitFile({ type: 'asset', fileName: 'licences.txt', source })
  },
}
