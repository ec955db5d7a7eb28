import { defineComponent } from 'vue'
import type { BaziPairReadings, Passage } from '@contracts/bazi/assist'
import type { BaziPairTarget } from '@contracts/bazi/chart'
import { feedback } from '@/host/feedback'
import type { Relation } from '@contracts/relation'
import { birthClockOf } from '@/utils/dates/birth-clock'
import type { BornPerson } from '@/utils/people/birth'
import { ownRole } from '@/utils/people/people'
import { assistPanels } from './assist-panels'
import { birth } from './birth'
import { birthRecord } from './birth-record'
import { castOf, request } from './request'
import { relationBetween } from '@/utils/people/relation'
import { roleHint, togetherAs } from './roles'
import { genderNumber } from '@/utils/people/genders'

type Opponent = Pick<BornPerson, 'name' | 'gender' | 'role' | 'date'>

/** Compares the person with a second one, by life number or by star sign. */
export const comparison = defineComponent({
  mixins: [birth, birthRecord, request, assistPanels],
  data: () => ({
    showVsMemberPicker: false,
    /** The method that compares. */
    vsPickerTarget: 'lingshu' as BaziPairTarget,
    /** Whose readings these are: each method may compare with somebody else. */
    vsOpponents: { lingshu: null, xingzuo: null } as Record<BaziPairTarget, Opponent | null>,
    vsLingshuResult: null as BaziPairReadings['vsLingshuResult'],
    vsLingshuCompat: null as BaziPairReadings['vsLingshuCompat'],
    vsLingshuLovePhilosophy: '',
    vsXingzuoResult: null as BaziPairReadings['vsXingzuoResult'],
    vsXingzuoCompat: null as BaziPairReadings['vsXingzuoCompat'],
    vsXingzuoLovePhilosophy: '',
  }),
  computed: {
    /** The one beside the person in the method on screen. */
    vsOpponent(): Opponent | null {
      return this.vsOpponents[this.assistModule === 'xingzuo' ? 'xingzuo' : 'lingshu']
    },
    vsOpponentName(): string {
      return this.vsOpponent?.name || '对方'
    },
    vsOpponentRole(): string {
      const { role = '' } = this.vsOpponent ?? {}
      return role === ownRole ? '' : role
    },
    /** What the two are to each other; null where their roles don't tell. */
    vsRelation(): Relation | null {
      const [year, month, day] = birthClockOf(this.timestamp, this.birthClock)
      const own = { role: this.personRole, birth: { year, month, day } }
      const { role = '', date } = this.vsOpponent ?? {}
      return relationBetween(own, { role, birth: date ?? own.birth })
    },
    vsIsRomantic(): boolean {
      // Without a role nothing speaks against it.
      return this.vsRelation ? this.vsRelation === 'couple' : !this.vsOpponentRole
    },
    /** Beside a child nothing is said of love. */
    vsIsLoveTold(): boolean {
      const { assistModule, vsXingzuoLovePhilosophy, vsLingshuLovePhilosophy } = this
      return !!(assistModule === 'xingzuo' ? vsXingzuoLovePhilosophy : vsLingshuLovePhilosophy)
    },
    vsRoleHint(): string {
      return this.vsOpponent ? roleHint(this.vsOpponentRole, this.vsIsLoveTold, this.personRole) : ''
    },
    vsTogether(): Passage | null {
      const { assistModule, vsXingzuoCompat, vsLingshuCompat, vsRelation } = this
      const compatibility = assistModule === 'xingzuo' ? vsXingzuoCompat : vsLingshuCompat
      return vsRelation && compatibility
        ? togetherAs(vsRelation, compatibility.score, !this.vsIsLoveTold)
        : null
    },
  },
  watch: {
    // Another hour is another birth.
    timestamp() {
      this.exitVsMode('lingshu')
      this.exitVsMode('xingzuo')
    },
  },
  methods: {
    onVsClick(target: BaziPairTarget): void {
      this.vsPickerTarget = target
      this.showVsMemberPicker = true
    },
    onVsMemberSelected(member: Opponent): void {
      this.showVsMemberPicker = false
      void this.compareWith(member, this.vsPickerTarget)
    },
    async compareWith(member: Opponent, target: BaziPairTarget): Promise<void> {
      const { request } = castOf(this)
      const { date, gender } = member
      if (!date) return feedback.toast('对方缺少出生日期')
      if (!request) return
      const born = { birthYear: date.year, birthMonth: date.month, birthDay: date.day }
      const opponent = { ...born, gender: genderNumber(gender) }
      await this.askBazi('pair', {
        request: { ...request, action: 'pair' as const, target, opponent },
        show: (answer) => {
          this.vsOpponents[target] = member
          if (target === 'lingshu') {
            this.vsLingshuResult = answer.vsLingshuResult ?? null
            this.vsLingshuCompat = answer.vsLingshuCompat ?? null
            this.vsLingshuLovePhilosophy = answer.lovePhilosophy ?? ''
          } else {
            this.vsXingzuoResult = answer.vsXingzuoResult ?? null
            this.vsXingzuoCompat = answer.vsXingzuoCompat ?? null
            this.vsXingzuoLovePhilosophy = answer.lovePhilosophy ?? ''
          }
        },
        again: () => this.compareWith(member, target),
        failure: '配对加载失败，请重试',
      })
    },
    exitVsMode(target: BaziPairTarget): void {
      this.dropAnswers('pair')
      if (target === 'lingshu') this.vsLingshuResult = this.vsLingshuCompat = null
      else this.vsXingzuoResult = this.vsXingzuoCompat = null
      this.vsOpponents[target] = null
    },
  },
})
