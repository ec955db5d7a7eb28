import { yicuojinReaders, type YicuojinRequests } from '@contracts/yicuojin'
import { defineComponent } from 'vue'
import { decodeQuery, type PageQuery } from '@/host/pages'
import { ownRecord } from '@/mixins/own-record'
import { makeRemoteResultMixin } from '@/mixins/remote-result'
import { readYicuojinFigure, yicuojinHistoryKey } from '@/services/methods/yicuojin'
import { currentMinuteParts } from '@/utils/dates/dates'
import { castTimeOf } from '@/utils/records/cast-time'

type Figure = YicuojinRequests['chart']

const figureRecord = ownRecord<Figure & { createTime: string }>({
  key: yicuojinHistoryKey,
  isOwn: (page, record) =>
    record.createTime === page.createTime &&
    (['inner', 'outer', 'moving'] as const).every((part) => Number(record[part]) === page[part]),
})

const reading = makeRemoteResultMixin(
  'yicuojin',
  (query) => ({ action: 'chart', ...readYicuojinFigure(query) }),
  yicuojinReaders.chart,
)

/** The hexagram on the page, as it was cast then. */
export const figure = defineComponent({
  mixins: [figureRecord, reading],
  data: () => ({
    inner: 0,
    outer: 0,
    moving: 0,
    matter: '',
    mode: '',
    createTime: '',
    paipanTime: currentMinuteParts(),
  }),
  methods: {
    showCast(cast: Figure, query: PageQuery): void {
      const given = (name: string) => decodeQuery(query[name] ?? '')
      Object.assign(this, cast, { createTime: given('createTime'), mode: given('mode') || '两字起卦' })
      const record = this.findOwnRecord()
      this.paipanTime = castTimeOf(record, this.createTime)
      // What was typed since the page was opened is in the record, not in the address that a reload brings back.
      this.matter = record ? String(record.matter ?? '') : given('matter')
    },
    onMatterInput(matter: string): void {
      this.matter = matter
      this.keepWords(matter)
    },
  },
})
