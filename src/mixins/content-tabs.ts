import { defineComponent } from 'vue'

interface ContentTab<Kind extends string> {
  value: Kind
  label: string
}

/** What may be bought and kept alike. */
export const contentKinds: ContentTab<'course' | 'product' | 'post'>[] = [
  { label: '视频课程', value: 'course' },
  { label: '商品', value: 'product' },
  { label: '文章帖子', value: 'post' },
]

/** What somebody has, behind tabs. Nobody looks for it behind an empty one, so a filled one opens by itself. */
export const contentTabs = <Kind extends string>(tabs: ContentTab<Kind>[]) =>
  defineComponent({
    data: () => ({ currentTab: tabs[0]!.value, hasChosenTab: false }),
    computed: { tabs: () => tabs },
    methods: {
      switchTab(tab: Kind) {
        Object.assign(this, { currentTab: tab, hasChosenTab: true })
      },
      showFilledTab(lists: Partial<Record<Kind, { rows: unknown[] | null }>>) {
        if (this.hasChosenTab) return
        const filled = (Object.keys(lists) as Kind[]).find((tab) => lists[tab]!.rows?.length)
        if (filled) Object.assign(this, { currentTab: filled })
      },
    },
  })
