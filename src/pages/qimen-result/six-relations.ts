import {
  emptyRelations,
  readUseGod,
  readRelations,
  type QimenRelationSource,
} from '@contracts/qimen/six-relations'
import { defineComponent } from 'vue'
import { leansOn } from '@/mixins/leans-on'
import type { PartState } from '@/mixins/part-state'
import { qimenLayer } from '@/mixins/qimen/layer'
import { safeGet } from '@/utils/storage/safe-storage'
import { stemOnlyChartInfo } from '@/utils/methods/qimen-chart'
import { plates } from '@/mixins/qimen/plates'

type Gender = '男' | '女'
type Mode = '面测' | '远测'

/** What the hour's relations go by. */
interface RelationSettings {
  gender: Gender
  mode: Mode
  /** The stem that stands for the matter. Empty: the one that the server proposes, also after a step. */
  useGod: string
}

/** The plates that can carry relations, each from one source. */
export type RelationPlate = 'main' | 'ming' | 'hecan'

const sourceFields = {
  main: 'mainLiuqinSource',
  ming: 'mingLiuqinSource',
  hecan: 'hecanLiuqinSource',
} as const

const choice = defineComponent({
  mixins: leansOn(plates),
  data: () => ({
    mainLiuqinSource: '' as QimenRelationSource,
    mingLiuqinSource: '' as QimenRelationSource,
    hecanLiuqinSource: '' as QimenRelationSource,
    /** As last confirmed, with the question for which that was. */
    liuqinSettings: null as (RelationSettings & { record: string; matter: string }) | null,

    /** Which dialog is open, and what is chosen in it. */
    liuqinDialog: '' as QimenRelationSource,
    liuqinScope: [] as RelationPlate[],
    liuqinDraft: { gender: '男', mode: '远测', useGod: '' } as RelationSettings,
  }),
  computed: {
    /** A step to another client's chart takes nothing along: that one goes by how it was cast. */
    relationSettings(): RelationSettings {
      const { liuqinSettings: kept, historyRecordId: record, matter } = this
      const isOwn = kept && (record && kept.record ? kept.record === String(record) : kept.matter === matter)
      if (isOwn) return { gender: kept.gender, mode: kept.mode, useGod: kept.useGod }
      return { gender: this.gender, mode: this.consultMode === '面测' ? '面测' : '远测', useGod: '' }
    },
    /** Only plates that are on the page. */
    relationPlates(): { key: RelationPlate; title: string }[] {
      return [
        { key: 'main', title: '主盘' },
        ...(this.showMingpan && this.mingpanData ? [{ key: 'ming' as const, title: '命盘' }] : []),
        ...(this.showHecanPan && this.hecanPanData ? [{ key: 'hecan' as const, title: '合参盘' }] : []),
      ]
    },
    /** Of the plates on the page. One that is closed keeps its own for the next time. */
    relationSources(): QimenRelationSource[] {
      return this.relationPlates.map(({ key }) => this[sourceFields[key]])
    },
    hasRelations(): boolean {
      return this.relationSources.some(Boolean)
    },
  },
  watch: {
    /** Without its plate a life would be read from the stems of the question. */
    showMingpan(isShown: boolean) {
      if (!isShown && !this.isOfBirth && this.mainLiuqinSource === 'ming') this.mainLiuqinSource = ''
    },
  },
  methods: {
    doShiPan(): void {
      this.toggleRelations('shi')
    },
    doMingpanLiuqin(): void {
      this.toggleRelations('ming')
    },
    /** Turns a source off everywhere, or asks on which plates it is wanted. */
    toggleRelations(source: 'shi' | 'ming'): void {
      const shown = this.relationPlates.map(({ key }) => key)
      const carriers = shown.filter((plate) => this[sourceFields[plate]] === source)
      if (carriers.length) {
        for (const plate of carriers) this[sourceFields[plate]] = ''
        return
      }
      this.liuqinScope = shown.filter((plate) => this[sourceFields[plate]] === '')
      this.liuqinDraft = { ...this.relationSettings }
      this.liuqinDialog = source
    },
    onLiuqinPlate(plate: RelationPlate): void {
      const others = this.liuqinScope.filter((each) => each !== plate)
      this.liuqinScope = this.liuqinScope.includes(plate) ? others : [...others, plate]
    },
    /** Empty for the one that the server proposes. */
    onLiuqinStem(stem: string): void {
      this.liuqinDraft.useGod = stem
    },
    onLiuqinConfirm(): void {
      const source = this.liuqinDialog
      if (source === 'shi') {
        const { historyRecordId, matter } = this
        this.liuqinSettings = { ...this.liuqinDraft, record: String(historyRecordId), matter }
      }
      for (const { key } of this.relationPlates) {
        const field = sourceFields[key]
        if (this.liuqinScope.includes(key)) this[field] = source
        else if (this[field] === source) this[field] = ''
      }
      this.liuqinDialog = ''
    },
    onLiuqinCancel(): void {
      this.liuqinDialog = ''
    },
  },
})

