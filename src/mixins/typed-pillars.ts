import { defineComponent } from 'vue'
import { branches, stems } from '@/utils/methods/pillar-choice'

export interface TypedPillars {
  yearGZ: string
  monthGZ: string
  dayGZ: string
  hourGZ: string
}

/** Their fields, each with its name and an example. */
export const pillarFields = [
  ['yearGZ', '年柱', '如：甲子'],
  ['monthGZ', '月柱', '如：丙寅'],
  ['dayGZ', '日柱', '如：戊辰'],
  ['hourGZ', '时柱', '如：庚午'],
] as const

/** The stem that a month has in a year, or a double hour on a day, by the one that its first has. */
const stemFrom = (first: number, steps: number): string => stems[(first + steps + 20) % 10]!

/**
 * What a typed pillar contradicts: months follow from the year's stem, hours from the day's. By field; nothing for what
 * isn't there yet.
 */
export function pillarDoubts({ yearGZ, monthGZ, dayGZ, hourGZ }: TypedPillars): Partial<TypedPillars> {
  const doubt = (
    lead: string,
    pillar: string,
    unit: string,
    stemsOf: (stem: number, at: number) => string[],
  ) => {
    const [[leadStem = ''], [stem = '', branch = '']] = [lead.trim(), pillar.trim()]
    const [from, at] = [stems.indexOf(leadStem), branches.indexOf(branch)]
    if (from < 0 || at < 0 || !stems.includes(stem)) return ''
    const right = stemsOf(from, at)
    return right.includes(stem)
      ? ''
      : `${leadStem}${unit[0]}的${branch}${unit[1]}是${right[0]}${branch}，请核对`
  }
  return {
    // The year begins with 寅.
    monthGZ: doubt(yearGZ, monthGZ, '年月', (from, at) => [stemFrom(from * 2 + 2, (at + 10) % 12)]),
    hourGZ: doubt(dayGZ, hourGZ, '日时', (from, at) => [
      stemFrom(from * 2, at),
      // The hour before midnight has the stem of the next day's first.
      ...(at ? [] : [stemFrom(from * 2 + 2, 0)]),
    ]),
  }
}

/** For a form that takes four pillars by hand. `PillarFields` draws them. */
export const typedPillars = defineComponent({
  data: (): TypedPillars => ({ yearGZ: '', monthGZ: '', dayGZ: '', hourGZ: '' }),
  methods: {
    onPillarTyped(name: keyof TypedPillars, typed: string): void {
      this[name] = typed
    },
    /** The name of the first empty field. */
    missingPillar(): string {
      return pillarFields.find(([name]) => !this[name].trim())?.[1] ?? ''
    },
    /** Null while one is missing. */
    findTypedPillars(): TypedPillars | null {
      const pillars = {
        yearGZ: this.yearGZ.trim(),
        monthGZ: this.monthGZ.trim(),
        dayGZ: this.dayGZ.trim(),
        hourGZ: this.hourGZ.trim(),
      }
      return Object.values(pillars).every(Boolean) ? pillars : null
    },
  },
})
