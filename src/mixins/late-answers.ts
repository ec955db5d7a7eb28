import { defineComponent } from 'vue'
import { pause } from '@/utils/pause'
import { privateState } from './private-state'

const typingPauseMs = 500

const newestOf = privateState(() => new Map<string, symbol>())

/**
 * For a page that asks several things at once. An answer counts only while its question is the newest of its kind, and
 * the page is open:
 *
 *   const isWanted = this.expectAnswer('pair')
 *   const answer = await fetchPair()
 *   if (isWanted()) this.pair = answer
 */
export const lateAnswers = defineComponent({
  onUnload() {
    this.dropAnswers()
  },
  methods: {
    expectAnswer(kind: string): () => boolean {
      const own = Symbol(kind)
      newestOf(this).set(kind, own)
      return () => newestOf(this).get(kind) === own
    },
    /** For what is asked of a text that is still being typed. True once nobody has typed for a moment. */
    async typingPauses(kind: string): Promise<boolean> {
      const isWanted = this.expectAnswer(kind)
      await pause(typingPauseMs)
      return isWanted()
    },
    /** Nobody waits for answers of these kinds any more; without kinds, for none at all. */
    dropAnswers(...kinds: string[]): void {
      if (!kinds.length) newestOf(this).clear()
      for (const kind of kinds) newestOf(this).delete(kind)
    },
  },
})
