import { isChild, isRetired, parentsAreOld } from './judged.ts'
import type { Listener } from '../../classics/listener.ts'

/** The twelve houses of a life, by the names that 紫微 has for them: most speak of its prime. */

/**
 * Work, money, love and property come later in life, and so do the ailments and brothers that a palace names. Each says
 * it by what begins then, since they are read one after the other.
 */
const comingPalaces: Record<string, string> = {
  兄弟: '长大以后，',
  夫妻: '成家以后，',
  子女: '做了父母以后，',
  财帛: '工作以后，',
  疾厄: '成年以后，',
  迁移: '离家以后，',
  交友: '长大以后，',
  官禄: '毕业以后，',
  田宅: '成家以后，',
}

/** What they name lies behind the old, and since when. */
const formerPalaces: Record<string, string> = {
  兄弟: '一路走来，',
  夫妻: '一路走来，',
  子女: '一路走来，',
  财帛: '一路走来，',
  疾厄: '年轻时，',
  迁移: '年轻时，',
  交友: '一路走来，',
  官禄: '年轻时，',
  田宅: '一路走来，',
  父母: '年轻时，',
}

/** Palaces that speak of another time than today: how a text says so, and a note above several. */
export function otherTimeOf(palace: string, { ages }: Listener): { words: string; note: string } | undefined {
  if (ages.some(isChild)) {
    const words = comingPalaces[palace]
    return words ? { words, note: '年纪还小，这里说的是长大以后。' } : undefined
  }
  const isOver = ages.some(
    (age) => isRetired(age) || (palace === '父母' && age !== null && age >= parentsAreOld),
  )
  const words = isOver ? formerPalaces[palace] : undefined
  return words ? { words, note: '这里说的是走过的路，可以对照着读。' } : undefined
}
