import type { MbtiMember } from '@contracts/mbti'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { lateAnswers } from '@/mixins/late-answers'
import { fetchProfileMbtiType, syncMemberMbtiType, syncSelfMbtiType } from '@/stores/mbti-type'
import { reportBug } from '@/utils/app/crash-reporter'
import { getMbtiRecords, type MbtiTestRecord } from '@/utils/methods/mbti-records'
import { isMbtiType } from '@/utils/methods/mbti-types'
import type { PickedPerson } from '@/utils/people/birth'
import { ownRole } from '@/utils/people/people'

export interface MbtiMatchPerson extends MbtiMember {
  /** Tells the rows apart. */
  uid: number
  memberId: number | string | null
  /** A member without a type: whatever is chosen for him here is kept in his group. */
  isUntyped: boolean
  /** The user himself, as a member of his own groups. */
  isOwner: boolean
}

let made = 0

export const makeMatchPerson = (fields: Partial<MbtiMatchPerson> = {}): MbtiMatchPerson => ({
  uid: (made += 1),
  name: '',
  role: '',
  type: '',
  memberId: null,
  isUntyped: false,
  isOwner: false,
  ...fields,
})

export const mostPeople = 8

export type MatchMode = 'self' | 'two' | 'group'

/** The newest test of each person who has taken one. */
export function testedPeople(records: readonly MbtiTestRecord[]): MbtiTestRecord[] {
  const newest = new Map<string, MbtiTestRecord>()
  for (const record of records) {
    const person = record.isSelf ? 'self' : `${record.name}|${record.role || ''}`
    if (!newest.has(person)) newest.set(person, record)
  }
  return [...newest.values()].filter(({ mbtiType }) => isMbtiType(mbtiType))
}

/** A choice for a member who had no type is kept; one that is merely tried never covers a tested type. */
async function keepChosenType({ memberId, isOwner, isUntyped }: MbtiMatchPerson, type: string) {
  if (memberId === null || !isUntyped) return
  try {
    await (isOwner ? syncSelfMbtiType(type) : syncMemberMbtiType(memberId, type))
  } catch (error) {
    reportBug(error)
    // The comparison goes on with the type all the same.
  }
}

/** Who is compared, and from where their types come. */
export const people = defineComponent({
  mixins: [lateAnswers],
  data: () => ({
    mode: 'self' as MatchMode,
    people: [makeMatchPerson(), makeMatchPerson()],
    /** Those beyond two, while two are compared. */
    waiting: [] as MbtiMatchPerson[],
    /** "" while it isn't known. */
    selfType: '',
    /** The rows that the sheets serve, -1 when closed. */
    sheetIndex: -1,
    recordSheetIndex: -1,
    /** Stays when the picker closes: somebody who is added from there comes later. */
    pickerIndex: -1,
    showPicker: false,
  }),
  methods: {
    labelOf(index: number): string {
      return this.mode === 'self' ? ['我', 'TA'][index]! : `成员 ${index + 1}`
    },
    async loadSelfType(): Promise<string> {
      const tested = getMbtiRecords().find(({ isSelf }) => isSelf)?.mbtiType ?? ''
      this.selfType ||= (await fetchProfileMbtiType()) ?? tested
      return this.selfType
    },
    /** Gives the first row the user's type, or puts him there whoever it was, once his type is known. */
    async takeSelfFirst(isReplacing = false): Promise<void> {
      const isWanted = this.expectAnswer('self')
      const first = this.people[0]!
      const type = await this.loadSelfType()
      if (!type || !isWanted() || this.mode !== 'self' || first !== this.people[0]) return
      if (isReplacing) this.people[0] = makeMatchPerson({ name: '我', type })
      else if (!first.type) Object.assign(first, { type, name: first.name || '我' })
    },
    setMode(mode: MatchMode): void {
      this.mode = mode
      if (mode === 'group') {
        this.people.push(...this.waiting.splice(0))
        while (this.people.length < 3) this.addPerson()
      } else this.waiting.unshift(...this.people.splice(2))
      if (mode === 'self') void this.takeSelfFirst(true)
    },
    addPerson(): void {
      if (this.people.length < mostPeople) this.people.push(makeMatchPerson())
    },
    removePerson(index: number): void {
      this.people.splice(index, 1)
    },
    pickType(type: string): void {
      const person = this.people[this.sheetIndex]
      this.sheetIndex = -1
      if (!person) return
      person.type = type
      void keepChosenType(person, type)
    },
    async useSelf(index: number): Promise<void> {
      const { uid } = this.people[index]!
      const isWanted = this.expectAnswer('own type')
      const type = await this.loadSelfType()
      const at = this.people.findIndex((person) => person.uid === uid)
      if (at < 0 || !isWanted()) return
      if (type) {
        this.people[at] = makeMatchPerson({ name: '我', type })
        return
      }
      const { confirm } = await feedback.modal({
        title: '还没有你的类型',
        content: '先完成一次 93 题测试，结果会保存到你的账户。',
        confirmText: '去测试',
      })
      if (confirm) pages.open('/pages/mbti-test/mbti-test')
    },
    pickRecord({ isSelf, name, role, mbtiType, memberId }: MbtiTestRecord): void {
      const who = isSelf ? { name: '我', role: '' } : { name, role: role || '' }
      this.people[this.recordSheetIndex] = makeMatchPerson({
        ...who,
        type: mbtiType,
        memberId: memberId ?? null,
      })
      this.recordSheetIndex = -1
    },
    onMemberSelected({ id, name, role, mbtiType }: PickedPerson): void {
      const index = this.pickerIndex
      Object.assign(this, { pickerIndex: -1, showPicker: false })
      if (!this.people[index]) return
      const isOwner = role === ownRole
      const type = isMbtiType(mbtiType) ? mbtiType : ''
      this.people[index] = makeMatchPerson({
        ...(isOwner ? { name: '我', role: '' } : { name, role }),
        type,
        memberId: id,
        isUntyped: !type,
        isOwner,
      })
      if (type) return
      feedback.toast(`${name} 还没有类型，请选择或让 TA 测试`)
      this.sheetIndex = index
    },
  },
})
