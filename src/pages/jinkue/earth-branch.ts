import { defineComponent } from 'vue'
import { branches } from '@/utils/methods/pillar-choice'
import { castMoment } from '@/mixins/cast-moment'
import { hourBranch } from '@/utils/dates/dates'

/** "select": from the ring, and no rule says why. */
export type EarthMode = 'shizhi' | 'fangwei' | 'number' | 'select'

/** From 1 (子) to 12 (亥). "" for anything else, so that nothing is cast from a slip of the finger. */
export function countedBranch(typed: string): string {
  const number = typed.normalize('NFKC').trim()
  return /^\d+$/.test(number) ? (branches[Number(number) - 1] ?? '') : ''
}

/** The earth's branch (地分) and how the asker comes by it. */
export const earthBranch = defineComponent({
  mixins: [castMoment],
  data: () => ({
    difenMode: 'shizhi' as EarthMode,
    /** Pointed at or counted; the hour's own needs no keeping. */
    pickedDifen: '',
    difenNumber: '',
    showDifenDropdown: false,
  }),
  computed: {
    selectedDifen(): string {
      return this.difenMode === 'shizhi' ? hourBranch(this.castAt.hour) : this.pickedDifen
    },
  },
  methods: {
    /** A second tap on a mode lets go of its rule: the branch stays and can be changed by hand. */
    toggleDifenMode(mode: EarthMode): void {
      const branch = mode === 'fangwei' && mode !== this.difenMode ? '' : this.selectedDifen
      this.difenMode = mode === this.difenMode ? 'select' : mode
      this.difenNumber = ''
      this.pickedDifen = branch
      this.showDifenDropdown = this.difenMode === 'fangwei'
    },
    countDifen(typed: string): void {
      this.difenNumber = typed
      this.pickedDifen = countedBranch(typed)
    },
    toggleDifenDropdown(): void {
      this.showDifenDropdown = !this.showDifenDropdown
    },
    selectDifen(branch: string): void {
      this.pickedDifen = branch
      this.showDifenDropdown = false
    },
  },
})
