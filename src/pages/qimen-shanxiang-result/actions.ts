import { fengshuiSwitches } from '@contracts/qimen/fengshui'
import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { chartCase, type CaseOfChart } from '@/mixins/chart-case'
import type { MethodLink } from '@/components/chart/method-links.vue'
import { pageChat } from '@/mixins/page-chat'
import { shareMixin } from '@/mixins/share'
import { snapshotMixin } from '@/mixins/snapshot'
import { pageUrlWithQuery } from '@/utils/charts/record-reopen'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { boardToShare } from '@/utils/sharing/share-board'
import { setByPath } from '@/utils/set-by-path'
import { fengShui } from './feng-shui'

const longestMatter = 2000

/** What can be done with the plate of a building. */
export const actions = defineComponent({
  mixins: [fengShui, pageChat, chartCase, snapshotMixin, shareMixin],
  computed: {
    methodLinks(): MethodLink[] {
      const { matter, juText: presetJu } = this
      return [
        { icon: 'qimen', label: '阴盘奇门', url: pageUrlWithQuery('qimen/qimen', { presetJu }) },
        { icon: 'liuren', label: '大六壬', url: '/pages/liuren/liuren' },
        { icon: 'jinkue', label: '金口诀', url: '/pages/jinkue/jinkue' },
        { icon: 'liuyao', label: '六爻', url: pageUrlWithQuery('liuyao/liuyao', { matter }) },
      ]
    },
  },
  methods: {
    /** The people of the house stay with the user. */
    shareState(): JsonRecord {
      if (!this.plate) return {}
      const { jie, kongWang, maXing, zhiFu, zhiShi, palaces } = this.plate
      const chartInfo = { jieqi: jie, xunkong: kongWang, maXing, zhifu: zhiFu, zhishi: zhiShi }
      return {
        matter: this.matter,
        ...boardToShare({ chartInfo, palaces }),
        ju: `${this.mountainText} ${this.juText}`,
      }
    },
    caseOfChart(): CaseOfChart | null {
      if (!this.plate) return null
      const { shanName, xiangName, yinYang, currentJu, jie, degree, buildYear, yearGanzhi } = this.plate
      return {
        storageKey: 'qimenShanxiangCaseList',
        caseDraft: {
          matter: this.matter,
          judgment: `${this.mountainText} ${this.juText}`,
          feedback: '',
        },
        baseData: {
          type: 'qimen_shanxiang_case',
          dateStr: `${buildYear}年(${yearGanzhi})`,
          shanName,
          xiangName,
          yinYang,
          currentJu,
          jie,
          // Many houses are built in one year, and whole rows of them face one way.
          question: this.question,
          degree,
          nanBirthGanzhi: this.nanMingGanzhi,
          nvBirthGanzhi: this.nvMingGanzhi,
          request: {
            ...this.building,
            matter: this.question,
            nanBirthGanzhi: this.nanMingGanzhi,
            nvBirthGanzhi: this.nvMingGanzhi,
          },
        },
      }
    },
    onAiAnalyze(): void {
      openAiChat('qimen-shanxiang')
    },
    /** Null while there is no plate. The AI page asks for it. */
    getAiPanData(): JsonRecord | null {
      if (!this.plate || !this.building) return null
      const { nanMingGanzhi: nanBirthGanzhi, nvMingGanzhi: nvBirthGanzhi, hqYearOffset } = this
      const { shanName, xiangName, buildYear, yearGanzhi, jie, kongWang, maXing, zhiFu, zhiShi } = this.plate
      return {
        schemaVersion: 1,
        type: 'qimen-shanxiang',
        typeName: '阴盘山向奇门',
        title: this.mountainText,
        dateStr: `${buildYear}年（${yearGanzhi}）`,
        // What is said of a house is found again by its year and by these.
        degree: this.plate.degree,
        question: this.question,
        shanxiangInput: {
          action: 'chart',
          variant: 'standalone',
          ...this.building,
          nanBirthGanzhi,
          nvBirthGanzhi,
        },
        matter: this.matter.slice(0, longestMatter),
        house: { shanName, xiangName, ju: this.juText, jie, kongWang, maXing, zhiFu, zhiShi },
        owners: this.owners,
        palaces: this.plate.palaces.map(({ id, name, stemSky, stemEarth, yinGan, god, star, door }) => ({
          id,
          name,
          stemSky,
          stemEarth,
          yinGan,
          god,
          star,
          door,
        })),
        auxiliaryOptions: {
          hqYearOffset,
          ...Object.fromEntries(fengshuiSwitches.map((name) => [name, this[name]])),
        },
      }
    },
    /** By which the AI page gives back the chat. */
    setData(patch: JsonRecord): void {
      setByPath(this, patch)
    },
  },
})
