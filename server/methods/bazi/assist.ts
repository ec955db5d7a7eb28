import type { BaziAssistReadings, BaziPairReadings, BaziTuiyunPage } from '../../../contracts/bazi/assist.ts'
import { loadModules } from '../../frame/modules.ts'
import type { BaziCast } from './cast.ts'

/** A file of server/methods/bazi/assist. contracts/bazi/assist.ts says which file gives which members of the answer. */
export interface AssistMethod {
  compute(cast: BaziCast): Partial<BaziAssistReadings>
  /** Compares with another person, of whom only the birth date is known. */
  pair?(cast: BaziCast, other: BaziCast): Partial<BaziPairReadings>
  /** Five years from the first one on. */
  years?(cast: BaziCast, startYear: number): BaziTuiyunPage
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
