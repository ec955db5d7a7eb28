import type { CastTime, MomentInfo } from '@contracts/calendar'
import { emptyLiurenView, readLiurenView, type LiurenViewRequest } from '@contracts/liuren'
import { defineComponent } from 'vue'
import { matterAnswer } from '@/mixins/matter-answer'
import { privateState } from '@/mixins/private-state'
import { fetchViewWithFallback } from '@/services/charts/chart-views'
import { addShichen } from '@/utils/dates/dates'
import { record } from './record'

/** The hour that is wanted, where it isn't on the page yet, and the one that failed. */
const stepOf = privateState(() => ({ wanted: null as CastTime | null, failed: null as CastTime | null }))

const emptyLesson = () => ({ ...emptyLiurenView(), dateStr: '' })

/** The lesson of the cast, member by member as the server answers it. The AI and share pages read them by these names. */
export const lesson = defineComponent({
  mixins: [
    record,
    matterAnswer(emptyLesson, 'answer', 'jieShuo', 'shixiangList', 'duanKeAnalysis', 'duanyuMatch'),
  ],
  computed: {
    hasChart(): boolean {
      return this.sizhu.dayGan !== ''
    },
    /** For the table at the head of the page. */
    momentInfo(): MomentInfo {
      const { sizhu, result, lunarDate, jieqiInfo, kongWang, maXingDisplay } = this
      return {
        dateDisplay: `${result.info.solar} ${lunarDate}${result.info.zhanShi}时`,
        sizhu: {
          year: sizhu.yearGan + sizhu.yearZhi,
          month: sizhu.monthGan + sizhu.monthZhi,
          day: sizhu.dayGan + sizhu.dayZhi,
          hour: sizhu.hourGan + sizhu.hourZhi,
        },
        jieqiRangeDisplay: jieqiInfo,
        yuejiang: result.info.yueJiang,
        kongWang,
        maXing: maXingDisplay,
      }
    },
  },
  methods: {
    /** What is on the page stays there until the answer comes, and when none does. */
    async doPaipan(moment: CastTime): Promise<void> {
      const step = stepOf(this)
      Object.assign(step, { wanted: moment, failed: null })
      const isOther = !this.hasChart || !this.isAt(moment)
      const isTaken = await this.ask(async () => {
        const answer = await fetchViewWithFallback({
          type: 'liuren-view',
          key: 'pp_cache_result_view_liuren-view',
          params: this.requestFor(moment),
          read: readLiurenView,
        })
        // Nothing of an answer is changed in place, so Vue needn't watch its members.
        for (const member of Object.values(answer)) Object.freeze(member)
        // Together, or one drawing would have the new lesson under the old hour.
        return { ...answer, ...moment, dateStr: answer.result.info.solar }
      })
      if (step.wanted !== moment || (!isTaken && !this.askError)) return
      Object.assign(step, { wanted: null, failed: isTaken ? null : moment })
      if (isTaken && isOther) this.keepLesson(this.result)
    },
    requestFor(moment: CastTime): LiurenViewRequest {
      const { year, month, day, hour, minute, sunAhead } = moment
      const { panMode, gender, birthYear, matter } = this
      const { guishenType, huanJiangType, guirenQiufa, shehaiType } = this
      const options = { guishenType, huanJiangType, guirenQiufa, shehaiType }
      return {
        date: [year, month, day, hour, minute],
        sunAhead,
        panMode,
        gender,
        matter,
        birthYear,
        options,
      }
    },
    /** So many double hours on or back. Quick taps add up. */
    stepBy(count: number): void {
      void this.doPaipan(addShichen(stepOf(this).wanted ?? this.moment, count))
    },
    retryResultView(): void {
      void this.doPaipan(stepOf(this).failed ?? this.moment)
    },
    /** The reading speaks about the matter, so it follows once typing pauses. */
    async onMatterInput(matter: string): Promise<void> {
      this.keepMatter(matter)
      // A step that is under way goes on, also one that is tapped meanwhile; one that failed isn't made by typing.
      if (await this.questionSettles()) void this.doPaipan(stepOf(this).wanted ?? this.moment)
    },
  },
})
