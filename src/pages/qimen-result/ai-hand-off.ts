import { isRecord, type JsonRecord } from '@contracts/read'
import { readLuckCycles, type QimenDayunResult } from '@contracts/qimen/luck-cycles'
import { defineComponent } from 'vue'
import { pages } from '@/host/pages'
import { leansOn } from '@/mixins/leans-on'
import { privateState } from '@/mixins/private-state'
import { computeChart } from '@/services/charts/chart-compute'
import { luckRequest } from '@/services/methods/qimen'
import type { QimenPalace } from '@/utils/methods/qimen-chart'
import { boardAnswer, toldAnswer } from '@/mixins/qimen/board-answer'
import { derivedHexagrams } from '@/mixins/qimen/derived-hexagrams'
import { lessons } from '@/mixins/qimen/lessons'
import { mountainPlate } from '@/mixins/qimen/mountain-plate'
import { palaceReading } from '@/mixins/qimen/palace-reading'
import type { PlateReading } from '@/mixins/qimen/plate-layers'
import { savedCase } from './saved-case'

/** What was fetched for the AI page alone. */
const fetchedOf = privateState(() => ({
  /** Whose readings they are: the palaces change with each chart. */
  palacesOf: null as readonly QimenPalace[] | null,
  palaces: [] as QimenPalace[],
  lucks: {} as Partial<Record<'chart' | 'life', QimenDayunResult | null>>,
  /** Whose luck cycles they are. */
  lucksOf: '',
}))

/** Of another client's cast the model reads no more than what the plate answers. */
const askedIn = ({ matter, gender, dateStr, panMode }: JsonRecord) => ({ matter, gender, dateStr, panMode })

/** Without members that have nothing to say; undefined when none is left. */
function spoken(members: JsonRecord): JsonRecord | undefined {
  const entries = Object.entries(members).filter(([, value]) => value)
  return entries.length ? Object.fromEntries(entries) : undefined
}

const byPlate = <Answer, Told>(answers: readonly PlateReading<Answer>[], tell: (answer: Answer) => Told) =>
  Object.fromEntries(answers.map(({ key, answer }) => [key, tell(answer)]))

const cyclesOf = ({ dayunList }: QimenDayunResult) =>
  dayunList.map(({ pillar, gan, startYear, endYear, startAge, endAge }) => ({
    pillar,
    gan,
    startYear,
    endYear,
    startAge,
    endAge,
  }))

