import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { chromium, type Page } from 'playwright-core'
import { coinBack, coinFront } from './art/coins.ts'
import { cardSheet, contactSheet } from './art/contact-sheet.ts'
import { bookGoods, cardGoods, coinGoods, toolGoods } from './art/goods.ts'
import { avatars, defaultAvatar } from './art/portraits.ts'
import { emblem, landscapes, shareCard } from './art/scenes.ts'
import { filmLessons } from './art/lessons.ts'
import { inlineIcons, vectorFiles } from './art/sets.ts'

const inlineFile = fileURLToPath(new URL('../src/components/blocks/tool-icons.json', import.meta.url))
const staticFolder = fileURLToPath(new URL('../public/static/', import.meta.url))

interface Bitmap {
  path: string
  svg: string
  width: number
  height: number
}

const bitmaps: Bitmap[] = [
  ...Object.entries(avatars).map(([id, svg]) => ({
    path: `images/avatars/${id}.png`,
    svg,
    width: 192,
    height: 192,
  })),
  { path: 'images/default-avatar.png', svg: defaultAvatar, width: 192, height: 192 },
  { path: 'images/logo-small.png', svg: emblem, width: 96, height: 96 },
  { path: 'images/share-default.png', svg: shareCard, width: 300, height: 300 },
  { path: 'images/coin-front.png', svg: coinFront, width: 216, height: 216 },
  { path: 'images/coin-back.png', svg: coinBack, width: 216, height: 216 },
  { path: 'images/product-tool.png', svg: toolGoods, width: 480, height: 480 },
  { path: 'images/product-cards.png', svg: cardGoods, width: 480, height: 480 },
  { path: 'images/product-coins.png', svg: coinGoods, width: 480, height: 480 },
  { path: 'images/product-book.png', svg: bookGoods, width: 480, height: 480 },
  { path: 'images/tab-profile.png', svg: defaultAvatar, width: 96, height: 96 },
  ...Object.entries(landscapes).map(([name, svg]) => ({
    path: `theme-ac/${name}.jpg`,
    svg,
    width: 1170,
    height: 780,
  })),
]

function write(path: string, content: string | Buffer) {
  const file = join(staticFolder, path)
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, content)
}

async function shoot(page: Page, { path, svg, width, height }: Bitmap) {
  await page.setViewportSize({ width, height })
  await page.setContent(`<style>body{margin:0}svg{display:block;width:100vw;height:100vh}</style>${svg}`)
  const kind = path.endsWith('.jpg')
    ? ({ type: 'jpeg', quality: 90 } as const)
    : ({ type: 'png', omitBackground: true } as const)
  write(path, await page.screenshot(kind))
}

/**
 * Writes the app's artwork. `pictures` renders the bitmaps as well, which another Chromium may store in other
 * bytes; `sheet FILE` makes a picture of all icons in every set's colours, to judge a new one beside the rest;
 * `cards FILE` does the same for the cards, or for those whose paths contain one of the words that follow. `lessons`
 * films the videos of the sample courses, which takes a minute.
 */
export async function drawArt([task, file, ...parts]: string[]) {
  const vectors = vectorFiles()
  for (const [path, content] of vectors) write(path, content)
  writeFileSync(inlineFile, inlineIcons())
  console.log(`${vectors.size} drawings written`)
  if (!task) return

  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM })
  try {
    const page = await browser.newPage()
    if (task === 'pictures') for (const bitmap of bitmaps) await shoot(page, bitmap)
    else if (task === 'lessons') await filmLessons(page)
    else if (task === 'sheet' && file) await contactSheet(page, file)
    else if (task === 'cards' && file) await cardSheet(page, file, parts)
    else throw new Error('Say nothing, "pictures", "lessons", or "sheet" or "cards" and a file')
  } finally {
    await browser.close()
  }
}
