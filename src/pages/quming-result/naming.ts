import {
  readNamingPage,
  type NamingBasic,
  type NamingPageAnswer,
  type NamingPageRequest,
  type NamingPerson,
} from '@contracts/naming/proposals'
import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { decodeQuery, pages, type PageQuery } from '@/host/pages'
import { calendarRequestMixin } from '@/mixins/calendar-request'
import { lateAnswers } from '@/mixins/late-answers'
import { ownRecord } from '@/mixins/own-record'
import { computeChart } from '@/services/charts/chart-compute'
import { pillarsOfCast } from '@/services/dates/calendar'
import { reportBug } from '@/utils/app/crash-reporter'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { parseTimestamp } from '@/utils/charts/route-params'
import { birthClockOf, birthClockText, sunAheadIn } from '@/utils/dates/birth-clock'
import { castTimeOf } from '@/utils/dates/cast-time'
import { basicOf, categoryTitleOf, isBabyCategory } from '@/utils/methods/naming'
import { genderNumber, genderSign, readGender, type Gender } from '@/utils/people/genders'

/** What was asked for, as the page's address tells it. */
interface NamingQuery {
  timestamp: number
  birthClock: string
  /** See `CastTime`. */
  sunAhead: number
  gender: Gender
  surname: string
  category: string
  customerName: string
  /** Of the birth, as it was entered. */
  birthTimeStr: string
  industry: string
  brandTone: string
  originalName: string
  stageNameStyle: string
}

/** Null without a birth: all names depend on it. */
export function readNamingQuery(query: PageQuery): NamingQuery | null {
  const timestamp = parseTimestamp(query.timestamp)
  if (timestamp === null) return null
  return {
    timestamp,
    birthClock: birthClockText(birthClockOf(timestamp, decodeQuery(query.birthClock))),
    sunAhead: sunAheadIn(query),
    gender: readGender(query.gender),
    surname: decodeQuery(query.surname),
    category: query.category || 'baby-boy',
    customerName: decodeQuery(query.name) || decodeQuery(query.surname) || '未知',
    birthTimeStr: decodeQuery(query.birthTime),
    industry: decodeQuery(query.industry),
    brandTone: decodeQuery(query.brandTone) || '大气',
    originalName: decodeQuery(query.originalName),
    stageNameStyle: query.stageNameStyle ?? '',
  }
}

const noAnswer: NamingPageAnswer = {
  nameList: [],
  poetryList: [],
  shengxiao: '',
  xiyongResult: null,
  zodiacRules: null,
  zodiacProfile: null,
  liuhaiGejue: [],
}

const pillarNames = { year: '年柱', month: '月柱', day: '日柱', hour: '时柱' }

/** The birth, its pillars, and the names that the server proposes for it. */
export const naming = defineComponent({
  mixins: [
    calendarRequestMixin,
    lateAnswers,
    ownRecord<NamingQuery>({
      key: 'qumingHistory',
      isOwn: (page, { timestamp, surname, category, gender }) =>
        Number(timestamp) === page.timestamp &&
        surname === page.surname &&
        category === page.category &&
        readGender(gender) === page.gender,
    }),
  ],
  data: () => ({
    ...readNamingQuery({ timestamp: '0' })!,
    ...noAnswer,
    sizhuList: [] as { label: string; gan: string; zhi: string }[],
    basic: null as NamingBasic | null,
    loading: true,
    loadError: false,
  }),
  computed: {
    isBaby(): boolean {
      return isBabyCategory(this.category)
    },
    categoryLabel(): string {
      return categoryTitleOf(this.category)
    },
    /** Null until the pillars are known. */
    person(): NamingPerson | null {
      const { surname, basic, gender } = this
      return basic && { surname, basic, gender: genderNumber(gender), yearZhi: basic.yearZhi }
    },
  },
  methods: {
    async loadNames(): Promise<void> {
      await this.calendarTask('calculateBazi', async (wait) => {
        const clock = birthClockOf(this.timestamp, this.birthClock)
        const pillars = await wait(pillarsOfCast(castTimeOf(clock, this.sunAhead)))
        this.sizhuList = Object.entries(pillarNames).map(([name, label]) => {
          const [gan = '', zhi = ''] = pillars[name as keyof typeof pillarNames]
          return { label, gan, zhi }
        })
        this.basic = basicOf(pillars)
        // Part of the task: whoever tries again wants the names too.
        void this.generate()
      })
    },
    async generate(): Promise<void> {
      if (!this.person) return
      const isWanted = this.expectAnswer('names')
      this.loading = true
      this.loadError = false
      const { category, industry, brandTone, originalName, stageNameStyle } = this
      const request: NamingPageRequest = {
        action: 'page',
        ...this.person,
        category,
        industry,
        brandTone,
        originalName,
        stageNameStyle,
        count: 50,
      }
      try {
        const answer = await computeChart('naming', request, { loading: false, read: readNamingPage })
        if (isWanted()) Object.assign(this, answer)
      } catch (error) {
        reportBug(error)
        if (isWanted()) this.loadError = true
      }
      if (isWanted()) this.loading = false
    },
    /** The name as it is called: babies' proposals lack the surname. */
    wholeName(name: string): string {
      return this.isBaby ? this.surname + name : name
    },
    openAnalysis(name: string): void {
      const { timestamp, birthClock, sunAhead, gender } = this
      pages.open(
        pageUrlWithQuery('name-analysis/name-analysis', {
          name,
          timestamp,
          birthClock,
          sunAhead: sunAhead || undefined,
          gender,
        }),
      )
    },
    getAiPanData(): JsonRecord {
      const { customerName, surname, birthTimeStr, sizhuList, shengxiao, xiyongResult, industry, brandTone } =
        this
      return {
        type: 'quming',
        typeName: this.categoryLabel,
        customerName,
        surname,
        birthTime: birthTimeStr,
        matter: `${surname}${this.categoryLabel}`,
        gender: genderSign(this.gender),
        sizhu: sizhuList.map(({ gan, zhi }) => gan + zhi).join(' '),
        shengxiao,
        xiyongResult,
        ...(this.isBaby ? {} : { industry, brandTone, originalName: this.originalName }),
        names: this.nameList
          .slice(0, 20)
          .map(({ name, score, reasons }) => `${this.wholeName(name)} ${score}分 ${reasons.join('；')}`),
      }
    },
  },
})
