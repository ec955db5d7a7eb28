import type { Paging } from '@contracts/call-fields'
import { defineComponent } from 'vue'
import { lateAnswers } from './late-answers'

/** The server sends no more at once. */
const mostRows = 100

/**
 * A list that grows by pages. `ask` answers undefined when it fails: then what stood stays. Whatever came to the head
 * of the list meanwhile has pushed rows on to the next page, so known ones are left out there.
 */
export const pagedRows = <Row extends { id: string | number }, Owner = unknown>(
  ask: (paging: Paging, owner: Owner) => Promise<{ list: Row[]; total: number } | undefined>,
  pageSize = 20,
) =>
  defineComponent({
    mixins: [lateAnswers],
    data: () => ({
      /** Null until the first answer is there. */
      rows: null as Row[] | null,
      /** On the server. */
      rowsTotal: 0,
      rowsPage: 0,
      rowsLoading: false,
      rowsFailed: false,
    }),
    computed: {
      hasMoreRows(): boolean {
        return this.rowsPage * pageSize < this.rowsTotal
      },
    },
    methods: {
      /** From the first page, or the given one. Several first pages come as one large one. */
      async loadRows(page = 1, count = 1): Promise<void> {
        const isWanted = this.expectAnswer('rows')
        this.rowsLoading = true
        const answer = await ask({ page, pageSize: pageSize * count }, this as Owner)
        if (!isWanted()) return
        Object.assign(this, { rowsLoading: false, rowsFailed: !answer })
        if (!answer) return
        const before = page > 1 ? (this.rows ?? []) : []
        const known = new Set(before.map(({ id }) => id))
        Object.assign(this, {
          rows: [...before, ...answer.list.filter(({ id }) => !known.has(id))],
          rowsTotal: answer.total,
          rowsPage: page + count - 1,
        })
      },
      /** As many as stand there, anew: a long list stays long when its page is seen again. */
      refreshRows(): Promise<void> {
        const most = Math.floor(mostRows / pageSize)
        return this.loadRows(1, Math.min(most, Math.max(1, this.rowsPage)))
      },
      async loadMoreRows(): Promise<void> {
        if (!this.rowsLoading && this.hasMoreRows) await this.loadRows(this.rowsPage + 1)
      },
    },
  })
