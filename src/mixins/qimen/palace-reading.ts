import {
  readPalaceDetails,
  type QimenPalaceDetail,
  type QimenPalaceDetailRequest,
  type QimenPlateKind,
} from '@contracts/qimen/palace-detail'
import { defineComponent } from 'vue'
import { leansOn } from '@/mixins/leans-on'
import type { PartState } from '@/mixins/part-state'
import { privateState } from '@/mixins/private-state'
import { qimenLayer } from '@/mixins/qimen/layer'
import { computeChart } from '@/services/charts/chart-compute'
import { standIn } from '@/utils/app/crash-reporter'
import type { QimenChartInfo, QimenPalace } from '@/utils/methods/qimen-chart'
import { plates } from './plates'

type Plates = PartState<typeof plates>

const pillarFields = [
  'yearGan',
  'yearZhi',
  'monthGan',
  'monthZhi',
  'dayGan',
  'dayZhi',
  'hourGan',
  'hourZhi',
] as const

const pillarsOf = (info: QimenChartInfo): Record<string, string> => ({
  ...Object.fromEntries(pillarFields.map((field) => [field, info[field]])),
  ...(info.keGan && { keGan: info.keGan, keZhi: info.keZhi }),
})

function plateOf(page: Plates, kind: QimenPlateKind) {
  if (kind === 'main') return page.hasChart ? page : null
  return kind === 'shi' ? page.showShiPan && page.shiPanData : page.showMingpan && page.mingpanData
}

/** Null while there is no such plate. */
export function detailRequest(page: Plates, kind: QimenPlateKind): QimenPalaceDetailRequest | null {
  const plate = plateOf(page, kind)
  if (!plate) return null
  return {
    action: 'project',
    contextKind: kind === 'main' && page.isOfBirth ? 'ming' : kind,
    chartInfo: pillarsOf(plate.chartInfo),
    moment: plate.moment,
    // The plates beside it aren't asked: the page has one answer.
    matter: kind === 'main' ? page.matter : '',
    gender: page.gender,
    palaces: plate.palaces.map(({ id, star, door, god, stemSky, stemEarth }) => ({
      id,
      star,
      door,
      god,
      stemSky,
      stemEarth,
    })),
  }
}

/** The books bury 乙 elsewhere than those who teach the yin plate. */
export const detailType = ({ panType }: Pick<Plates, 'panType'>) =>
  panType ? 'qimen-traditional-detail' : 'qimen-main-detail'

/** Nobody taps a palace sooner, and whoever steps on quickly asks for one chart only. */
const aheadMs = 400

const timers = privateState(() => ({ ahead: undefined as ReturnType<typeof setTimeout> | undefined }))

const selection = defineComponent({
  mixins: leansOn(plates),
  data: () => ({
    mainDetailSelection: null as { kind: QimenPlateKind; id: number } | null,
  }),
  computed: {
    /** Of the plate whose palace is open. */
    palaceRequest(): QimenPalaceDetailRequest | null {
      const { mainDetailSelection } = this
      return mainDetailSelection && detailRequest(this, mainDetailSelection.kind)
    },
  },
})

/** What the tapped palace says, on the main plate and on those beside it. One answer tells all palaces of a plate. */
export const palaceReading = defineComponent({
  mixins: [
    selection,
    qimenLayer({
      name: 'palaceDetails',
      type: detailType,
      request: ({ palaceRequest }: PartState<typeof selection>) => palaceRequest,
      read: readPalaceDetails,
      empty: (): QimenPalaceDetail[] => [],
      ownStatus: true,
    }),
  ],
  computed: {
    showPalaceModal(): boolean {
      return this.mainDetailSelection !== null
    },
    selectedPalaceInfo(): QimenPalaceDetail | null {
      return this.palaceDetails.find(({ palace }) => palace.id === this.mainDetailSelection?.id) ?? null
    },
    mainDetailError(): boolean {
      return 'palaceDetails' in this.guishenFailures
    },
    aiDetailLoading(): boolean {
      return 'aiDetail' in this.guishenPending
    },
    aiDetailError(): boolean {
      return 'aiDetail' in this.guishenFailures
    },
  },
  watch: {
    /** Another chart under an open reading: its palace isn't the one that was tapped. */
    palaceRequest(now: object | null, before: object | null) {
      if (before && JSON.stringify(now) !== JSON.stringify(before)) this.onClosePalaceModal()
    },
    palaces: {
      immediate: true,
      handler() {
        this.cancelGuishenJob('aiDetail')
        const timer = timers(this)
        clearTimeout(timer.ahead)
        timer.ahead = setTimeout(() => this.fetchDetailsAhead(), aheadMs)
      },
    },
  },
  onHide() {
    this.onClosePalaceModal()
  },
  beforeUnmount() {
    clearTimeout(timers(this).ahead)
  },
  methods: {
    onPalaceTap(palace: Pick<QimenPalace, 'id'>): void {
      this.openMainPalaceDetail(palace, 'main')
    },
    onShiPanPalaceTap(palace: Pick<QimenPalace, 'id'>): void {
      this.openMainPalaceDetail(palace, 'shi')
    },
    onMingpanPalaceTap(palace: Pick<QimenPalace, 'id'>): void {
      this.openMainPalaceDetail(palace, 'ming')
    },
    /** On the yin plate the centre has nothing of its own: what lodges elsewhere is read there. */
    openMainPalaceDetail({ id }: Pick<QimenPalace, 'id'>, kind: QimenPlateKind): void {
      if ((id !== 5 || this.panType) && plateOf(this, kind)) this.mainDetailSelection = { kind, id }
    },
    retryMainPalaceDetail(): void {
      void this.retryGuishen('palaceDetails')
    },
    onClosePalaceModal(): void {
      this.mainDetailSelection = null
    },
    /** So that the first tap finds its answer on the device. */
    async fetchDetailsAhead(): Promise<void> {
      const request = detailRequest(this, 'main')
      if (request)
        await computeChart(detailType(this), request, { silent: true, once: true, loading: false }).catch(
          standIn(null),
        )
    },
    /** The main plate's palaces with their readings, for the AI page; null when they can't be had. */
    async prepareAiPalaceDetails(): Promise<(QimenPalace & { interpretation: QimenPalaceDetail })[] | null> {
      const request = detailRequest(this, 'main')
      if (!request || this.aiDetailLoading) return null
      const { palaces } = this
      const details = (await this.runGuishenJob(
        'aiDetail',
        async (isCurrent, options) => {
          const answer = await computeChart(detailType(this), request, {
            ...options,
            read: readPalaceDetails,
          })
          return isCurrent() ? answer : null
        },
        { key: () => JSON.stringify(detailRequest(this, 'main')), ownStatus: true },
      )) as QimenPalaceDetail[] | null | undefined
      if (details?.length !== palaces.length) return null
      return palaces.map((palace, at) => ({ ...palace, interpretation: details[at]! }))
    },
  },
})
