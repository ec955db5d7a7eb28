import type { BaziAssistReadings, BaziPairReadings, BaziTuiyunPage } from '../../../contracts/bazi/assist.ts'
import type { Said } from '../../classics/listener.ts'
import { loadModules } from '../../frame/modules.ts'
import type { BaziCast } from './cast.ts'

/** What speaks of the life. All else are names, figures, and how something was found. */
type Spoken =
  | 'text'
  | 'detail'
  | 'advice'
  | 'desc'
  | 'description'
  | 'meaning'
  | 'degreeVerse'
  | 'posDetail'
  | 'starDetail'
  | 'coreMessage'
  | 'advancedFocus'
  | 'zongheAnalysis'
  | 'liunianGuaci'
  | 'male'
  | 'female'
  | 'applicableMisc'
  | 'chongfanSong'
  | 'lovePhilosophy'

/** An answer of which no sentence reached the person past `say`. */
export type Told<T, IsSpoken = false> = T extends string
  ? IsSpoken extends true
    ? Said
    : T
  : T extends object
    ? {
        [Name in keyof T]: Told<T[Name], Name extends Spoken ? true : Name extends number ? IsSpoken : false>
      }
    : T

export type ToldReadings = Partial<Told<BaziAssistReadings>>

/** A file of server/methods/bazi/assist. contracts/bazi/assist.ts says which file gives which members of the answer. */
export interface AssistMethod {
  compute(cast: BaziCast): ToldReadings
  /** Compares with another person, of whom only the birth date is known. */
  pair?(cast: BaziCast, other: BaziCast): Partial<Told<BaziPairReadings>>
  /** Five years from the first one on. */
  years?(cast: BaziCast, startYear: number): Told<BaziTuiyunPage>
}

const methods = new Map(await loadModules<AssistMethod>(new URL('./assist/', import.meta.url)))

export const assistMethod = (name: string): AssistMethod | undefined => methods.get(name)

/** One method that fails takes only its own reading with it. */
export function assistReadings(cast: BaziCast): Partial<BaziAssistReadings> {
  const readings: Partial<BaziAssistReadings> = {}
  for (const [name, method] of methods)
    try {
      Object.assign(readings, method.compute(cast))
    } catch (error) {
      console.error(`BaZi method ${name} failed`, error)
    }
  return readings
}
