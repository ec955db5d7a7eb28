import { defineComponent } from 'vue'
import type { PageQuery } from '@/host/pages'
import { findUniqueMatch } from '@/utils/cases/case-matching'
import { readCases, type CaseRecord } from '@/utils/cases/case-registry'
import { findRecentRecord } from '@/utils/charts/record-reopen'
import { getHistoryRecords } from '@/utils/records/history-storage'
import { casting } from './casting'
import { isOracle, readYearFortune, resultReaders, resultTitle } from './oracles'

const historyKey = 'divination_history'

/** Earlier results: from the list on the page, or from the home page's history. */
export const reopening = defineComponent({
  mixins: [casting],
  methods: {
    loadHistoryRecord(record: CaseRecord): void {
      const type = String(record.resultType)
      if (!isOracle(type)) return
      this.invalidateReading()
      Object.assign(this, { inputText: '', inputQuestion: '' })
      this.showResultOf(type, resultReaders[type](record.resultData) as never)
      this.linkCase(record)
      if (type === 'qiaolian') this.restoreWords(record)
      this.showHistoryList = false
      if (type === 'xiaoliuren' && !this.xiaoliurenPaipan?.gongweiData.length)
        void this.runDivination(this.completeXiaoliuren)
    },
    /** True when the page was opened for an earlier result. The history holds less of it than its case does. */
    reopen(query: PageQuery): boolean {
      const record = findRecentRecord(query, [historyKey])
      const { type } = this
      if (!record || !isOracle(type) || type === 'xiaoliuren') return false
      const { number, text, dizhi, time, matter } = record
      const own = findUniqueMatch(readCases(this.historyStorageKey), (each) => each.timestamp === time)
      if (own) this.loadHistoryRecord(own)
      else {
        const known =
          type === 'tuiyun'
            ? readYearFortune(number, String(text))
            : resultReaders[type]({ number, text, dizhi, duanyu: text, characters: matter })
        this.showResultOf(type, known as never)
        const asked = type === 'qiaolian' ? String(dizhi || matter || '') : ''
        // A case that is saved now is found again by the time of its cast.
        this.castTimestamp = Number(time) || 0
        this.displayText = asked || resultTitle(type, known as never)
        if (type === 'qiaolian') {
          this.showWords(asked, Boolean(dizhi))
          void this.runDivination(this.completeQiaolian)
        }
      }
      return true
    },
    /** 诸葛神推 shows its answer below the words it was given for. Only the history knows if they were a question. */
    restoreWords({ timestamp, displayText }: CaseRecord): void {
      const cast = getHistoryRecords(historyKey).find(({ time }) => time === timestamp)
      if (!cast) return
      this.showWords(String(displayText ?? ''), Boolean(cast.dizhi))
    },
    showWords(words: string, isQuestion: boolean): void {
      Object.assign(
        this,
        isQuestion
          ? { qiaolianMode: 'question', inputQuestion: words }
          : { qiaolianMode: 'name', inputText: words },
      )
    },
  },
})
