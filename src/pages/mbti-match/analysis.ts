import type { JsonRecord } from '@contracts/read'
import type { MbtiGroup, MbtiMember, MbtiPair } from '@contracts/mbti'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { ownRecord } from '@/mixins/own-record'
import { failureText } from '@/services/charts/failure-text'
import { matchMbtiGroup, matchMbtiPair } from '@/services/methods/mbti'
import {
  getMbtiMatchRecords,
  mbtiMatchHistoryKey,
  membersTitle,
  saveMbtiMatchRecord,
  type MbtiMatchRecord,
} from '@/utils/methods/mbti-records'
import { isMbtiType } from '@/utils/methods/mbti-types'
import { makeMatchPerson, people, type MatchMode } from './people'

const shownRecords = 10

/** The outcome for the AI chat: a model may only lean on what it is told, and needs no names for it. */
function toldOf(pair: MbtiPair | null, group: MbtiGroup | null): JsonRecord {
  if (pair) {
    const { score, level, relation, scene, dims } = pair.report
    return {
      score,
      level,
      relation,
      scene,
      // The server puts others in the place of names.
      dims: dims.map(
        ({ label, a, b, title, plus, minus, sceneTip }) =>
          `${label} ${a}/${b}：${title}。${plus}${minus}${sceneTip}`,
      ),
    }
  }
  if (!group) return {}
  const { average, gaps, pairs } = group.report
  const called = (at: number) => `第 ${at + 1} 位 ${group.members[at]!.type}`
  return {
    average,
    gaps,
    pairs: pairs.map(
      ({ i, j, score, level, relation }) => `${called(i)} × ${called(j)}：${score}，${level}，${relation}`,
    ),
  }
}

/** What is said of these people, and what was said of others before. */
export const analysis = defineComponent({
  mixins: [people, ownRecord({ key: mbtiMatchHistoryKey, isOwn: () => false })],
  data: () => ({
    running: false,
    pair: null as MbtiPair | null,
    group: null as MbtiGroup | null,
    records: [] as MbtiMatchRecord[],
  }),
  computed: {
    members(): MbtiMember[] {
      const { pair, group } = this
      return pair ? [pair.a, pair.b] : (group?.members ?? [])
    },
    /** Somebody was changed since, of whom the report says nothing. */
    isOutdated(): boolean {
      const toldOf = this.members.map(({ name, role, type }) => [name, role, type].join('|'))
      const chosen = this.chosen.map(({ name, role, type }) => [name, role, type].join('|'))
      return toldOf.length > 0 && toldOf.join() !== chosen.join()
    },
    chosen(): MbtiMember[] {
      return this.people.map(({ name, role, type }, index) => ({
        name: name.trim() || this.labelOf(index),
        role: role.trim(),
        type,
      }))
    },
  },
  methods: {
    readRecords(): void {
      this.records = getMbtiMatchRecords().slice(0, shownRecords)
    },
    dropReport(): void {
      this.dropAnswers('analysis')
      Object.assign(this, { pair: null, group: null, running: false })
    },
    switchMode(mode: MatchMode): void {
      this.dropReport()
      this.setMode(mode)
    },
    async run(save = true): Promise<void> {
      const untyped = this.people.findIndex(({ type }) => !type)
      if (untyped >= 0) {
        feedback.toast(`请为「${this.labelOf(untyped)}」选择类型`)
        this.sheetIndex = untyped
        return
      }
      const members = this.chosen
      const isWanted = this.expectAnswer('analysis')
      this.running = true
      try {
        const [first, second] = members
        const answer =
          members.length > 2
            ? { pair: null, group: await matchMbtiGroup(members) }
            : { pair: await matchMbtiPair(first!, second!), group: null }
        if (!isWanted()) return
        Object.assign(this, answer)
        if (save) this.keep(members)
        await this.$nextTick()
        pages.scrollTo({ selector: '#report', smooth: true }, pages.of(this))
      } catch (error) {
        if (isWanted()) feedback.toast(failureText(error, '分析失败，请重试'))
      }
      if (isWanted()) this.running = false
    },
    keep(members: MbtiMember[]): void {
      // The chat belongs to the people before.
      this.takeRecord('')
      this.takeRecord(saveMbtiMatchRecord(members).id)
      this.readRecords()
    },
    /** False when the record doesn't say who was compared. */
    restore({ id, members }: MbtiMatchRecord): boolean {
      const known = Array.isArray(members) ? members.filter(({ type }) => isMbtiType(type)) : []
      if (known.length < 2) return false
      this.mode = known.length > 2 ? 'group' : 'two'
      this.people = known.map(({ name, role, type }) => makeMatchPerson({ name, role: role || '', type }))
      this.takeRecord('')
      this.takeRecord(id)
      void this.run(false)
      return true
    },
    getAiPanData(): JsonRecord {
      const members = this.members.map(({ name, role, type }) => ({ name, role, type }))
      return { title: membersTitle(members), members, ...toldOf(this.pair, this.group) }
    },
  },
})
