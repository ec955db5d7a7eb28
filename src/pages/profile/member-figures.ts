import { readMemberInfo, readMemberStats, type MemberStats } from '@contracts/account/account'
import { asRecord, text } from '@contracts/read'
import { defineComponent } from 'vue'
import { askServer } from '@/services/api/ask-server'

/** What the signed-in user has: money, collected things, a post as lecturer. */
export const memberFigures = defineComponent({
  data: () => ({
    /** Null while it isn't known, as the balance: nobody may think that his money is gone. */
    stats: null as MemberStats | null,
    /** Yuan. */
    balance: null as number | null,
    isTeacher: false,
    /** "" while it isn't known. */
    teacherStatus: '',
  }),
  computed: {
    balanceStr(): string {
      return this.balance?.toFixed(2) ?? ''
    },
  },
  methods: {
    forgetFigures() {
      Object.assign(this, { stats: null, balance: null, isTeacher: false, teacherStatus: '' })
    },
    async loadStats() {
      this.stats = (await askServer('member', 'getStats', readMemberStats)) ?? this.stats
    },
    async loadMemberInfo() {
      const [member, status] = await Promise.all([
        askServer('member', 'getMemberInfo', readMemberInfo),
        askServer('community', 'getTeacherStatus', (answer) => text(asRecord(answer), 'status', '')),
      ])
      if (member) this.balance = member.balance
      if (status !== undefined) this.teacherStatus = status
      this.isTeacher = status === undefined ? (member?.isTeacher ?? this.isTeacher) : status === 'approved'
    },
  },
})
