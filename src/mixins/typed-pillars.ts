import { defineComponent } from 'vue'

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
