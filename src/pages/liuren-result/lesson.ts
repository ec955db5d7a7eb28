import type { CastTime, MomentInfo } from '@contracts/calendar'
import {
  emptyLiurenView,
  readLiurenView,
  type LiurenViewAnswer,
  type LiurenViewRequest,
} from '@contracts/liuren'
import { defineComponent } from 'vue'
import { lateAnswers } from '@/mixins/late-answers'
import { privateState } from '@/mixins/private-state'
import { fetchViewWithFallback } from '@/services/charts/chart-views'
import { failureText } from '@/services/charts/failure-text'
import { addShichen } from '@/utils/dates/dates'
import { pause } from '@/utils/pause'
import { record } from './record'

const typingPauseMs = 300

/** The moment that the server was last asked about: the page's own changes only with the answer. */
const askedOf = privateState(() => ({ moment: null as CastTime | null }))

/** The lesson of the cast, member by member as the server answers it. The AI and share pages read them by these names. */
export const lesson = defineComponent({
  mixins: [record, lateAnswers],
  data: () => ({ ...emptyLiurenView(), dateStr: '', viewLoading: false, viewError: '' }),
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
      const isWanted = this.expectAnswer('lesson')
      askedOf(this).moment = moment
      this.viewLoading = true
      this.viewError = ''
      try {
        const answer = await fetchViewWithFallback({
          type: 'liuren-view',
          key: 'pp_cache_result_view_liuren-view',
          params: this.requestFor(moment),
          read: readLiurenView,
        })
        if (isWanted()) this.showLesson(moment, answer)
      } catch (error) {
        if (isWanted()) this.viewError = failureText(error, '加载失败，请联网后重试')
      } finally {
        if (isWanted()) this.viewLoading = false
      }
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
    showLesson(moment: CastTime, answer: LiurenViewAnswer): void {
      const isOther = !this.hasChart || !this.isAt(moment)
      // Nothing of an answer is changed in place, so Vue needn't watch its members.
      for (const member of Object.values(answer)) Object.freeze(member)
      Object.assign(this, answer, moment, { dateStr: answer.result.info.solar })
      if (isOther) this.keepLesson(answer.result)
    },
    /** So many double hours on or back. Quick taps add up. */
    stepBy(count: number): void {
      const from = (this.viewLoading && askedOf(this).moment) || this.moment
      void this.doPaipan(addShichen(from, count))
    },
    retryResultView(): void {
      const { moment } = askedOf(this)
      if (moment) void this.doPaipan(moment)
    },
    /** The reading speaks about the matter, so it follows once typing pauses. */
    async onMatterInput(matter: string): Promise<void> {
      this.keepMatter(matter)
      const isNewest = this.expectAnswer('matter')
      await pause(typingPauseMs)
      if (!isNewest()) return
      // A step that is under way goes on; one that failed isn't made by typing.
      if (this.viewLoading) this.retryResultView()
      else if (this.hasChart) void this.doPaipan(this.moment)
    },
  },
})
