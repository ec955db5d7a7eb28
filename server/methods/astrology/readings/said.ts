import type { AstrologyInterpretationAnswer } from '../../../../contracts/astrology.ts'
import { say, type Listener, type Said } from '../../../classics/listener.ts'
import type { Entry } from './standing.ts'

type SaidEntry = Omit<Entry, 'text'> & { text: Said }

/** A reading as its listener gets it. */
export interface SaidReading extends AstrologyInterpretationAnswer {
  overview: Said
  sections: SaidEntry[]
  ascendant?: SaidEntry
  placements: SaidEntry[]
  relationships: SaidEntry[]
}

/** Entries of which nothing is left go. */
export function sayReading(listener: Listener, reading: AstrologyInterpretationAnswer): SaidReading {
  const sayEntries = (entries: Entry[] = []) =>
    entries
      .map((entry) => ({ ...entry, text: say(listener, entry.text ?? '') }))
      .filter(({ text }) => text !== '')
  const { ascendant, ...rest } = reading
  return {
    ...rest,
    overview: say(listener, reading.overview ?? ''),
    sections: sayEntries(reading.sections),
    ...(ascendant && { ascendant: sayEntries([ascendant])[0] }),
    placements: sayEntries(reading.placements),
    relationships: sayEntries(reading.relationships),
  }
}
