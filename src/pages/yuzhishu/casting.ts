import {
  coinsInRound,
  type YuzhishuCast,
  type YuzhishuReading,
  type YuzhishuTossAnswer,
  type YuzhishuTossRequest,
} from '@contracts/yuzhishu'
import { defineComponent } from 'vue'
import { castRecords, type CastRecord } from '@/mixins/cast-records'
import { lateAnswers } from '@/mixins/late-answers'
import { privateState } from '@/mixins/private-state'
import { failureText } from '@/services/charts/failure-text'
import { fetchYuzhishuReading, tossYuzhishu } from '@/services/methods/yuzhishu'
import { clockText, currentMinuteParts, isoDate } from '@/utils/dates/dates'
import { copyJson } from '@/utils/json'
import { yuzhishuHistoryKey } from '@/utils/methods/yuzhishu'
import { pause } from '@/utils/pause'
import { randomText } from '@/utils/random-text'
import type { HistoryRecord } from '@/utils/records/history-storage'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'
import { aheadToKeep, onDeviceClock } from '@/utils/dates/cast-time'

/** So long the coins turn before they lie. */
const spinMs = 1100

const newSeed = () => `KQ-${Date.now().toString(36)}-${randomText(10)}`

const sessionOf = privateState(() => ({ session: captureSession() }))

/** What belongs to one cast. The next one begins with all of it anew. */
const noCast = () => ({
  activeRound: 1,
  /** Where the user laid the red coin himself, by round. */
  manualPositions: [null, null, null] as (number | null)[],
  /** What fell, by round. */
  randomRounds: [] as YuzhishuTossAnswer[],
  /** The round that is being tossed. It stays after a failure, since another seed would be another answer. */
  pendingToss: null as YuzhishuTossRequest | null,
  /** The cast as it is kept, once it has been read: for when its page didn't open. */
  record: null as CastRecord | null,
  errorMessage: '',
})

/** Three rounds, tossed or laid by hand; then the reading, which is kept and opened. */
export const casting = defineComponent({
  mixins: [castRecords(yuzhishuHistoryKey), lateAnswers],
  data: () => ({
    matter: '',
    mode: 'random' as 'random' | 'manual',
    ...noCast(),
    busyKind: '' as '' | 'toss' | 'read',
  }),
  computed: {
    numbers(): (number | null)[] {
      return this.mode === 'manual'
        ? this.manualPositions
        : [0, 1, 2].map((at) => this.randomRounds[at]?.number ?? null)
    },
    /** Null until all three rounds have their number. */
    cast(): YuzhishuCast | null {
      const [first, second, line] = this.numbers
      return first && second && line ? { first, second, line } : null
    },
    question(): string {
      return JSON.stringify([this.mode, this.numbers, this.matter.trim()])
    },
  },
  watch: {
    question() {
      this.record = null
    },
  },
  onShow() {
    const own = sessionOf(this)
    if (!isSessionCurrent(own.session)) {
      own.session = captureSession()
      this.matter = ''
      this.clearInputs()
    }
    // The reading has been seen. Another question is another cast.
    if (this.record) this.clearInputs()
  },
  onHide() {
    this.cancelWork()
  },
  methods: {
    clearInputs(): void {
      Object.assign(this, noCast())
    },
    cancelWork(): void {
      this.dropAnswers('cast')
      this.busyKind = ''
    },
    setMode(mode: 'random' | 'manual'): void {
      if (this.busyKind || mode === this.mode) return
      Object.assign(this, { mode, activeRound: 1, errorMessage: '' })
    },
    selectRound(round: number): void {
      if (!this.busyKind) this.activeRound = round
    },
    selectManualPosition(number: number): void {
      if (this.busyKind || this.mode !== 'manual' || number > coinsInRound(this.activeRound)) return
      this.manualPositions = this.manualPositions.with(this.activeRound - 1, number)
      this.errorMessage = ''
    },
    primaryAction(): void {
      if (this.busyKind) return
      void (this.cast ? this.readCast(this.cast) : this.shakeRound())
    },
    async shakeRound(): Promise<void> {
      const round = this.randomRounds.length + 1
      if (this.mode !== 'random' || round > 3) return
      if (this.pendingToss?.round !== round) this.pendingToss = { action: 'toss', round, seed: newSeed() }
      this.activeRound = round
      await this.work('toss', '摇卦未完成，请重试本轮。', async (isWanted) => {
        const [toss] = await Promise.all([tossYuzhishu(copyJson(this.pendingToss!)), pause(spinMs)])
        if (!isWanted()) return
        this.randomRounds = [...this.randomRounds, toss]
        this.pendingToss = null
      })
    },
    async readCast(cast: YuzhishuCast): Promise<void> {
      await this.work('read', '排卦失败，请重试。', async (isWanted) => {
        if (!this.record) {
          const reading = await fetchYuzhishuReading({ ...cast, method: this.mode })
          if (!isWanted()) return
          this.record = this.keepRecord(yuzhishuHistoryKey, this.recordOf(reading))
        }
        this.openRecord(this.record)
      })
    },
    /** One thing at a time. What comes after the page was left, or for somebody else, is dropped. */
    async work(
      kind: 'toss' | 'read',
      otherwise: string,
      task: (isWanted: () => boolean) => Promise<void>,
    ): Promise<void> {
      const isNewest = this.expectAnswer('cast')
      const { session } = sessionOf(this)
      Object.assign(this, { busyKind: kind, errorMessage: '' })
      try {
        await task(() => isNewest() && isSessionCurrent(session))
      } catch (error) {
        if (isNewest()) this.errorMessage = failureText(error, otherwise)
      }
      if (!isNewest()) return
      this.busyKind = ''
      if (isSessionCurrent(session)) return
      this.clearInputs()
      this.errorMessage = '账号已切换，请返回重新起卦。'
    },
    recordOf({ cast, entry, hexagram, source }: YuzhishuReading): HistoryRecord {
      const now = currentMinuteParts()
      const [castDate, castTime] = [isoDate(now), clockText(now)]
      return {
        id: Date.now(),
        type: 'yuzhishu',
        matter: this.matter.trim(),
        ...cast,
        method: this.mode,
        title: entry.title,
        entryIndex: entry.index,
        hexagramIndex: hexagram.index,
        castDate,
        castTime,
        ...aheadToKeep(onDeviceClock(now)),
        dateStr: `${castDate} ${castTime}`,
        createTime: new Date().toISOString(),
        rounds: this.mode === 'random' ? copyJson(this.randomRounds) : [],
        sourceHash: source.sha256,
      }
    },
  },
})
