import type { JieyouRecord } from '@contracts/jieyou'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { privateState } from '@/mixins/private-state'
import { failureText } from '@/services/charts/failure-text'
import { beginJieyouReading, fetchJieyouRecord, JieyouRefusal } from '@/services/readings/jieyou'
import { askForNewLogin } from '@/utils/account/login-gate'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'

const pollMs = 6000
const refreshMs = 3000
/** Six minutes: a model that takes longer has given up. */
const mostPolls = 60

interface Timers {
  poll?: ReturnType<typeof setInterval>
  refresh?: ReturnType<typeof setTimeout>
  session: ReturnType<typeof captureSession>
}

const timersOf = privateState((): Timers => ({ session: captureSession() }))

const unanswered = '服务器没有回应，请稍后再试'

/** Proxies answer 502 and 504 without a word that anybody understands. */
const sentenceOf = (error: unknown): string =>
  error instanceof JieyouRefusal && [-1, 502, 504].includes(error.code)
    ? unanswered
    : failureText(error, unanswered)

const hasReport = (record: JieyouRecord | null) => !!record?.aiResponse.trim()

/** The question's record, and the reading of its charts, which the server writes whether anybody waits for it or not. */
export const reading = defineComponent({
  data: () => ({
    recordId: 0,
    record: null as JieyouRecord | null,
    /** Opened from the list: nothing is begun that nobody asks for. */
    historyEntry: true,
    /** The one start that a visit makes by itself has been made. */
    hasBegun: false,
    loading: false,
    loadError: '',
    isMissing: false,
    /** A start or a retry is under way. */
    working: false,
    /** Why the last one didn't begin. */
    refusal: '',
    pageVisible: false,
    pollCount: 0,
  }),
  computed: {
    hasSavedReport(): boolean {
      return hasReport(this.record)
    },
    /** Somebody writes it right now. */
    analyzing(): boolean {
      return this.record?.status === 'analyzing' && !this.hasSavedReport && !this.record.canResume
    },
  },
  onLoad({ id, entry }) {
    this.recordId = Number(id) || 0
    this.historyEntry = entry !== 'cast'
    this.isMissing = !this.recordId
  },
  onShow() {
    this.pageVisible = true
    const timers = timersOf(this)
    if (!isSessionCurrent(timers.session)) {
      // Whoever comes next finds nothing of this question.
      Object.assign(this, { record: null, refusal: '', loading: false, working: false, historyEntry: true })
      timers.session = captureSession()
    }
    void this.loadRecord()
  },
  onHide() {
    this.pageVisible = false
    this.stopAnalyzingPoll()
  },
  onUnload() {
    this.pageVisible = false
    this.stopAnalyzingPoll()
  },
  methods: {
    /** `quiet`: nobody has asked, so a network that is away for a while isn't told again and again. */
    async loadRecord({ quiet = false } = {}): Promise<void> {
      if (!this.pageVisible || !this.recordId || this.loading) return
      this.loading = true
      this.loadError = ''
      const { session } = timersOf(this)
      try {
        const record = await fetchJieyouRecord(this.recordId)
        if (!this.pageVisible || !isSessionCurrent(session)) return
        this.record = record
        if (this.shouldBegin()) void this.triggerUnlock()
      } catch (error) {
        if (!this.pageVisible || !isSessionCurrent(session)) return
        this.isMissing = error instanceof JieyouRefusal && error.isMissing
        if (this.isMissing) this.record = null
        this.loadError = failureText(error, '加载失败')
        // What was there stays readable.
        if (this.record && !quiet) feedback.toast(this.loadError)
      } finally {
        this.loading = false
        this.syncAnalyzingPoll()
      }
    },
    /** Right after the cast, and once: a server that says no would else be asked again and again. */
    shouldBegin(): boolean {
      const { record, historyEntry, hasBegun, working } = this
      return !historyEntry && !hasBegun && !working && record?.status === 'pending' && !record.refusal
    },
    triggerUnlock(): Promise<void> {
      return this.begin('unlock')
    },
    doRetry(): Promise<void> {
      return this.begin('retry')
    },
    async begin(way: 'unlock' | 'retry'): Promise<void> {
      if (this.hasSavedReport || this.working || !this.pageVisible) return
      this.hasBegun = this.working = true
      this.refusal = ''
      const { session } = timersOf(this)
      try {
        const record = await beginJieyouReading(this.recordId, way)
        if (!isSessionCurrent(session)) return
        this.record = record
        if (record.status === 'success') feedback.toast({ title: '解析完成', icon: 'success' })
      } catch (error) {
        if (!isSessionCurrent(session)) return
        this.refusal = sentenceOf(error)
      } finally {
        this.working = false
        if (isSessionCurrent(session)) {
          // A request whose answer got lost may have begun the reading all the same.
          this.scheduleRecordRefresh()
          this.syncAnalyzingPoll()
        } else if (this.pageVisible) askForNewLogin(pages.of(this))
      }
    },
    syncAnalyzingPoll(): void {
      const timers = timersOf(this)
      if (!this.pageVisible || !this.analyzing) return this.stopAnalyzingPoll()
      if (timers.poll) return
      this.pollCount = 0
      timers.poll = setInterval(() => {
        this.pollCount += 1
        if (this.pollCount > mostPolls || !this.analyzing) this.stopAnalyzingPoll()
        else if (!this.working) void this.loadRecord({ quiet: true })
      }, pollMs)
    },
    scheduleRecordRefresh(): void {
      if (!this.pageVisible) return
      const timers = timersOf(this)
      clearTimeout(timers.refresh)
      timers.refresh = setTimeout(() => void this.loadRecord({ quiet: true }), refreshMs)
    },
    stopAnalyzingPoll(): void {
      const timers = timersOf(this)
      if (!this.pageVisible) clearTimeout(timers.refresh)
      clearInterval(timers.poll)
      timers.poll = undefined
    },
  },
})
