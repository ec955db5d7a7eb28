import { readWuyunCurrent, type WuyunCurrent, type WuyunQiStep, type WuyunReading } from '@contracts/wuyun'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { lateAnswers } from '@/mixins/late-answers'
import { computeChart } from '@/services/charts/chart-compute'
import { pageFailureText } from '@/services/charts/failure-text'
import { currentDateParts } from '@/utils/dates/dates'

/** The movements and qi of today. */
export const currentQi = defineComponent({
  mixins: [lateAnswers],
  data: () => ({
    /** Null until the answer is there. */
    currentAnalysis: null as WuyunCurrent['analysis'] | null,
    currentGanzhi: '',
    currentFortune: '',
    currentCelestial: '',
    currentTerrestrial: '',
    currentRelations: [] as string[],
    curFortuneStep: '',
    curQiStep: '',
    curHostFortune: '',
    curGuestFortune: '',
    curHostQi: '',
    curGuestQi: '',
    curOverlay: '',
    overlayClass: '' as '' | 'good' | 'bad',
    enhanced: null as WuyunReading | null,
    qiStepTable: [] as WuyunQiStep[],
    hasCurrentFailed: false,
  }),
  methods: {
    async calcCurrentWuyun(): Promise<void> {
      const isWanted = this.expectAnswer('current')
      this.hasCurrentFailed = false
      const { year, month, day } = currentDateParts()
      try {
        const answer = await computeChart(
          'wuyun',
          { action: 'current', year, month, day },
          { read: readWuyunCurrent },
        )
        if (isWanted()) this.showCurrent(answer)
      } catch (error) {
        if (!isWanted()) return
        this.hasCurrentFailed = true
        feedback.toast(pageFailureText(error, '运气推算失败，请检查网络'))
      }
    },
    showCurrent({ analysis, fortuneStepName, qiStepName, enhanced, qiStepTable }: WuyunCurrent): void {
      const { relation = '', isGood = true } = analysis.currentOverlay ?? {}
      Object.assign(this, {
        currentAnalysis: analysis,
        currentGanzhi: analysis.ganzhi,
        currentFortune: analysis.fortune.text,
        currentCelestial: analysis.climatic.celestial.name,
        currentTerrestrial: analysis.climatic.terrestrial.name,
        currentRelations: analysis.relation.relations,
        curFortuneStep: fortuneStepName,
        curQiStep: qiStepName,
        curHostFortune: analysis.currentHostFortune.element,
        curGuestFortune: analysis.currentGuestFortune.text,
        curHostQi: analysis.currentHostQi.name,
        curGuestQi: analysis.currentGuestQi.name,
        curOverlay: relation,
        overlayClass: isGood ? 'good' : 'bad',
        enhanced,
        qiStepTable,
      })
    },
  },
})
