import { defineComponent, markRaw } from 'vue'
import type { FilterPill } from '@/components/form/filter-pills.vue'
import { privateState } from '@/mixins/private-state'
import {
  groupRecordRows,
  readRecordRows,
  searchRows,
  type KnownRows,
  type RecordGroup,
  type RecordRow,
} from './record-rows'

/** Of each tool, at first and with each "more". */
const groupStep = 50

const knownRowsOf = privateState((): KnownRows => new Map())

export interface VisibleGroup extends RecordGroup {
  total: number
}

/** The casts on the page: which tool, which words, and how far back. */
export const recordList = defineComponent({
  data: () => ({
    /** The one tool that the page was opened for, several, "taigong,feigong", or "all". */
    filterType: 'all',
    /** The newest first. */
    historyList: [] as RecordRow[],
    activeType: 'all',
    keyword: '',
    /** How many of a tool are shown, where it isn't the first step. */
    shownCounts: {} as Record<string, number>,
  }),
  computed: {
    typeGroups(): RecordGroup[] {
      return groupRecordRows(this.historyList)
    },
    showTypeBar(): boolean {
      return this.typeGroups.length > 1
    },
    foundList(): readonly RecordRow[] {
      return searchRows(this.historyList, this.keyword)
    },
    foundGroups(): RecordGroup[] {
      return groupRecordRows(this.foundList)
    },
    /** While somebody searches they say where it was found. */
    typeOptions(): FilterPill[] {
      const counts = new Map(this.foundGroups.map(({ type, rows }) => [type, rows.length]))
      const groups = this.typeGroups.flatMap(({ type, typeName }) => {
        const count = counts.get(type) ?? 0
        return count || type === this.activeType ? { value: type as string, label: typeName, count } : []
      })
      return [{ value: 'all', label: '全部', count: this.foundList.length }, ...groups]
    },
    visibleGroups(): VisibleGroup[] {
      return this.foundGroups
        .filter(({ type }) => this.activeType === 'all' || type === this.activeType)
        .map((group) => {
          const count = this.shownCounts[group.type] ?? groupStep
          return { ...group, total: group.rows.length, rows: group.rows.slice(0, count) }
        })
    },
    visibleItems(): RecordRow[] {
      return this.visibleGroups.flatMap(({ rows }) => rows)
    },
  },
  watch: {
    historyList() {
      const isGone = !this.typeGroups.some(({ type }) => type === this.activeType)
      if (isGone) this.activeType = 'all'
    },
    activeType() {
      this.shownCounts = {}
    },
  },
  methods: {
    loadHistory() {
      this.historyList = markRaw(readRecordRows(this.filterType, knownRowsOf(this)))
    },
    loadMoreHistory(type: string) {
      this.shownCounts[type] = (this.shownCounts[type] ?? groupStep) + groupStep
    },
    /** Only the last group grows by scrolling: rows added above it would push away what one looks at. */
    growLastGroup() {
      const last = this.visibleGroups.at(-1)
      if (last && last.rows.length < last.total) this.loadMoreHistory(last.type)
    },
  },
})
