import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import type { CaseOfChart } from '@/mixins/chart-case'
import { shareMixin } from '@/mixins/share'
import { snapshotMixin } from '@/mixins/snapshot'
import {
  lostThingWords,
  palmWords,
  sixRenWords,
  threePlatesWords,
  tiangangWords,
  topicWords,
} from '@/utils/methods/quick-words'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { withReadings } from '@/utils/sharing/share-readings'
import { fourTimes } from './four-times'
import { palmTabs } from './records'
import { plateTabs } from './plate-tabs'
import { threePlates } from './three-plates'

/** What people do with the cast of a tab. */
export const actions = defineComponent({
  mixins: [plateTabs, fourTimes, threePlates, shareMixin, snapshotMixin],
  methods: {
    /** The cast in one line, as a case begins with it. */
    judgement(): string {
      const { activeTab, result, xlrPaipan, tiangangChart, xunwuChart } = this
      const lines = {
        minggong: () => result && `命宫${result.minggong} ${result.fortuneLabel}：${result.groupDesc}`,
        xiaoliuren: () => xlrPaipan && `${xlrPaipan.gongwei}：${xlrPaipan.duanyu}`,
        tiangang: () => tiangangChart && `天罡落${tiangangChart.tiangangResult}`,
        xunwu: () => xunwuChart?.liurenFullText,
      }
      return lines[activeTab]()?.trim() ?? ''
    },
    caseOfChart(): CaseOfChart {
      this.ownCast()
      const { activeTab, lunarDisplay, sizhu, currentDisplay } = this
      const typeName = palmTabs[activeTab]
      const typed = this.matterInputs[activeTab].trim()
      const thing = activeTab === 'xunwu' && this.xunwuChart?.objectOptions[this.xwObjectIndex]?.label
      // Until somebody types, the field names the method.
      const matter = thing && (!typed || typed === typeName) ? `寻${thing}` : typed || typeName
      return {
        typeName,
        storageKey: 'qiazhiCaseList',
        caseDraft: { matter, judgment: this.judgement(), feedback: '' },
        baseData: {
          type: 'qiazhi_case',
          dateStr: currentDisplay,
          tab: activeTab,
          lunarDisplay,
          // Two clients may ask within one minute.
          historyRecordId: this.findKnownRecord()?.id,
          sizhu: { ...sizhu },
        },
      }
    },
    onAiAnalyze(): void {
      this.ownCast()
      openAiChat('qiazhi')
    },
    /** What the tab 命宫占 shows: a panel takes the place of its plate. */
    lifeChart(): object | null {
      const { result, showSishi, sishiResult, nyrsResult, showKangshi, kangshiResult } = this
      if (showSishi && nyrsResult) return { 四时占: sishiResult, 年月日时法: nyrsResult }
      return showKangshi && kangshiResult ? { 三盘占: kangshiResult } : result
    },
    /** What the open tab shows, in words, for whoever opens a shared link. */
    shareState(): JsonRecord {
      const { activeTab, currentDisplay, lunarDisplay, sizhu, showSishi, showKangshi } = this
      const { result, nyrsResult, kangshiResult, xlrPaipan, tiangangChart, xunwuChart } = this
      const charts = {
        minggong() {
          if (showSishi && nyrsResult) return topicWords(nyrsResult)
          if (showKangshi && kangshiResult) return threePlatesWords(kangshiResult)
          return result && palmWords(result)
        },
        xiaoliuren: () => xlrPaipan && sixRenWords(xlrPaipan),
        tiangang: () => tiangangChart && tiangangWords(tiangangChart),
        xunwu: () => xunwuChart && lostThingWords(xunwuChart),
      }
      const matter = this.matterInputs[activeTab]
      const facts = { sizhu, 事项: matter, 时间: `${currentDisplay} ${lunarDisplay}` }
      return withReadings({ ...facts, ...charts[activeTab]() }, '判断', '总论', '断语')
    },
    getAiPanData(): JsonRecord | null {
      const { activeTab, currentDisplay, lunarDisplay, sizhu } = this
      const charts = {
        minggong: () => this.lifeChart(),
        xiaoliuren: () => this.xlrPaipan && { ...this.xlrPaipan, palaces: this.xlrGongwei },
        // Whoever reads all twelve branches takes the wrong one.
        tiangang: () => this.tiangangChart && tiangangWords(this.tiangangChart),
        xunwu: () => this.xunwuChart && { ...this.xunwuChart, objectOptions: undefined },
      }
      const chart = charts[activeTab]()
      if (!chart) return null
      const method = palmTabs[activeTab]
      const entered = this.matterInputs[activeTab]
      return {
        // Until somebody types, the method's name stands there.
        typeName: '掐指速占',
        method,
        matter: entered === method ? '' : entered,
        dateStr: currentDisplay,
        currentDisplay,
        lunarDisplay,
        sizhu,
        chart,
      }
    },
  },
})
