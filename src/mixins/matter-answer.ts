import { defineComponent } from 'vue'
import { failureText } from '@/services/charts/failure-text'
import { lateAnswers } from './late-answers'

/**
 * The reply to a chart page's request, some of which speaks of the question: at the first letter of another one that part
 * is gone, from the page and from all that it shares, also when the reply is still on its way.
 *
 * `empty` makes the reply's members, `ofMatter` names those that speak of the question. The page has the question itself
 * as `matter`, a field or a computed value.
 */
export const matterAnswer = <Reply extends object>(empty: () => Reply, ...ofMatter: (keyof Reply)[]) =>
  defineComponent({
    mixins: [lateAnswers],
    data: () => ({ ...empty(), isAsking: false, askError: '' }),
    created() {
      // At once: whatever reads the page next must not find the former answer.
      this.$watch('matter', this.forgetAnswer, { flush: 'sync' })
    },
    methods: {
      forgetAnswer(): void {
        this.dropAnswers('matter')
        const none = empty()
        Object.assign(this, { isAsking: false, askError: '' })
        for (const name of ofMatter) Object.assign(this, { [name]: none[name] })
      },
      /** Takes the reply, unless another question was typed meanwhile. True when it did. */
      async ask(fetch: () => Promise<Reply>): Promise<boolean> {
        const isWanted = this.expectAnswer('matter')
        Object.assign(this, { isAsking: true, askError: '' })
        try {
          const reply = await fetch()
          if (!isWanted()) return false
          Object.assign(this, empty(), reply, { isAsking: false })
          return true
        } catch (error) {
          const askError = failureText(error, '没有解出来，请稍后再试')
          if (isWanted()) Object.assign(this, { askError, isAsking: false })
          return false
        }
      },
      /** True once nobody has typed for a moment: until then the answer is awaited already. */
      questionSettles(): Promise<boolean> {
        this.isAsking = true
        return this.typingPauses('matter')
      },
    },
  })
