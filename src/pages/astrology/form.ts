import {
  astrologyChartTypes,
  type AstrologyAspectMode,
  type AstrologyChartRequest,
  type AstrologyChartType,
  type AstrologyCompareRequest,
  type AstrologyHouseSystem,
} from '@contracts/astrology'
import type { DayDate } from '@contracts/calendar'
import { pairsOf, relationOf, type Relation } from '@contracts/relation'
import { defineComponent } from 'vue'
import { feedback } from '@/host/feedback'
import { currentDateParts } from '@/utils/dates/dates'
import { findSite } from '@/services/people/member-place'
import { privateState } from '@/mixins/private-state'
import { relationsAmong } from '@/utils/people/relation'
import type { BornPerson, PickedPerson } from '@/utils/people/birth'
import { captureSession, isSessionCurrent, type SessionToken } from '@/utils/storage/safe-storage'
import {
  currentStarMoment,
  defaultAstrologyPlace,
  dayText,
  emptyBirth,
  hasPositions,
  hoursLater,
  isWholeMoment,
  momentInputOf,
  placeAt,
  starBirthOf,
  starMomentOf,
  timeText,
  type StarBirth,
  type StarMoment,
} from './births'

export interface Participant extends StarBirth {
  /** Never given again, also after he was removed. */
  id: number
  /** Who he is in the user's groups; 0 when his birth was typed. */
  memberId: number
}

/** What their roles tell; null for those of whom they don't. */
const toldAmong = (people: Participant[]): (Relation | null)[] =>
  relationsAmong(people.map(({ role, date }) => ({ role, birth: date ?? currentDateParts() })))

export const mostParticipants = 8

/** Whose fields stand open above the wheel. */
export type OpenLine = '' | 'birth' | 'target' | 'harmonic' | 'members'

/** As the user calls himself beside others. */
const ownName = '我'

const ownHouses: Partial<Record<AstrologyChartType, AstrologyHouseSystem>> = {
  vedic: 'whole-sign',
  dwad: 'equal',
  thirteenth: 'equal',
  harmonic: 'equal',
}

const exampleBirth = (): StarBirth => ({
  ...starMomentOf('1990-06-15', '12:00', defaultAstrologyPlace),
  name: ownName,
  role: '',
})

const freshForm = (now = currentStarMoment()) => ({
  chartType: 'natal' as AstrologyChartType,
  birth: exampleBirth(),
  /** Nobody has been entered yet: the birth is an invented one. */
  isExample: true,
  /** The second moment of the types that have one. */
  target: now,
  /** The same while nobody has chosen another one. */
  openedAt: now,
  /** Until somebody chooses where the second moment is, it is where the person was born. */
  isTargetPlaceChosen: false,
  /** So often has somebody moved the chart on by an hour. */
  steps: 0,
  harmonic: 9 as number | null,
  tertiaryMethod: 'synodic' as 'synodic' | 'sidereal',
  houseSystem: 'placidus' as AstrologyHouseSystem,
  aspectMode: 'extended' as AstrologyAspectMode,
  openLine: '' as OpenLine,
  compareMode: false,
  participants: [] as Participant[],
  /** Of those whose roles don't tell it; two say it of themselves, whatever their roles are. */
  chosenRelation: null as Relation | null,
  /** The one whose fields stand open. */
  openParticipant: 0,
  lastParticipant: 0,
})

type StarForm = ReturnType<typeof freshForm>

/** Typed births outlive the page, until the app closes. */
let left: { session: SessionToken; form: StarForm } | null = null

const ownerOf = privateState(() => ({ session: captureSession() }))

