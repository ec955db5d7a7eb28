import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { newFormKey } from '@/utils/random-text'
import { dropDraft, findDraft, keepDraft } from '@/utils/storage/form-drafts'
import { captureSession } from '@/utils/storage/safe-storage'
import { forEachAccount } from './for-one-account'
import { unsavedWork } from './unsaved-work'

/**
 * A form that nobody loses: it outlives other apps and a failed save, and the back key asks first. What the server says
 * meanwhile fills only the fields that weren't touched. `target` names the form on the phone.
 */
export const keptForm = <Form extends object>(target: string, emptyForm: () => Form) =>
  defineComponent({
    mixins: [forEachAccount, unsavedWork],
    data: () => ({
      form: emptyForm(),
      /** The form as it began, or was saved last. */
      startForm: JSON.stringify(emptyForm()),
      formAccount: captureSession().account,
      /** For a form that makes something on the server. */
      formKey: newFormKey(),
    }),
    watch: {
      form: {
        deep: true,
        handler(form: Form) {
          const { formAccount, startForm: start, formKey } = this
          if (this.hasUnsavedWork()) keepDraft(target, formAccount, { start, form, formKey })
          else dropDraft(target, formAccount)
        },
      },
    },
    onLoad() {
      this.restoreForm()
    },
    methods: {
      restoreForm() {
        const draft = findDraft<Form>(target, this.formAccount)
        if (!draft) return
        this.startForm = draft.start
        this.formKey = draft.formKey ?? this.formKey
        this.form = { ...emptyForm(), ...draft.form } as typeof this.form
        feedback.toast('已恢复上次未提交的内容')
      },
      /** What the account before has typed waits on the phone for its return. */
      onOtherAccount() {
        this.formAccount = captureSession().account
        this.beginForm(emptyForm())
        this.restoreForm()
      },
      hasUnsavedWork(): boolean {
        return JSON.stringify(this.form) !== this.startForm
      },
      onWorkGivenUp() {
        dropDraft(target, this.formAccount)
        this.beginForm(emptyForm())
      },
      beginForm(form: Form) {
        this.formKey = newFormKey()
        this.startForm = JSON.stringify(form)
        this.form = JSON.parse(this.startForm) as typeof this.form
      },
      fillForm(known: Form) {
        const before = JSON.parse(this.startForm) as Record<string, unknown>
        const touched = Object.entries(this.form as Form).filter(
          ([name, value]) => JSON.stringify(value) !== JSON.stringify(before[name]),
        )
        this.startForm = JSON.stringify(known)
        this.form = { ...JSON.parse(this.startForm), ...Object.fromEntries(touched) } as typeof this.form
      },
    },
  })
