import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import type { MethodLink } from '@/components/chart/method-links.vue'
import { leansOn } from '@/mixins/leans-on'
import { boardAnswer, toldAnswer } from '@/mixins/qimen/board-answer'
import { pageUrlWithQuery, palmUrl, sanshiUrl } from '@/utils/charts/record-reopen'
import { visitUrl } from '@/utils/charts/visit'
import { castTimeQuery } from '@/utils/dates/cast-time'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { plateNameOf, plateStyleOf } from './plate-names'
import { person } from './person'
import { savedCase } from './saved-case'

/** Where one goes on from the chart: to other methods, to the AI, to a friend. */
export const actions = defineComponent({
  mixins: leansOn(person, savedCase, boardAnswer),
  computed: {
    /** With all settings: a friend sees the very same board. */
    sharePath(): string {
      const { gender, consultMode, panType, schoolType, qiJu, customJu, jiGong, anGan, feiGongMode } = this
      return pageUrlWithQuery('qimen-chuantong-result/qimen-chuantong-result', {
        ...castTimeQuery(this.moment),
        matter: this.caseForm.matter,
        gender,
        consultMode,
        panType,
        schoolType,
        qiJu,
        customJu,
        jiGong,
        anGan,
        feiGongMode,
      })
    },
    methodLinks(): MethodLink[] {
      const { matter, gender, moment } = this
      const yinPlate = { ...castTimeQuery(moment), matter, gender, panMode: '时盘' }
      const withMatter = (name: string) => pageUrlWithQuery(`${name}/${name}`, { matter })
      return [
        { icon: 'qimen', label: '阴盘奇门', url: pageUrlWithQuery('qimen-result/qimen-result', yinPlate) },
        { icon: 'meihua', label: '梅花易数', url: withMatter('meihua') },
        { icon: 'liuyao', label: '六爻排盘', url: withMatter('liuyao') },
        { icon: 'chuxing', label: '出行诀', url: () => visitUrl('chuxing') },
        { icon: 'qiazhi', label: '命宫占', url: palmUrl(moment) },
        { icon: 'sanshi', label: '三式合一', url: () => sanshiUrl(moment, matter) },
      ]
    },
  },
  onShareAppMessage() {
    return { title: this.caseForm.matter || `${plateNameOf(this)}奇门排盘`, path: this.sharePath }
  },
  methods: {
    onAiAnalyze(): void {
      openAiChat('qimen-chuantong')
    },
    /** The AI page asks for it by this name. */
    getAiPanData(): JsonRecord {
      const { chartInfo, palaces, matter, dateStr, gender, consultMode, mingpanData: life } = this
      const { birthYear, birthYearGanzhi } = this
      return {
        typeName: '传统奇门',
        matter,
        dateStr,
        ...this.moment,
        gender,
        consultMode,
        castBy: plateStyleOf(this),
        ...(birthYear && { birthYear, birthYearGanzhi }),
        chartInfo,
        answer: toldAnswer(this.boardAnswer),
        palaces,
        ...(this.showMingpan &&
          life && {
            mingpan: {
              chartInfo: life.chartInfo,
              palaces: life.palaces,
              gender: life.gender,
              assumedTime: life.assumedTime,
            },
          }),
      }
    },
  },
})
