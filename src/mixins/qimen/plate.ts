import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { pageFailureText } from '@/services/charts/failure-text'
import { fetchQimenPlate, type QimenBoardRequest, type QimenPlate } from '@/services/methods/qimen'
import { qimenJobRunnerMixin } from './jobs'

export interface PlateJob {
  request: QimenBoardRequest
  /** Takes over the plate; null while there is none. */
  show: (plate: QimenPlate | null) => void
  /** What the user hears when it fails. */
  failure: string
  variant?: string
}

const slowMs = 300

/** Builds the plates that stand beside a chart; `PlateCard` draws them, with `guishenFailures[id]` as `failed`. */
export const qimenPlateMixin = defineComponent({
  mixins: [qimenJobRunnerMixin],
  methods: {
    /** Of several calls with one id the newest counts. */
    buildPlate(id: string, { request, show, failure, variant }: PlateJob): Promise<unknown> {
      const key = JSON.stringify(request)
      return this.runGuishenJob(
        id,
        async (isCurrent, options) => {
          // A quick answer takes the former plate's place without a gap: pages step on below this one.
          const timer = setTimeout(() => isCurrent() && show(null), slowMs)
          try {
            const plate = await fetchQimenPlate(request, { ...options, loading: false, variant })
            if (isCurrent()) show(plate)
          } catch (error) {
            if (isCurrent()) {
              show(null)
              feedback.toast(pageFailureText(error, failure))
            }
            throw error
          } finally {
            clearTimeout(timer)
          }
        },
        { key: () => key, ownStatus: true },
      )
    },
  },
})
