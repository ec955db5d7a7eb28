import type { CastTime } from '@contracts/calendar'
import { defineComponent } from 'vue'
import { lateAnswers } from '@/mixins/late-answers'
import { qimenStepping } from '@/mixins/qimen/stepping'
import { isRefusal } from '@/mixins/remote-result'
import type { ComputeError } from '@/services/api/compute-api'
import { failureText } from '@/services/charts/failure-text'

interface Loading {
  loadBoard(moment: CastTime): Promise<void>
}

/**
 * A chart that the server lays out as a whole, for each moment anew. Moment and board change together: a step that fails
 * leaves both as they were.
 */
export const wholeBoard = <Page, Board extends object>(
  fetchBoard: (page: Page, moment: CastTime) => Promise<Board>,
) =>
  defineComponent({
    mixins: [lateAnswers, qimenStepping<Loading>((page, moment) => page.loadBoard(moment))],
    data: () => ({
      matter: '',
      board: null as Board | null,
      /** The server's own words. */
      boardError: '',
      /** Asking again won't help. */
      isBoardRefused: false,
      /** Null before the first question. */
      askedMoment: null as CastTime | null,
    }),
    methods: {
      onMatterInput(matter: string): void {
        this.matter = matter
      },
      async loadBoard(moment: CastTime): Promise<void> {
        const isWanted = this.expectAnswer('board')
        Object.assign(this, { askedMoment: moment, boardError: '', isBoardRefused: false })
        try {
          const board = await fetchBoard(this as Page, moment)
          if (!isWanted()) return
          Object.assign(this, { board })
          this.setMoment(moment)
        } catch (error) {
          if (!isWanted()) return
          this.boardError = failureText(error, '加载失败，请联网后重试')
          this.isBoardRefused = isRefusal(error as ComputeError)
        }
      },
      retryBoard(): void {
        if (this.askedMoment) void this.loadBoard(this.askedMoment)
      },
    },
  })