type Page = PartState<typeof choice>

/** 六亲 on the stems of the plates. */
export const sixRelations = defineComponent({
  mixins: [
    choice,
    qimenLayer({
      name: 'liuqinDisplay',
      type: 'qimen-liuqin',
      request(page: Page) {
        if (!page.hasRelations || !page.hasChart) return null
        const { showMingpan, mingpanData: life, showHecanPan, hecanPanData: combined } = page
        const { gender, mode, useGod } = page.relationSettings
        const isLifeAwaited = showMingpan && !life
        return {
          action: 'display',
          chartInfo: stemOnlyChartInfo(page.chartInfo),
          gender: page.gender,
          mainLiuqinSource: isLifeAwaited && page.mainLiuqinSource === 'ming' ? '' : page.mainLiuqinSource,
          mingLiuqinSource: page.mingLiuqinSource,
          hecanLiuqinSource: page.hecanLiuqinSource,
          showMingpan,
          mingpanData: life && { chartInfo: stemOnlyChartInfo(life.chartInfo), gender: life.gender },
          showHecanPan,
          hecanChartInfo: combined && stemOnlyChartInfo(combined.chartInfo),
          hecanSelectedCase: combined && { gender: combined.gender },
          liuqinGender: gender,
          liuqinMode: mode,
          liuqinYongshen: mode === '远测' ? useGod : '',
        }
      },
      read: readRelations,
      empty: emptyRelations,
      ownStatus: true,
    }),
    qimenLayer({
      name: 'proposedUseGod',
      type: 'qimen-liuqin',
      request({ liuqinDialog, liuqinDraft, chartInfo }: Page) {
        if (liuqinDialog !== 'shi' || liuqinDraft.mode !== '远测') return null
        const gender = safeGet<{ gender?: string } | null>('personalSettings')?.gender
        return {
          action: 'select',
          chartInfo: stemOnlyChartInfo(chartInfo),
          liuqinGender: liuqinDraft.gender,
          practitionerSettings: gender ? { gender } : null,
        }
      },
      read: readUseGod,
      empty: () => '',
      ownStatus: true,
    }),
  ],
  computed: {
    /** Of the main board; null while none are shown. */
    mainRelations(): Record<string, string> | null {
      const { showLiuqinLabels, liuqinMap } = this.liuqinDisplay
      return showLiuqinLabels ? liuqinMap : null
    },
    mingpanRelations(): Record<string, string> | null {
      const { showMingpanLiuqin, mingpanLiuqinMap } = this.liuqinDisplay
      return showMingpanLiuqin ? mingpanLiuqinMap : null
    },
    hecanRelations(): Record<string, string> | null {
      const { action, hecanLiuqinMap } = this.liuqinDisplay
      return action && this.hecanLiuqinSource ? hecanLiuqinMap : null
    },
  },
})
