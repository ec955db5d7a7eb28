// @vitest-environment node
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { expect, test } from 'vitest'
import { cardIds, cardImage, type Deck } from '../../contracts/cards.ts'
import drawn from '../../src/components/blocks/tool-icons.json'
import { allFeatures } from '../../src/utils/app/tools.ts'
import { cards, inlineIcons, vectorFiles } from './sets.ts'

const staticFolder = fileURLToPath(new URL('../../public/static/', import.meta.url))

const tools = [...allFeatures.map(({ id }) => id), 'fortune', 'sun', 'moon']

test('every tool has its picture by day, by night and in plain', () => {
  const wanted = ['theme-ac/a', 'theme-ac/c', 'icons'].flatMap((set) =>
    tools.map((name) => `${set}/${name}.svg`),
  )
  expect(wanted.filter((path) => !existsSync(staticFolder + path))).toEqual([])
})

test('every card of both decks has its picture, and no two are alike', () => {
  const paths = (Object.keys(cardIds) as Deck[]).flatMap((deck) =>
    cardIds[deck].map((id) => cardImage(deck, id)),
  )
  const files = paths.map((path) => staticFolder + path.replace('/static/', ''))
  expect(files.filter((file) => !existsSync(file))).toEqual([])
  expect(new Set(files.map((file) => readFileSync(file, 'utf8'))).size).toBe(78 + 36)
})

test('the files are what the sources draw (npm run art)', () => {
  const files = vectorFiles()
  const stale = [...files].filter(
    ([path, content]) =>
      !existsSync(staticFolder + path) || readFileSync(staticFolder + path, 'utf8') !== content,
  )
  expect(stale.map(([path]) => path)).toEqual([])
  const left = Object.keys(cards).flatMap((folder) =>
    readdirSync(staticFolder + folder).filter((file) => !files.has(`${folder}/${file}`)),
  )
  expect(left, 'pictures of cards that were renamed').toEqual([])
  expect(drawn).toEqual(JSON.parse(inlineIcons()))
})
