import type { JsonRecord } from '@contracts/read'
import type { SukuyoMatchInput, SukuyoMatchReport, SukuyoPerson } from '@contracts/sukuyo'
import { defineComponent } from 'vue'
import type { PageQuery } from '@/host/pages'
import { decodeQuery } from '@/host/query'
import { ownRecord } from '@/mixins/own-record'
import { failureText } from '@/services/charts/failure-text'
import { requestSukuyoMatch } from '@/services/methods/sukuyo'
import { readPerson, saveSukuyoMatchRecord, sukuyoMatchHistoryKey } from '@/utils/methods/sukuyo-records'

const seniorOf = (value: unknown) => (value === 'b' ? 'b' : 'a')

/** How two people stand to each other. */
export const report = defineComponent({
  mixins: [
    // Without an id no record is sought: two people may have been compared in several ways.
    ownRecord({ key: sukuyoMatchHistoryKey, isOwn: () => false }),
  ],
  data: () => ({
    a: null as SukuyoPerson | null,
    b: null as SukuyoPerson | null,
    scene: 'general',
    senior: 'a' as SukuyoMatchInput['senior'],
    /** A new comparison, which is kept once it is there. */
    shouldSave: false,
    report: null as SukuyoMatchReport | null,
    error: '',
  }),
  methods: {
    readQuery(query: PageQuery): void {
      if (query.recordId) {
        this.takeRecord(decodeQuery(query.recordId))
        const record = this.findKnownRecord()
        this.a = readPerson(record?.a)
        this.b = readPerson(record?.b)
        this.scene = String(record?.scene || 'general')
        this.senior = seniorOf(record?.senior)
      } else if (query.dateA && query.dateB) {
        this.a = { date: decodeQuery(query.dateA), name: decodeQuery(query.nameA) }
        this.b = { date: decodeQuery(query.dateB), name: decodeQuery(query.nameB) }
        this.scene = decodeQuery(query.scene) || 'general'
        this.senior = seniorOf(query.senior)
        this.shouldSave = query.save === '1'
      }
    },
    async load(): Promise<void> {
      const { a, b, scene, senior } = this
      this.error = a && b ? '' : '缺少双方出生日期，请返回重新填写'
      if (!a || !b) return
      try {
        const report = await requestSukuyoMatch({ a, b, scene, senior })
        this.report = report
        if (!this.shouldSave) return
        this.shouldSave = false
        this.takeRecord(saveSukuyoMatchRecord(report).id)
      } catch (error) {
        this.error = failureText(error, '合盘失败，请稍后重试')
      }
    },
    getAiPanData(): JsonRecord | null {
      const { a, b, scene, senior, report } = this
      if (!a || !b || !report) return null
      const { relation, sceneName, reading, days, pairDetail } = report
      const standing = (side: 'ab' | 'ba') =>
        `${relation[side].role}位。${pairDetail.find(({ key }) => key === side)?.text ?? ''}`
      // By their birth dates the server knows people, whose names it then keeps from the model.
      const known = (person: SukuyoPerson) => ({ ...person, birthDate: person.date })
      return {
        input: { a: known(a), b: known(b), scene, senior },
        title: `宿曜合盘 · ${report.a.mansion.name}×${report.b.mansion.name}`,
        dateStr: `${a.date} / ${b.date}`,
        scene: sceneName,
        people: { 甲方: report.a.mansion, 乙方: report.b.mansion },
        relation: {
          family: relation.family,
          distance: relation.band,
          verdict: relation.verdict.label,
          甲方看乙方: standing('ab'),
          乙方看甲方: standing('ba'),
        },
        // The others begin with the people's names.
        reading: reading.sections.slice(0, 2).map(({ text }) => text),
        goodDays: days.filter(({ both }) => both).map(({ date }) => date),
      }
    },
  },
})
