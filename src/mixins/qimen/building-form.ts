import type { QimenInputProjection } from '@contracts/qimen/input'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { lateAnswers } from '@/mixins/late-answers'
import { privateState } from '@/mixins/private-state'
import { qimenYears } from '@/mixins/qimen/years'
import { failureText } from '@/services/charts/failure-text'
import { requestQimenInputProjection } from '@/services/methods/qimen-input'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { storeResultParams } from '@/utils/charts/result-params'

const typingPauseMs = 180

const typingOf = privateState(() => ({ timer: undefined as ReturnType<typeof setTimeout> | undefined }))

/** 山向: a building by its facing and its year, with the ju that they have. */
export const buildingForm = defineComponent({
  mixins: [lateAnswers, qimenYears],
  data: () => ({
    /** Degrees of the facing, as typed. */
    sxDegree: null as number | null,
    sxDegreeError: '',
    /** In which it was built. */
    sxSelectedYear: 2010,
    sxProjection: null as QimenInputProjection | null,
    sxProjectionLoading: false,
    sxProjectionError: '',
  }),
  computed: {
    /** Null while there is nothing to ask. */
    sxBuilding(): { degree: number; year: number } | null {
      const { sxDegree: degree, sxSelectedYear: year } = this
      return degree !== null && degree >= 0 && degree <= 360 ? { degree, year } : null
    },
  },
  watch: {
    sxBuilding() {
      this.dropAnswers('mountain')
      Object.assign(this, { sxProjection: null, sxProjectionError: '', sxProjectionLoading: false })
      this.sxDegreeError = ''
      const typing = typingOf(this)
      clearTimeout(typing.timer)
      if (this.sxBuilding) typing.timer = setTimeout(this.projectMountain, typingPauseMs)
    },
  },
  onUnload() {
    clearTimeout(typingOf(this).timer)
  },
  methods: {
    onSxDegree(degree: number | null): void {
      this.sxDegree = degree
    },
    onSxYear(year: number): void {
      this.sxSelectedYear = year
    },
    /** Null without a building, after a failure, and when another one was typed meanwhile. */
    async projectMountain(): Promise<QimenInputProjection | null> {
      clearTimeout(typingOf(this).timer)
      if (!this.sxBuilding) return null
      if (this.sxProjection) return this.sxProjection
      const { degree, year } = this.sxBuilding
      const isWanted = this.expectAnswer('mountain')
      this.sxProjectionError = ''
      this.sxProjectionLoading = true
      try {
        const projection = await requestQimenInputProjection(degree, year)
        if (isWanted()) this.sxProjection = projection
      } catch (error) {
        if (isWanted()) this.sxProjectionError = failureText(error, '山向计算失败，请重试')
      }
      if (!isWanted()) return null
      this.sxProjectionLoading = false
      return this.sxProjection
    },
    /** True when its plate opens. `owners`: the pillars of their birth years. */
    async openMountain(
      matter: string,
      owners: { nanBirthGanzhi?: string; nvBirthGanzhi?: string } = {},
    ): Promise<boolean> {
      if (!this.sxBuilding) this.sxDegreeError = '请先输入朝向度数0～360°'
      const projection = await this.projectMountain()
      if (!projection) return false
      const paramsKey = storeResultParams('qimen_shanxiang_result_params', {
        ...projection.params,
        matter,
        ...owners,
      })
      pages.open(pageUrlWithQuery('qimen-shanxiang-result/qimen-shanxiang-result', { paramsKey }), {
        fail: () => feedback.toast('暂时无法打开，请稍后再试'),
      })
      return true
    },
  },
})
