import { defineComponent } from 'vue'
import { leansOn } from '@/mixins/leans-on'
import { rings } from '@/mixins/qimen/rings'

/** What the boards of the traditional schools show besides, the one in the middle and those beside it. */
export const marks = defineComponent({
  mixins: leansOn(rings),
  data: () => ({
    /** 飞星 */
    showFlyingStars: false,
    /** 星门互换: stars and doors change sides with the stems. */
    swapMode: false,
  }),
  computed: {
    starsLeft(): boolean {
      return !this.swapMode
    },
  },
  methods: {
    toggleFlyingStars(): void {
      this.showFlyingStars = !this.showFlyingStars
    },
    toggleSwapMode(): void {
      this.swapMode = !this.swapMode
    },
  },
})
