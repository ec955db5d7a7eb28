import type { JieyouCastRequest, JieyouZiweiOptions } from '@contracts/jieyou'
import { readProfile } from '@contracts/account/account'
import { defineComponent } from 'vue'
import { askFor } from '@/components/form/ask-for'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { failureText } from '@/services/charts/failure-text'
import { castQuestion } from '@/services/readings/jieyou'
import { useUserStore } from '@/stores/user'
import { hasLoginToken, redirectToLogin } from '@/utils/account/login-gate'
import { currentMinuteParts } from '@/utils/dates/dates'
import { deviceAhead } from '@/utils/dates/device-clock'
import { newFormKey } from '@/utils/random-text'
import { dropDraft, findDraft, keepDraft } from '@/utils/storage/form-drafts'
import { captureSession } from '@/utils/storage/safe-storage'
import { genderSign } from '@/utils/people/genders'

export const longestQuestion = 200
const shortestQuestion = 4

/** Most people ask for themselves. */
function ownGender(): '男' | '女' {
  const { userInfo } = useUserStore()
  return genderSign(userInfo && readProfile(userInfo).gender)
}

/** By which what was typed is found again after the phone has closed the app. */
export const questionDraft = 'jieyou-question'

type Typed = Pick<JieyouCastRequest, 'question' | 'gender' | 'ziweiOptions'>

const emptyForm = () => ({
  question: '',
  gender: ownGender(),
  ziweiOptions: { algorithm: 'default', dayDivide: 'forward' } as JieyouZiweiOptions,
  /** The same question, sent again after its answer got lost, is cast once. */
  formKey: newFormKey(),
})

/** The question and its cast. */
export const asking = defineComponent({
  data: () => ({ ...emptyForm(), showZiweiOptions: false, casting: false }),
  computed: {
    ownGender,
    typed(): Typed {
      return { question: this.question, gender: this.gender, ziweiOptions: { ...this.ziweiOptions } }
    },
  },
  watch: {
    /** The tab was open before he said so in his settings. */
    ownGender(gender: '男' | '女') {
      if (!this.question.trim()) this.gender = gender
    },
    typed(form: Typed) {
      this.formKey = newFormKey()
      const { account } = captureSession()
      if (form.question.trim()) keepDraft(questionDraft, account, { start: '', form })
      else dropDraft(questionDraft, account)
    },
  },
  onLoad() {
    this.findQuestion()
  },
  methods: {
    /** What this user has typed and not asked yet; an empty form otherwise. */
    findQuestion(): void {
      const draft = findDraft<Typed>(questionDraft, captureSession().account)
      Object.assign(this, emptyForm(), draft?.form, { showZiweiOptions: false })
    },
    async startCast(): Promise<void> {
      if (this.casting) return
      const question = this.question.trim()
      if (question.length < shortestQuestion) {
        askFor(this, '你的问题', '请把问题描述得具体一些（至少4个字）')
        return
      }
      // What was typed is still here when he comes back.
      if (!hasLoginToken()) return redirectToLogin('登录后即可起盘，写下的问题会保留', '/pages/jieyou/jieyou')
      this.casting = true
      feedback.showLoading({ title: '正在起六盘...', mask: true })
      const { gender, ziweiOptions, formKey } = this
      try {
        const zoneAhead = deviceAhead(currentMinuteParts())
        const asked = { question, gender, ziweiOptions: { ...ziweiOptions }, zoneAhead, formKey }
        const id = await castQuestion(asked)
        feedback.hideLoading()
        this.question = ''
        pages.open(`/pages/jieyou-result/jieyou-result?id=${id}&entry=cast`)
      } catch (error) {
        feedback.hideLoading()
        feedback.toast(failureText(error, '起盘失败，请稍后再试'))
      } finally {
        this.casting = false
      }
    },
  },
})
