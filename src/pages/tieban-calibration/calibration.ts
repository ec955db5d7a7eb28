import type {
  TiebanCalibrationContext,
  TiebanCalibrationView,
  TiebanFamilyFacts,
  TiebanParent,
  TiebanParentOption,
  TiebanResultParams,
} from '@contracts/tieban'
import { defineComponent } from 'vue'
import type { PageQuery } from '@/host/pages'
import { lateAnswers } from '@/mixins/late-answers'
import { pageFailureText } from '@/services/charts/failure-text'
import { fetchTiebanGuide } from '@/services/methods/tieban'
import { tiebanParamsIn } from '@/utils/methods/tieban'

export type ParentName = 'father' | 'mother'

const isKe = (ke: number) => ke >= 1 && ke <= 8

/** Without what nobody has told. */
const told = (facts: TiebanFamilyFacts): TiebanFamilyFacts =>
  Object.fromEntries(Object.entries(facts).filter(([, fact]) => fact !== '' && fact !== undefined))

/** What is known of a birth and of the parents, and the 刻 that the server settles from it. */
export const calibration = defineComponent({
  mixins: [lateAnswers],
  data: () => ({
    rawParams: {} as TiebanResultParams,
    facts: {} as TiebanFamilyFacts,
    /** 1 to 8, 0 while none is chosen. */
    selectedKe: 0,
    selectedFen: 0,
    guide: null as TiebanCalibrationView | null,
    calibrationLoading: false,
    calibrationError: '',
  }),
  computed: {
    /** As the server settles it, 0 while that is open. */
    activeKe(): number {
      const { chosenKe, clockKe } = this.guide?.calibrationGuide.calibration ?? { chosenKe: 0, clockKe: 0 }
      return chosenKe || clockKe
    },
    familyFacts(): TiebanFamilyFacts | null {
      const facts = told({ ...this.guide?.calibrationGuide.selectedFamilyFacts, ...this.facts })
      return Object.keys(facts).length ? facts : null
    },
    context(): TiebanCalibrationContext {
      const { rawParams, facts, familyFacts, selectedKe, selectedFen } = this
      const { fatherZodiac, motherZodiac, fatherBranch, motherBranch } = facts
      const parent = (name: ParentName): TiebanParent => ({
        birthYear: facts[`${name}BirthYear`] ?? '',
        alive: facts[`${name}Alive`] ?? true,
      })
      return {
        rawParams: { ...rawParams, familyFacts, fatherZodiac, motherZodiac, fatherBranch, motherBranch },
        selectedKe,
        selectedFen,
        advancedFather: parent('father'),
        advancedMother: parent('mother'),
      }
    },
    /** For the chart, with the 刻 that was settled. */
    resultParams(): TiebanResultParams {
      const { rawParams, familyFacts, guide } = this
      const { chosenKe = 0 } = guide?.calibrationGuide.calibration ?? {}
      const ke = isKe(chosenKe) ? String(chosenKe) : rawParams.dingkeKeIndexOverride
      return { ...rawParams, dingkeKeIndexOverride: ke, familyFacts }
    },
  },
  methods: {
    /** False without a birth. */
    readQuery(query: PageQuery): boolean {
      const { familyFacts, ...params } = tiebanParamsIn(query)
      this.rawParams = params
      this.facts = familyFacts ?? {}
      return Boolean(params.birthTime)
    },
    /** The tables are for a chosen 刻, which the first answer proposes. */
    async startCalibration(): Promise<void> {
      await this.loadGuide()
      this.selectedKe = this.activeKe || 1
      await this.loadGuide()
    },
    async loadGuide(): Promise<void> {
      const isWanted = this.expectAnswer('guide')
      Object.assign(this, { calibrationLoading: true, calibrationError: '' })
      try {
        const guide = await fetchTiebanGuide(this.context)
        if (isWanted()) this.guide = guide
      } catch (error) {
        if (isWanted()) this.calibrationError = pageFailureText(error, '校时加载失败，请联网后重试')
      }
      if (isWanted()) this.calibrationLoading = false
    },
    chooseCell(ke: number, fen: number): void {
      Object.assign(this, { selectedKe: ke, selectedFen: fen })
      void this.loadGuide()
    },
    async chooseSign(parent: ParentName, { zodiac, branch }: TiebanParentOption): Promise<void> {
      this.facts = { ...this.facts, [`${parent}Zodiac`]: zodiac, [`${parent}Branch`]: branch }
      await this.loadGuide()
      // What was settled elsewhere for another sign no longer counts.
      this.rawParams = { ...this.rawParams, dingkeKeIndexOverride: '' }
    },
    /** A year that is still being typed is nobody's. */
    tellBirthYear(parent: ParentName, year: string): void {
      this.facts = { ...this.facts, [`${parent}BirthYear`]: year }
      if (!year || /^\d{4}$/.test(year)) void this.loadGuide()
    },
    tellAlive(parent: ParentName, isAlive: boolean): void {
      this.facts = { ...this.facts, [`${parent}Alive`]: isAlive }
      void this.loadGuide()
    },
  },
})
