import type { JinkueReading, KeshiPosition } from '@contracts/jinkue'
import type { JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import { openAiChat } from '@/utils/readings/open-ai-chat'
import { reading } from './reading'

/** The AI page lies above this one: it takes the lesson from here, and brings the chat back after each answer. */
export const aiHandOff = defineComponent({
  mixins: [reading],
  methods: {
    aiAnalysis(): void {
      openAiChat('jinkue')
    },
    getAiPanData(): JsonRecord {
      const { timestamp, matter, dateDisplay, rikong, yuejiang, practicalRequest } = this
      const { gender, xunshou, sidaKongwang, yongYaoSummary, motionSummary } = practicalRequest
      const { renyuan, guishen, jiangshen, difenDisplay } = this
      const places = { 人元: renyuan, 贵神: guishen, 将神: jiangshen, 地分: difenDisplay }
      return {
        type: 'jinkue',
        typeName: '金口诀',
        timestamp,
        dateStr: dateDisplay,
        matter,
        kongWang: rikong,
        yuejiang,
        ganZhi: practicalRequest.ganZhi,
        siwei: Object.entries(places).map(([name, place]) => rowOf(place.name || name, place)),
        shenSha: Object.fromEntries(
          Object.entries(places).flatMap(([name, { shensha }]) =>
            shensha.length ? [[name, shensha.join('、')]] : [],
          ),
        ),
        promptSiwei: {
          renYuan: { gan: renyuan.gan, yinyang: renyuan.yinyang },
          guiShen: signOf(guishen),
          jiangShen: signOf(jiangshen),
          diFen: { zhi: difenDisplay.zhi, yinyang: difenDisplay.yinyang },
        },
        ...(this.jieshuoData && {
          answer: this.jieshuoData.answer,
          jieshuoCore: shortReading(this.jieshuoData),
        }),
        // Of the lesson's other figures only what isn't said above.
        assistInput: { gender, xunshou, sidaKongwang, yongYaoSummary, motionSummary },
      }
    },
  },
})

const rowOf = (name: string, { gan, zhi, wuxing, wuxingStatus: status, isKong }: KeshiPosition) => ({
  name,
  gan,
  zhi,
  wuxing,
  status,
  isKong,
})

const signOf = ({ gan, zhi, name: jiang, yinyang }: KeshiPosition) => ({ gan, zhi, jiang, yinyang })

/** As much as a model can weigh at once. */
function shortReading(reading: JinkueReading): JsonRecord {
  const { keTi, fandingFanwei, conclusionText, kongSummary, yongYaoQushiText } = reading
  const { siweiRelations, yingqiItems, combinedSections, integratedItems } = reading
  const sections = combinedSections.length ? combinedSections : integratedItems
  const core = {
    keTi,
    fandingFanwei,
    conclusion: conclusionText.slice(0, 600),
    kongSummary,
    yongYaoQushi: yongYaoQushiText,
    siweiRelations: siweiRelations.slice(0, 6).map(({ rel, duanyu }) => `${rel}：${duanyu.slice(0, 120)}`),
    yingqi: yingqiItems.slice(0, 4).map(({ method, result }) => `${method}：${result}`),
    duanyuSections: sections.slice(0, 8).map(({ label, text }) => `${label}：${text.slice(0, 200)}`),
  }
  return Object.fromEntries(Object.entries(core).filter(([, value]) => value.length))
}
