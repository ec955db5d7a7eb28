import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { compoundSurnames, splitSurname } from '../../contracts/naming/surnames.ts'

const require = createRequire(import.meta.url)

/** What names and casts by characters need to know about single characters, U+4E00 to U+9FA5. */

export interface Character {
  /** As written before the simplification; the character itself if that changed nothing. */
  old: string
  /** As people write it today. Casts count these. */
  strokes: number
  /** Of the old form, with its radical in full: 氵 counts 4. Names count these. */
  kangxi: number
  /** Number of the old form's radical: 163 has 阝 on its right, 170 on its left, 130 is flesh. */
  radical: number
  element: string
  /** Meaningful parts such as 水 or 艹 in either form, radicals in full. Only known where there is a level. */
  parts: string[]
  /** 1 common, 2 less so, 3 rare but official, 0 none of them. */
  level: number
}

let rows: string[] | undefined

function readRows(): string[] {
  const folder = dirname(fileURLToPath(import.meta.url))
  return readFileSync(join(folder, 'characters.txt'), 'utf8').trimEnd().split('\n')
}

/** Undefined outside that range: for other signs, and for the rarest characters. */
export function characterOf(char: string): Character | undefined {
  rows ??= readRows()
  const row = rows[char.codePointAt(0)! - 0x4e00]
  if (row === undefined) return undefined
  const [forms, strokes, kangxi, radical, kind, parts = ''] = row.split(' ') as [
    string,
    string,
    string,
    string,
    string,
  ]
  return {
    old: [...forms].at(-1)!,
    strokes: Number(strokes),
    kangxi: Number(kangxi),
    radical: Number(radical),
    element: kind[0]!,
    parts: [...parts],
    level: Number(kind[1]),
  }
}

/** How a character sounds. Without a consonant in front the initial is "". */
export interface Sound {
  /** With its tone mark. */
  reading: string
  initial: string
  final: string
  /** 1 to 4, 0 without a tone. */
  tone: number
}

/** Words that are read otherwise in a name than in a sentence. */
const inNames = {
  单于: 'chán yú',
  朝阳: 'zhāo yáng',
  云裳: 'yún cháng',
  少川: 'shào chuān',
  少游: 'shào yóu',
  裳: 'cháng',
  率: 'shuài',
  都: 'dū',
}

let loaded: typeof import('pinyin-pro') | undefined

// Only here, since loading its dictionary takes longer than the rest of the server's start.
function pinyinPro() {
  if (!loaded) {
    loaded = require('pinyin-pro') as typeof import('pinyin-pro')
    loaded.customPinyin(inNames)
  }
  return loaded
}

/**
 * Each character's sound as in a person's name: 单 is shàn and 解 xiè, but only the surname has a surname's reading: 宁 is
 * níng in 王宁. And 一 keeps its own tone. A given name may come alone.
 */
export function soundsOf(name: string, { isGiven = false } = {}): Sound[] {
  // In one piece the library would read 率 and 都 behind a surname as in a sentence.
  const surname = isGiven ? '' : compoundSurnames.includes(name) ? name : splitSurname(name)
  return [...read(surname, 'head'), ...read(name.slice(surname.length), 'off')]
}

const read = (text: string, surname: 'head' | 'off'): Sound[] =>
  text
    ? pinyinPro()
        .pinyin(text, { surname, toneSandhi: false, type: 'all' })
        .map(({ pinyin, initial, final, num }) => ({
          reading: pinyin,
          initial,
          final: withoutTone(final),
          tone: num,
        }))
    : []

const withoutTone = (final: string) =>
  final
    .normalize('NFD')
    .replace(/[\u0300\u0301\u0304\u030c]/g, '')
    .normalize('NFC')
