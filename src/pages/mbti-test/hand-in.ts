import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { openerOf } from '@/mixins/for-one-account'
import { failureText } from '@/services/charts/failure-text'
import { scoreMbtiAnswers } from '@/services/methods/mbti'
import { syncMemberMbtiType, syncSelfMbtiType } from '@/stores/mbti-type'
import { clearMbtiDraft } from '@/utils/methods/mbti-drafts'
import { closeMbtiType, saveMbtiRecord, type MbtiTestRecord } from '@/utils/methods/mbti-records'
import { answering } from './answering'

async function keepTypeOf({ id, isSelf, memberId, mbtiType }: MbtiTestRecord): Promise<void> {
  try {
    if (isSelf) await syncSelfMbtiType(mbtiType)
    else if (memberId) {
      await syncMemberMbtiType(memberId, mbtiType)
      closeMbtiType(id)
    }
  } catch (error) {
    feedback.toast(failureText(error, '结果已保存在本机，稍后再同步到账号'))
  }
}

/** From the last answer to the report. */
export const handIn = defineComponent({
  mixins: [answering],
  data: () => ({ submitting: false }),
  methods: {
    async submit(): Promise<void> {
      if (this.submitting || !this.isComplete(0, this.total)) return
      const page = pages.of(this)
      this.submitting = true
      try {
        const score = await scoreMbtiAnswers(this.answers, this.version)
        const record = saveMbtiRecord(score, this.subject)
        const { id } = record
        // On a full device the answers are all that is left of the test.
        if (id !== undefined) clearMbtiDraft(this.subject, openerOf(this))
        void keepTypeOf(record)
        const query = id === undefined ? `type=${score.mbtiType}` : `recordId=${id}`
        // Whoever has gone back meanwhile reads something else by now.
        if (page && pages.isOnTop(page)) pages.replace(`/pages/mbti-result/mbti-result?${query}`)
        else feedback.toast('测试结果已存入测试记录')
      } catch (error) {
        feedback.toast(failureText(error, '提交失败，请重试'))
      }
      this.submitting = false
    },
  },
})
