import type { MinuteDate } from '@contracts/calendar'
import { defineComponent } from 'vue'
import { ownRecord } from '@/mixins/own-record'
import { privateState } from '@/mixins/private-state'
import { qimenHistoryKey, readPlateSettings, type QimenPlateSettings } from '@/utils/methods/qimen-cast'
import { dateText, formatDateTimeMinute, momentText } from '@/utils/dates/dates'
import { historyEntryOfKey } from '@/utils/records/history-registry'
import {
  getHistoryRecords,
  keepHistoryRecord,
  updateHistoryRecord,
  type HistoryRecord,
} from '@/utils/records/history-storage'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'
import { genderSign, genderTitle } from '@/utils/people/genders'

/** What the page shows, as far as it tells whose record it is. */
interface ShownCast extends QimenPlateSettings {
  moment: MinuteDate
  panMode: string
  customJu: string
  qiJu: string
}

const fullMoment = ({ year, month, day, hour, minute = 0 }: HistoryRecord) =>
  [year, month, day, hour, minute].map(Number).join()

/** A school has a list of its own, and finds the ju by itself. */
function isSamePlate(shown: ShownCast, record: HistoryRecord): boolean {
  if (!shown.panType) return true
  const stored = readPlateSettings({ ...record, schoolType: shown.schoolType })
  const names = ['panType', 'jiGong', 'anGan', 'feiGongMode'] as const
  return (
    names.every((name) => stored[name] === shown[name]) &&
    (shown.schoolType !== '' || (record.qiJu || 'zhirun') === shown.qiJu)
  )
}

/** By moment, pan mode and ju: a stored cast without a minute is one of the full hour. */
export const isRecordOf = (shown: ShownCast, record: HistoryRecord): boolean =>
  fullMoment(record) === fullMoment({ ...shown.moment }) &&
  (record.panMode || '时盘') === shown.panMode &&
  (record.customJu || '') === shown.customJu &&
  isSamePlate(shown, record)

/** Who asks what. */
interface Question {
  matter: string
  gender: '男' | '女'
  consultMode: string
}

const questionOf = ({ matter, name, gender, consultMode }: HistoryRecord): Question => ({
  // The records of births have a name in its place.
  matter: String(matter || name || ''),
  gender: genderSign(gender),
  consultMode: String(consultMode || '远测'),
})

const stepsOf = privateState(() => ({
  /** The record that each chart had which the page has shown. */
  records: new Map<string, string | number>(),
  /** That of the cast with which the page was opened. */
  firstRecord: undefined as string | number | undefined,
  /** The page's own question, while it shows a chart about which somebody else asked. */
  question: null as Question | null,
  session: captureSession(),
}))

/** In place of a record's id: the chart has none, and none is looked for. */
const noRecord = 'detached:'

/** What casts of one page have in common. */
const commonFields = [
  ...['type', 'typeName', 'panMode', 'panType', 'schoolType', 'jiGong', 'anGan', 'feiGongMode'],
  ...['birthYear', 'birthYearGanzhi', 'trueSolarInfo'],
]

/** What was asked, and the user's record of it. */
export const record = defineComponent({
  mixins: [
    ownRecord<ShownCast>({
      key: qimenHistoryKey,
      // A life plate may have been kept in the list of births.
      otherKeys: ['mingpanHistory', 'qimenChuantongHistory', 'maoshanQimenHistory', 'mingfaQimenHistory'],
      isOwn: isRecordOf,
    }),
  ],
  data: () => ({ matter: '', gender: '男' as Question['gender'], consultMode: '远测' }),
  methods: {
    onMatterInput(matter: string): void {
      this.matter = matter
      if (matter) this.recordShown()
      this.keepWords(matter, this.historyStorageKey === 'mingpanHistory' ? 'name' : 'matter')
    },
    recordShown(): void {
      if (this.historyRecordId === '' && !this.findOwnRecord()) this.recordStep()
    },
    /** Who asks something about an hour that he stepped to has cast it: else his words would have no place. */
    recordStep(): void {
      const { firstRecord, session } = stepsOf(this)
      if (!firstRecord || !isSessionCurrent(session)) return
      const list = historyEntryOfKey(this.historyStorageKey)?.key
      if (!list) return
      const casts = getHistoryRecords(list)
      const first = casts.find(({ id }) => String(id) === String(firstRecord))
      // The list of births keeps people, not questions.
      if (!first || list === 'mingpanHistory') return
      const { moment, customJu, qiJu, panType } = this as unknown as ShownCast
      const { matter, gender, consultMode } = this
      const kept = keepHistoryRecord(list, {
        ...Object.fromEntries(
          commonFields.filter((name) => name in first).map((name) => [name, first[name]]),
        ),
        id: Date.now(),
        ...moment,
        customJu,
        qiJu,
        matter,
        consultMode,
        gender: genderTitle(gender),
        dateStr: panType ? momentText(moment) : `${dateText(moment)} ${moment.hour}时`,
        createTime: formatDateTimeMinute(),
      })
      if (kept) this.takeRecord(kept.id)
    },
    /** By which the lists tell two casts of one day apart. Nobody knows it before the chart is drawn. */
    keepJu(ju: string): void {
      const own = this.findKnownRecord()
      if (!own || own.ju || !isSessionCurrent(stepsOf(this).session)) return
      updateHistoryRecord(this.historyStorageKey, ({ id }) => id === own.id, { ju })
    },
    /** The chart as it was cast. What was typed since stands in its record, not in the address. */
    findFirstRecord(id: string): void {
      stepsOf(this)
      if (id) this.takeRecord(id)
      const own = this.findOwnRecord()
      const asked = own ? questionOf(own).matter : ''
      // Another method brought this question here. Whoever was cast in the same minute asked something else.
      if (!id && asked && asked !== this.matter) this.takeRecord(noRecord)
      else if (own) this.matter = asked
    },
    /**
     * Another chart stands on the page. Where the user has a record of it, that one's question is shown and goes on;
     * everywhere else the question stays the one that the page was opened with.
     */
    changeRecord(from: string, to: string): void {
      const { matter, gender, consultMode, historyRecordId } = this
      const steps = stepsOf(this)
      steps.records.set(from, historyRecordId)
      steps.firstRecord ??= historyRecordId
      steps.question ??= { matter, gender, consultMode }
      this.leaveRecord()
      const shown = steps.records.get(to)
      if (shown && (this.historyRecordId === '' || shown === noRecord)) this.takeRecord(shown)
      const own = this.findKnownRecord()
      Object.assign(this, own ? questionOf(own) : steps.question)
      if (!own || String(own.id) === String(steps.firstRecord)) steps.question = null
    },
  },
})
