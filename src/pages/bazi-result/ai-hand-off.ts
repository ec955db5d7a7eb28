import { defineComponent } from 'vue'
import type { LunduanV3Result } from '@contracts/bazi/lunduan'
import type { JsonRecord } from '@contracts/read'
import { buildLunduanInput } from '@/utils/methods/lunduan-input'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { birthRecord } from './birth-record'
import { pillarsOf } from './pillars'
import { judgement } from './judgement'
import { request } from './request'
import { genderSign } from '@/utils/people/genders'

/** The verdicts without the many sayings that follow from them. */
function shortReading({ summary, currentYunLine, judgement, dayun, liunian }: LunduanV3Result): JsonRecord {
  return {
    summary,
    currentYunLine,
    judgement,
    daYun: dayun.map(({ pillar, startYear, endYear, grade }) => `${startYear}-${endYear} ${pillar} ${grade}`),
    liuNian: liunian.map(({ year, pillar, grade, focus }) => `${year} ${pillar} ${grade} ${focus}`.trim()),
  }
}

/** The AI page lies above this one: it takes the chart from here, and brings the chat back after each answer. */
export const aiHandOff = defineComponent({
  mixins: [birthRecord, request, judgement],
  methods: {
    openAiChat(panType: 'bazi' | 'bazi-mingli'): void {
      openAiChat(panType)
    },
    getAiPanData(panType: 'bazi' | 'bazi-mingli' = 'bazi'): JsonRecord | null {
      if (!this.hasChart) return null
      const { name, birthTime, castNote, timestamp, basic } = this
      const gender = genderSign(this.gender)
      const person = { name, gender, birthTime, castNote, timestamp, sizhu: pillarsOf(basic) }
      const input = buildLunduanInput({ ...this.$data, nowYear: this.currentYear })
      // Questions that begin with “when” are answered by these.
      const daYunList = input?.daYun.map(({ pillar, startYear, endYear, startAge }) => ({
        ganZhi: pillar,
        startYear,
        endYear,
        startAge,
      }))
      if (panType === 'bazi-mingli')
        return {
          type: panType,
          typeName: '命理论断',
          ...person,
          daYunList,
          lunduan: this.frameReading && shortReading(this.frameReading),
        }
      const { shiShen, hiddenGan, naYin, changSheng, kongWang, shenSha, specialPillars } = this
      const { currentDayun, currentLiunian, currentLiuyue } = this
      const { fendinging, jiuxingResult, chuangongResult, gongduResult } = this
      return {
        type: panType,
        typeName: '八字',
        ...person,
        dayGan: basic.dayGan,
        shiShen,
        hiddenGan,
        naYin,
        changSheng,
        kongWang,
        shenSha,
        specialPillars,
        currentDayun,
        currentLiunian,
        currentLiuyue,
        daYunList,
        fendinging,
        jiuxingResult,
        chuangongResult,
        gongduResult,
      }
    },
  },
})
