import { createPinia, setActivePinia } from 'pinia'
import type { ComponentOptions } from 'vue'
import { expect, test } from 'vitest'

const pages = import.meta.glob<{ default: ComponentOptions }>('./*/*.vue')

/** Stands for a page that hasn't begun: whatever a part reads there is as good as nothing. */
const nothing: unknown = new Proxy(() => {}, {
  get: (_, name) => (name === Symbol.toPrimitive ? () => '' : nothing),
  apply: () => nothing,
})

/** Pages say these anew on purpose: a 八字 birth brings its note along, which the record has too. */
const meant = ['isDayUntilMidnight', 'hourNote']

const fieldsOf = ({ data, computed }: ComponentOptions): string[] => [
  ...Object.keys((data as ((page: unknown) => object) | undefined)?.call(nothing, nothing) ?? {}),
  ...Object.keys(computed ?? {}),
]

const partsOf = (part: ComponentOptions): ComponentOptions[] => [
  ...(part.mixins ?? []).flatMap((each: ComponentOptions) => partsOf(each)),
  part,
]

test('no two parts of a page give it the same field: one of them would win, and nobody notices', async () => {
  setActivePinia(createPinia())
  const shared: string[] = []
  for (const [path, load] of Object.entries(pages)) {
    const owners = new Map<string, ComponentOptions>()
    for (const part of new Set(partsOf((await load()).default)))
      for (const field of fieldsOf(part))
        if (owners.has(field) && !meant.includes(field)) shared.push(`${path} ${field}`)
        else owners.set(field, part)
  }
  expect(shared).toEqual([])
}, 300_000)

test('a page has all that its parts lean on, each before whoever needs it', async () => {
  const missing: string[] = []
  for (const [path, load] of Object.entries(pages)) {
    const before = new Set<ComponentOptions>()
    for (const part of partsOf((await load()).default)) {
      for (const base of (part.leansOn ?? []) as ComponentOptions[])
        if (!before.has(base)) missing.push(`${path} ${partsOf(base).flatMap(fieldsOf)[0]}`)
      before.add(part)
    }
  }
  expect(missing).toEqual([])
}, 300_000)