/** Whose births, and what is to be cast from them. */
export const starForm = defineComponent({
  data: () => freshForm(),
  computed: {
    hasTarget(): boolean {
      return astrologyChartTypes[this.chartType].hasTarget
    },
    /** Of the person in the form, when he was taken from a group. */
    pickedName(): string {
      return this.birth.name === ownName ? '' : this.birth.name
    },
    /** Some types know no other houses than their own. */
    hasOwnHouses(): boolean {
      return !this.compareMode && this.chartType in ownHouses
    },
    castHouseSystem(): AstrologyHouseSystem {
      return (this.hasOwnHouses && ownHouses[this.chartType]) || this.houseSystem
    },
    harmonicError(): string {
      const { harmonic } = this
      const isIn = harmonic !== null && Number.isInteger(harmonic) && harmonic >= 2 && harmonic <= 36
      return isIn ? '' : '泛音阶数需填写2–36之间的整数。'
    },
    birthsCompared(): DayDate[] {
      return this.participants.map(({ date }) => date ?? currentDateParts())
    },
    /** How each two stand to each other, in the order of `pairsOf`. */
    relations(): Relation[] {
      const { birthsCompared: births, chosenRelation: chosen } = this
      const areTwo = births.length === 2
      return toldAmong(this.participants).map((told, at) => {
        const [one, other] = pairsOf(births)[at]!
        const asked = areTwo ? (chosen ?? told) : (told ?? chosen ?? 'friend')
        return relationOf(asked, births[one]!, births[other]!, currentDateParts())
      })
    },
    /** What stands in the form for them; null while somebody's age isn't known, or nothing is left to ask. */
    shownRelation(): Relation | null {
      if (!this.participants.every(({ date }) => date)) return null
      if (this.participants.length === 2) return this.relations[0]!
      return toldAmong(this.participants).includes(null) ? (this.chosenRelation ?? 'friend') : null
    },
    /** Whether all is there that the chart needs. */
    isFormWhole(): boolean {
      if (this.compareMode) return this.participants.length > 1 && this.participants.every(isWholeMoment)
      return (
        (this.chartType === 'sky' || isWholeMoment(this.birth)) &&
        (!this.hasTarget || isWholeMoment(this.target)) &&
        (this.chartType !== 'harmonic' || !this.harmonicError)
      )
    },
  },
  onLoad() {
    ownerOf(this)
    if (left && isSessionCurrent(left.session)) {
      Object.assign(this, left.form)
      if (this.target === this.openedAt) this.openNow(this.target.site)
    }
    left = null
  },
  onShow() {
    if (isSessionCurrent(ownerOf(this).session)) return
    ownerOf(this).session = captureSession()
    Object.assign(this, freshForm())
  },
  onUnload() {
    const names = Object.keys(freshForm()) as (keyof StarForm)[]
    const form = Object.fromEntries(names.map((name) => [name, this[name]])) as unknown as StarForm
    left = { session: ownerOf(this).session, form }
  },
  methods: {
    buildAstrologyRequest(): AstrologyChartRequest | AstrologyCompareRequest {
      const { chartType, castHouseSystem, aspectMode } = this
      if (this.compareMode)
        return {
          chartType: 'synastry',
          participants: this.participants.map((person, at) => ({
            name: person.name.trim() || `成员${at + 1}`,
            input: momentInputOf(person, castHouseSystem),
          })),
          relations: this.relations,
          aspectMode,
        }
      // Nobody's birth goes along with the sky: the AI would take it for the chart's.
      const birth = chartType === 'sky' ? emptyBirth() : this.birth
      return {
        ...momentInputOf(birth, castHouseSystem),
        chartType,
        aspectMode,
        ...(this.hasTarget && { target: momentInputOf(this.target, castHouseSystem) }),
        ...(chartType === 'harmonic' && { harmonic: this.harmonic ?? 0 }),
        ...(chartType === 'tertiary' && { tertiaryMethod: this.tertiaryMethod }),
        ...(!birth.clock && birth.isNoonTaken && { isTimeAssumed: true }),
      }
    },
    onBirth(moment: StarMoment): void {
      // Another day is somebody else's, so the picked person's name goes. A corrected hour is still his.
      const { name: before, role, site } = this.birth
      const isSame = dayText(moment) === dayText(this.birth)
      const name = isSame || before === ownName ? before : ''
      // With another place alone it is still the invented birth.
      this.isExample &&= moment.site !== site && isSame && timeText(moment) === timeText(this.birth)
      this.setBirth({ ...moment, name, role: isSame ? role : '' })
    },
    setBirth(birth: StarBirth): void {
      this.birth = birth
      const { site } = birth
      if (this.isTargetPlaceChosen || !site || site === this.target.site) return
      if (this.target === this.openedAt) this.openNow(site)
      else this.target = { ...this.target, ...placeAt(site) }
    },
    /** Takes the present as the second moment. */
    openNow(site: StarMoment['site']): void {
      this.target = this.openedAt = currentStarMoment(site ?? undefined)
    },
    onTarget(target: StarMoment): void {
      this.isTargetPlaceChosen ||= target.site !== this.target.site
      this.target = target
    },
    setOptions(options: Partial<Pick<StarForm, 'harmonic' | 'tertiaryMethod' | 'houseSystem'>>): void {
      Object.assign(this, options)
    },
    setOpenLine(line: OpenLine): void {
      this.openLine = line
    },
    setRelation(relation: Relation | null): void {
      this.chosenRelation = relation
    },
    setOpenParticipant(id: number): void {
      this.openParticipant = id
      if (id) this.openLine = 'members'
    },
    async onMemberSelected(member: BornPerson): Promise<void> {
      const birth = starBirthOf(member)
      this.setBirth(birth)
      this.isExample = false
      this.setCompareMode(false)
      const site = await findSite(member)
      const isStillHis = this.birth.name === birth.name && dayText(this.birth) === dayText(birth)
      if (isStillHis && !this.birth.site) this.setBirth({ ...this.birth, site })
      if (!this.compareMode && !isWholeMoment(this.birth)) this.openLine = 'birth'
    },
    onChartType(type: AstrologyChartType): void {
      this.chartType = type
      this.setCompareMode(false)
    },
    /** Moves the second moment when there is one, else the birth. */
    stepAstrologyHour(hours: number, from?: StarMoment): void {
      const moment = from ?? (this.hasTarget ? this.target : this.birth)
      if (this.compareMode || !moment.date || !hasPositions(moment.date) || !timeText(moment)) return
      const moved = hoursLater(moment, hours)
      if (!moved) return feedback.toast('日期范围为1900–2100年。')
      this.steps += 1
      if (this.hasTarget) this.target = { ...this.target, ...moved }
      else this.birth = { ...this.birth, ...moved }
    },
    setCompareMode(on: boolean): void {
      this.compareMode = on
      this.openLine = ''
      if (!on) return
      if (!this.participants.length) {
        // The invented birth of the example is nobody's.
        this.addParticipant(this.isExample ? undefined : this.birth)
        this.addParticipant()
      }
      this.openFirstGap()
    },
    /** Whoever lacks something is asked for it; else all fields make room for the chart. */
    openFirstGap(): void {
      const open = this.participants.find((person) => !isWholeMoment(person))
      this.openParticipant = open?.id ?? 0
      this.openLine = this.isFormWhole ? '' : 'members'
    },
    addParticipant(birth: StarBirth = emptyBirth(), memberId = 0): void {
      if (this.participants.length >= mostParticipants)
        return feedback.toast('合盘最多支持8人，请先移除一位。')
      this.lastParticipant += 1
      this.participants = [...this.participants, { ...birth, memberId, id: this.lastParticipant }]
      this.openParticipant = this.lastParticipant
    },
    onParticipant(changed: Participant): void {
      this.participants = this.participants.map((person) => (person.id === changed.id ? changed : person))
    },
    async findPlacesOf(members: PickedPerson[]): Promise<void> {
      const found = await Promise.all(members.map(findSite))
      this.participants = this.participants.map((person) => {
        const at = members.findIndex(({ id }) => id === person.memberId)
        return person.site || at < 0 ? person : { ...person, site: found[at] }
      })
    },
    async fillParticipant(id: number, member: PickedPerson): Promise<void> {
      this.setRelation(null)
      this.onParticipant({ ...starBirthOf(member), id, memberId: member.id })
      await this.findPlacesOf([member])
      // Whoever is whole makes room for the next one.
      const filled = this.participants.find((person) => person.id === id)
      if (this.openParticipant !== id || !filled || !isWholeMoment(filled)) return
      this.openParticipant = this.participants.find((person) => !isWholeMoment(person))?.id ?? 0
    },
    /** Whoever was ticked in the groups takes the place of all before. */
    async importParticipants(members: PickedPerson[]): Promise<void> {
      // The form still has its own birth, and the groups have theirs.
      const lost = this.participants.filter(
        (person) => !person.memberId && person.date && dayText(person) !== dayText(this.birth),
      )
      const names = lost.map((person) => person.name.trim() || dayText(person)).join('、')
      const question = { title: '替换合盘成员', content: `${names}的出生资料会一并清除。` }
      if (lost.length && !(await feedback.modal(question)).confirm) return
      this.participants = []
      this.setRelation(null)
      for (const member of members) this.addParticipant(starBirthOf(member), member.id)
      await this.findPlacesOf(members)
      this.openFirstGap()
    },
    async removeParticipant(id: number): Promise<void> {
      const { name, date } = this.participants.find((person) => person.id === id)!
      // A birth may have been asked of somebody who isn't there any more.
      const question = { title: '移除此人', content: `${name || dayText({ date })}的出生资料会一并清除。` }
      if (date && !(await feedback.modal(question)).confirm) return
      this.participants = this.participants.filter((person) => person.id !== id)
    },
  },
})
