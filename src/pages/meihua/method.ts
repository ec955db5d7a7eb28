import { isCastName, readMeihuaNameCast, readTypedNumbers, type MeihuaInputRequest } from '@contracts/meihua'
import { defineComponent } from 'vue'
import type { Missing } from '@/components/form/ask-for'
import { lateAnswers } from '@/mixins/late-answers'
import { computeChart } from '@/services/charts/chart-compute'
import { pageFailureText } from '@/services/charts/failure-text'
import { trigramNames, yaoNames } from '@/utils/methods/hexagram-lines'
import { pause } from '@/utils/pause'

export const methodOptions = ['时间起卦', '手动指定', '数字起卦', '自动起卦', '姓名起卦'] as const

const typingPauseMs = 250

export const firstFour = (typed: string): string => [...typed].slice(0, 4).join('')

/** By what the hexagram is found, and what has to be entered for it. */
export const method = defineComponent({
  mixins: [lateAnswers],
  data: () => ({
    /** Place in `methodOptions`. */
    methodIndex: 0,
    upperGuaIndex: 0,
    lowerGuaIndex: 0,
    yaoIndex: 0,
    inputNumbers: '',
    inputName: '',
    /** The strokes of the name and what they come to. */
    nameStrokeHint: '',
  }),
  methods: {
    selectMethodRadio(index: number): void {
      this.methodIndex = index
      this.inputNumbers = ''
      this.onNameInput('')
    },
    async onNameInput(typed: string): Promise<void> {
      this.inputName = typed
      this.nameStrokeHint = ''
      const isWanted = this.expectAnswer('strokes')
      const name = this.inputName.trim()
      if (!isCastName(name)) return
      this.nameStrokeHint = '正在查询简体笔画…'
      await pause(typingPauseMs)
      if (!isWanted()) return
      const hint = await describeStrokes(name)
      if (isWanted()) this.nameStrokeHint = hint
    },
    /** What to ask the server, or what the form still needs. */
    readInput({ year, month, day, hour }: Moment): MeihuaInputRequest | Missing {
      switch (methodOptions[this.methodIndex]) {
        case '手动指定':
          return {
            action: 'manual',
            upperGua: this.upperGuaIndex + 1,
            lowerGua: this.lowerGuaIndex + 1,
            dongYao: this.yaoIndex + 1,
          }
        case '数字起卦':
          return readTypedNumbers(this.inputNumbers)
            ? { action: 'number', numbers: this.inputNumbers }
            : ['输入数字', '请报2-3个数，如716，或用空格分开如6 10 3']
        case '姓名起卦': {
          const name = this.inputName.trim()
          return isCastName(name) ? { action: 'name' as const, name } : ['输入姓名', '请输入2-4个汉字姓名']
        }
        default:
          return { action: 'time', year, month, day, hour }
      }
    },
  },
})

type Moment = Record<'year' | 'month' | 'day' | 'hour', number>

async function describeStrokes(name: string): Promise<string> {
  try {
    const input = { action: 'name' as const, name }
    const read = readMeihuaNameCast
    const cast = await computeChart('meihua-input', input, { silent: true, loading: false, read })
    if (cast.missing.length) return `「${cast.missing.join('、')}」暂未收录简体笔画`
    const strokes = [...name].map((char, at) => `${char}${cast.strokes[at]}画`).join(' ')
    const upper = trigramNames[cast.upperGua - 1]
    const lower = trigramNames[cast.lowerGua - 1]
    return `${strokes} 共${cast.total}画 ｜ 上卦${upper} 下卦${lower} 动${yaoNames[cast.dongYao - 1]}`
  } catch (error) {
    return pageFailureText(error, '笔画查询失败，请联网后点击开始排盘重试')
  }
}