/** Hands the chart, with all that is open beside it, to the AI page, which lies above this one and reads it. */
export const aiHandOff = defineComponent({
  mixins: leansOn(savedCase, palaceReading, boardAnswer, derivedHexagrams, lessons, mountainPlate),
  computed: {
    /** The chart itself may be one, and the life plate is. */
    aiBirths() {
      const { moment, gender, showMingpan, mingpanData: life } = this
      return {
        chart: this.panMode === '命盘' ? { ...moment, gender } : null,
        life: showMingpan && life ? { ...life.moment, gender: life.gender } : null,
      }
    },
    aiBirthsKey(): string {
      return JSON.stringify(this.aiBirths)
    },
  },
  methods: {
    async onAiAnalyze(): Promise<void> {
      const { palaces } = this
      const interpreted = await this.prepareAiPalaceDetails()
      if (!interpreted || !(await this.prepareLuckForAi()) || palaces !== this.palaces) return
      Object.assign(fetchedOf(this), { palacesOf: palaces, palaces: interpreted })
      pages.open('/pages/qimen-ai/qimen-ai', {
        success: () => {
          const above = pages.top()?.vm as { setData?: (patch: JsonRecord) => void } | undefined
          above?.setData?.(this.getAiPanData())
        },
      })
    },
    /** The luck cycles of a chart that is a birth, and of the life plate. False when they can't be had. */
    async prepareLuckForAi(): Promise<boolean> {
      const lucksOf = this.aiBirthsKey
      const isReady = await this.runGuishenJob(
        'dayun:ai',
        async (isCurrent, options) => {
          const lucks = await Promise.all(
            Object.entries(this.aiBirths).map(async ([name, birth]) => {
              if (!birth) return [name, null]
              const request = luckRequest(birth, birth.gender)
              return [name, await computeChart('qimen-dayun', request, { ...options, read: readLuckCycles })]
            }),
          )
          if (!isCurrent()) return false
          Object.assign(fetchedOf(this), { lucks: Object.fromEntries(lucks), lucksOf })
          return true
        },
        { key: () => this.aiBirthsKey },
      )
      return isReady === true
    },
    luckForAi(whose: 'chart' | 'life'): QimenDayunResult | null {
      const { lucks, lucksOf } = fetchedOf(this)
      return lucksOf === this.aiBirthsKey ? (lucks[whose] ?? null) : null
    },
    /** The AI page asks for it by this name. */
    getAiPanData(): JsonRecord {
      const { chartInfo, matter, aiQuestion, dateStr, gender, panMode, consultMode } = this
      const { palacesOf, palaces } = fetchedOf(this)
      return {
        type: 'qimen',
        typeName: '阴盘奇门',
        chartInfo,
        matter,
        aiQuestion,
        dateStr,
        gender,
        panMode,
        consultMode,
        ...this.moment,
        answer: toldAnswer(this.boardAnswer),
        palaces: palacesOf === this.palaces ? palaces : this.palaces,
        hecanPanes: this.buildHecanPanes(),
      }
    },
    /** All that is open beside the board; null for the plain board. */
    buildHecanPanes(): JsonRecord | null {
      const { kePanData, hecanPanData, shiPanData, mingpanData, hecanSelectedCase } = this
      const [kePlate, combined] = [this.showKePan && kePanData, this.showHecanPan && hecanPanData]
      const { yuejiangMap, jianchuMap, tianmen, dihu } = this.yuejiangDisplay
      const lifeLuck = this.luckForAi('life')
      const life = this.showMingpan && mingpanData
      const present = this.showShiPan && shiPanData
      const mountain = this.showSxPan && this.sxPlate
      const isRingOn = this.showLiurenGuishen
      const panes = spoken({
        yangua: spoken(
          byPlate(this.fuShiGua.answers, ({ label, benGua, bianGua, dongYao }) => ({
            label,
            benGuaName: benGua.guaName,
            bianGuaName: bianGua.guaName,
            dongYao,
          })),
        ),
        chuanren: spoken(byPlate(this.chuanren.answers, (lesson) => lesson)),
        guishen:
          isRingOn &&
          spoken({
            main: this.liurenGuishen,
            shanxiang: mountain && this.liurenGuishen,
            kepan: kePlate && kePlate.liurenGuishen,
            hecan: combined && combined.liurenGuishen,
          }),
        yuejiang: this.showZibaiFeixing && { yuejiangMap, jianchuMap, tianmen, dihu },
        minggong:
          this.showShierMinggong &&
          spoken({
            main: this.shierMinggong,
            shanxiang: mountain && this.sxShierMinggong,
            kepan: kePlate && kePlate.shierMinggong,
            hecan: combined && combined.shierMinggong,
          }),
        shanxiang: mountain && { schemaVersion: 1, ...mountain },
        mingpan: life && {
          chartInfo: life.chartInfo,
          palaces: life.palaces,
          gender: life.gender,
          birthYear: life.moment.year,
          assumedTime: life.assumedTime,
          ...(lifeLuck && {
            dayun: cyclesOf(lifeLuck),
            currentDayunIndex: lifeLuck.currentDayunIdx,
            liunian: lifeLuck.liunianList.map(({ year, age, pillar, gan }) => ({ year, age, pillar, gan })),
          }),
        },
        shipan: present && { chartInfo: present.chartInfo, palaces: present.palaces },
        hecanPan: combined && {
          chartInfo: combined.chartInfo,
          palaces: combined.palaces,
          case: isRecord(hecanSelectedCase) ? askedIn(hecanSelectedCase) : undefined,
        },
      })
      return panes ?? null
    },
    /** Of a chart that is itself a birth. */
    buildAiDayunPayload(): JsonRecord | null {
      const luck = this.luckForAi('chart')
      if (!luck) return null
      return { dayun: cyclesOf(luck), currentDayunIndex: luck.currentDayunIdx }
    },
  },
})
