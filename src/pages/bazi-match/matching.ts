import { defineComponent } from 'vue'
import {
  readHehunResult,
  readMatchCompareResult,
  type BaziMatchPerson,
  type HehunResult,
  type MatchCompareResult,
} from '@contracts/bazi/match'
import { askedRelation, type Relation } from '@contracts/relation'
import { decodeQuery, type PageQuery } from '@/host/pages'
import { lateAnswers } from '@/mixins/late-answers'
import { privateState } from '@/mixins/private-state'
import { computeChart } from '@/services/charts/chart-compute'
import { computeApi } from '@/services/api/compute-api'
import { failureText } from '@/services/charts/failure-text'
import { readRecord } from '@/utils/json'
import { captureSession, isSessionCurrent } from '@/utils/storage/safe-storage'
import { matchTypeName, readMatchType, type MatchType } from './match-types'
import { genderNumber, readGender, type Gender } from '@/utils/people/genders'

const sessionOf = privateState(() => ({ ofMatch: captureSession() }))

/** Null for a link that was cut or changed. */
function readPerson(value: string | undefined): BaziMatchPerson | null {
  const person = readRecord(decodeQuery(value))
  return person?.yearGan ? (person as unknown as BaziMatchPerson) : null
}

/** Two births and what the server says of them together. */
export const matching = defineComponent({
  mixins: [lateAnswers],
  data: () => ({
    nameA: '甲方',
    nameB: '乙方',
    genderA: 'male' as Gender,
    genderB: 'female' as Gender,
    fullA: null as BaziMatchPerson | null,
    fullB: null as BaziMatchPerson | null,
    baziA: null as BaziMatchPerson | null,
    baziB: null as BaziMatchPerson | null,
    birthTimeA: '',
    birthTimeB: '',
    matchType: 'zonghe' as MatchType,
    /** What their roles tell. */
    relation: null as Relation | null,
    /** By the twelve classical rules. */
    oldResult: null as HehunResult | null,
    /** By the auxiliary methods. */
    newResult: null as MatchCompareResult['comparison'] | null,
    finalResult: null as MatchCompareResult['final'] | null,
    matchLoading: false,
    matchError: '',
  }),
  computed: {
    matchName(): string {
      const relation = this.oldResult?.relation ?? 'couple'
      // Whoever asked for any match may be a friend or a colleague.
      if (relation === 'work' && this.matchType === 'zonghe') return '合作'
      return relation === 'couple' || relation === 'work' ? matchTypeName(this.matchType) : '相处'
    },
  },
  onLoad(query: PageQuery) {
    this.baziA = this.fullA = readPerson(query.fullA ?? query.baziA)
    this.baziB = this.fullB = readPerson(query.fullB ?? query.baziB)
    this.nameA = this.fullA?.name || this.nameA
    this.nameB = this.fullB?.name || this.nameB
    this.genderA = readGender(query.genderA)
    this.genderB = readGender(query.genderB || 'female')
    this.birthTimeA = decodeQuery(query.birthTimeA)
    this.birthTimeB = decodeQuery(query.birthTimeB)
    this.matchType = readMatchType(query.matchType)
    this.relation = askedRelation(query)
    void this.doMatch()
  },
  onShow() {
    // Somebody else signed in while another page lay above.
    if (!isSessionCurrent(sessionOf(this).ofMatch)) void this.doMatch()
  },
  methods: {
    async doMatch(): Promise<void> {
      const isWanted = this.expectAnswer('match')
      sessionOf(this).ofMatch = captureSession()
      const { fullA, fullB, relation } = this
      const [genderA, genderB] = [genderNumber(this.genderA), genderNumber(this.genderB)]
      if (!fullA || !fullB) {
        this.matchError = '八字信息不完整，请返回重新填写'
        return
      }
      this.oldResult = this.newResult = this.finalResult = null
      this.matchError = ''
      this.matchLoading = true
      let failure = '服务器没有回应，请稍后再试'
      try {
        const rules = await computeApi.hehun({
          baziA: fullA,
          baziB: fullB,
          genderA,
          genderB,
          matchType: this.matchType,
          relation,
        })
        if (!isWanted()) return
        failure = '这次没有配成，请重试'
        this.oldResult = readHehunResult(rules)
        failure = '辅助论断没有算出来，请重试'
        const request = {
          action: 'compare' as const,
          fullA,
          fullB,
          genderA,
          genderB,
          matchType: this.matchType === 'zonghe' ? ('hunpei' as const) : this.matchType,
          oldScore: this.oldResult.totalScore,
          year: new Date().getFullYear(),
          relation,
        }
        const read = (answer: unknown) => {
          failure = '辅助论断没有算出来，请重试'
          return readMatchCompareResult(answer)
        }
        const { comparison, final } = await computeChart('match-compare', request, {
          silent: true,
          noCache: true,
          read,
        })
        if (!isWanted()) return
        this.newResult = comparison
        this.finalResult = final
      } catch (error) {
        if (isWanted()) this.matchError = failureText(error, failure)
      } finally {
        if (isWanted()) this.matchLoading = false
      }
    },
  },
})
