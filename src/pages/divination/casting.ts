import type { MinuteDate } from '@contracts/calendar'
import type { YizhanAnswers } from '@contracts/yizhan'
import { defineComponent } from 'vue'
import { askFor, type Missing } from '@/components/form/ask-for'
import { feedback } from '@/host/feedback'
import { calendarRequestMixin } from '@/mixins/calendar-request'
import { calendarSource } from '@/services/dates/calendar'
import { currentDateParts } from '@/utils/dates/dates'
import { cases } from './cases'
import { branchNames, yudongMatters } from './matters'
import { resultTitle, yearFortuneLine, type OracleResults, type OracleType } from './oracles'
import type { Turn } from './reading'
import { promptManualStrokes, tellUncounted } from '@/utils/methods/uncounted-strokes'

const minuteOf = (moment: Date): MinuteDate => ({
  ...currentDateParts(moment),
  minute: moment.getMinutes(),
})

const noResults = () => ({
  shenmiaoResult: null as OracleResults['shenmiao'] | null,
  yudongResult: null as OracleResults['yudong'] | null,
  qiaolianResult: null as OracleResults['qiaolian'] | null,
  xuanguanResult: null as OracleResults['xuanguan'] | null,
  tuiyunResult: null as OracleResults['tuiyun'] | null,
})

/** What the user enters for each oracle. */
const noInputs = () => ({
  /** Place of the chosen branch, 子 first. */
  selectedDizhi: null as number | null,
  selectedShixiang: null as string | null,
  /** 神妙占: the two characters. 玉洞金书 and 玄关秘锁: a number that stands for a branch. */
  inputNumber: '',
  /** 诸葛神推: a name or digits, or else a question. */
  inputText: '',
  inputQuestion: '',
  inputAge: '',
})

/** The way from what was entered to a result, for each of the six oracles. */
export const casting = defineComponent({
  mixins: [cases, calendarRequestMixin],
  data: () => ({
    ...noInputs(),
    qiaolianMode: 'question' as 'name' | 'question',
    currentLunarMonth: 0,
    currentLunarDay: 0,
    ...noResults(),
    xiaoliurenPaipan: null as OracleResults['xiaoliuren'] | null,
  }),
  methods: {
    /** Puts a result on the screen, of this type alone. */
    showResultOf<Type extends OracleType>(type: Type, result: OracleResults[Type]): void {
      const field = type === 'xiaoliuren' ? 'xiaoliurenPaipan' : `${type}Result`
      Object.assign(this, noResults(), { [field]: result })
    },
    /** A fresh result: it is shown, and a case from now on. Answers when it was cast. */
    keepResult<Type extends OracleType>(
      type: Type,
      result: OracleResults[Type],
      called = '',
      openedAt = 0,
    ): number {
      this.showResultOf(type, result)
      return this.autoSaveDivinationCase(type, called || resultTitle(type, result), result, openedAt)
    },

    async generateShenmiao({ ask }: Turn): Promise<void> {
      const input = this.inputNumber.trim()
      const { missing, num } = await ask('shenmiaoInput', { input })
      if (missing.length) return void tellUncounted(missing, '请更换为常用字')
      const { number, text } = await ask('shenmiao', { num })
      if (!text) return feedback.toast('未取得签文，请更换输入')
      const time = this.keepResult('shenmiao', { characters: input, number, text })
      this.saveToHistory('神妙占', number, text, '', time, input)
    },

    async generateYudong({ ask }: Turn): Promise<void> {
      const { selectedDizhi: dizhiIndex, selectedShixiang: chosen } = this
      if (dizhiIndex === null || !chosen) return
      const shixiang = yudongMatters.find(({ value }) => value === chosen)?.label ?? chosen
      const answer = await ask('yudong', { dizhiIndex, shixiang: chosen })
      this.keepOfMatter('yudong', '玉洞金书', { ...answer, shixiang })
    },
    async startXuanguan({ ask }: Turn): Promise<void> {
      const { selectedDizhi: dizhiIndex, selectedShixiang: shixiang } = this
      if (dizhiIndex === null || !shixiang) return
      const answer = await ask('xuanguan', { shixiang, dizhiIndex })
      this.keepOfMatter('xuanguan', '玄关秘锁', { ...answer, shixiang })
    },
    keepOfMatter(type: 'yudong' | 'xuanguan', name: string, result: OracleResults['yudong']): void {
      const { duanyu, dizhi, shixiang } = result
      this.saveToHistory(`${name}-${shixiang}`, 0, duanyu, dizhi, this.keepResult(type, result))
    },

    async generateQiaolian({ ask, wait }: Turn): Promise<void> {
      const text = this.inputText.trim()
      if (/^0+$/.test(text)) return askFor(this, '所问', '请输入大于0的数字')
      if (!/^\d+$/.test(text) && [...text].length < 2) return askFor(this, '所问', '请输入2-3个汉字')
      let counted = await ask('qiaolianInput', { text })
      if (counted.missing.length) {
        const strokes = await wait(promptManualStrokes(counted.missing))
        if (!strokes) return
        counted = await ask('qiaolianInput', { text, strokes })
      }
      await this.drawQiaolian(ask, counted, text, '巧连神数')
    },
    async generateQiaolianByQuestion({ ask }: Turn): Promise<void> {
      const question = this.inputQuestion.trim()
      const counted = await ask('qiaolianQuestion', { question })
      if (counted.missing.length) return void tellUncounted(counted.missing, '请更换询问方式或简化问话')
      await this.drawQiaolian(ask, counted, question, '巧连神数-问话', question)
    },
    async drawQiaolian(
      ask: Turn['ask'],
      { number: drawn, detail }: YizhanAnswers['qiaolianInput'],
      called: string,
      historyType: string,
      question = '',
    ): Promise<void> {
      const { number, text, modern } = await ask('qiaolian', { number: drawn })
      const time = this.keepResult('qiaolian', { number, text, modern, detail }, called)
      this.saveToHistory(historyType, number, text, question, time, called)
    },
    /** The history has a sign's own words, not what they mean today. Nothing is saved. */
    async completeQiaolian({ ask }: Turn): Promise<void> {
      const shown = this.qiaolianResult
      if (!shown) return
      const { modern } = await ask('qiaolian', { number: shown.number })
      this.qiaolianResult = { ...shown, modern }
    },

    /** A moment of the device's clock. */
    async calculateXiaoliuren(moment = new Date()): Promise<void> {
      await this.calendarTask('calculateXiaoliuren', async (wait) => {
        const date = minuteOf(moment)
        const { year, month, day, hour } = date
        const { lunarMonth, lunarDay } = await wait(calendarSource.getLunarMonthDay(year, month, day, hour))
        // Not part of the calendar's task: it has a waiting picture and a retry of its own.
        void this.runDivination(async ({ ask }) => {
          const answer = await ask('xiaoliuren', { lunarMonth, lunarDay, hour, date })
          this.keepResult('xiaoliuren', { ...answer.paipan, gongweiData: answer.gongwei }, '', +moment)
        })
      })
    },
    /** An old case has no palaces. They are shown, and nothing is saved. */
    async completeXiaoliuren({ ask }: Turn): Promise<void> {
      const shown = this.xiaoliurenPaipan
      if (!shown) return
      const { month: lunarMonth, day: lunarDay } = shown
      const answer = await ask('xiaoliuren', { lunarMonth, lunarDay, hour: (shown.hour - 1) * 2 })
      this.xiaoliurenPaipan = { ...shown, gongweiData: answer.gongwei }
    },

    initTuiyunDate(): Promise<unknown> {
      return this.calendarTask('initTuiyunDate', async (wait) => {
        const { year, month, day, hour } = currentDateParts()
        const { lunarMonth, lunarDay } = await wait(calendarSource.getLunarMonthDay(year, month, day, hour))
        this.currentLunarMonth = lunarMonth
        this.currentLunarDay = lunarDay
      })
    },
    async generateTuiyun({ ask }: Turn): Promise<void> {
      const age = Number.parseInt(this.inputAge, 10)
      if (!(age > 0)) return askFor(this, '所问', '请输入有效的周岁')
      const { currentLunarMonth: lunarMonth, currentLunarDay: lunarDay } = this
      const answer = await ask('tuiyun', { age, lunarMonth, lunarDay, date: minuteOf(new Date()) })
      this.saveToHistory('推运占', age, yearFortuneLine(answer), '', this.keepResult('tuiyun', answer))
    },

    /** The button 开始易占. */
    startDivination(): void {
      const { type, qiaolianMode, selectedDizhi, selectedShixiang } = this
      const ofMatter: Missing | false =
        (selectedDizhi === null && ['时辰', '请先选择时辰']) ||
        (!selectedShixiang && ['所问事项', '请先选择事项'])
      const missing: Partial<Record<string, Missing | false>> = {
        shenmiao: !this.inputNumber.trim() && ['所问', '请输入两个汉字'],
        qiaolian:
          qiaolianMode === 'name'
            ? !this.inputText.trim() && ['所问', '请输2-3个汉字或数字']
            : [...this.inputQuestion.trim()].length < 2 && ['所问', '请输入问话（至少2个字）'],
        yudong: ofMatter,
        xuanguan: ofMatter,
      }
      const needed = missing[type]
      if (needed) return askFor(this, ...needed)
      const readings: Record<string, (turn: Turn) => Promise<void>> = {
        shenmiao: this.generateShenmiao,
        yudong: this.generateYudong,
        qiaolian: qiaolianMode === 'name' ? this.generateQiaolian : this.generateQiaolianByQuestion,
        xuanguan: this.startXuanguan,
        tuiyun: this.generateTuiyun,
      }
      const task = readings[type]
      if (task) void this.runDivination(task)
    },
    selectDizhi(index: number): void {
      this.invalidateReading()
      this.selectedDizhi = index
      if (this.type === 'yudong') this.startDivination()
    },
    convertNumber(): void {
      const number = Number(this.inputNumber)
      if (!Number.isInteger(number) || number < 1 || number > 12)
        return askFor(this, '报数', '请输入1-12的数字（对应十二时辰）')
      this.invalidateReading()
      this.selectedDizhi = number - 1
      feedback.toast(`已选择：${branchNames[number - 1]}时`)
      if (this.type === 'yudong' && this.selectedShixiang) this.startDivination()
    },
    selectShixiang(value: string): void {
      this.invalidateReading()
      this.selectedShixiang = value
    },
    switchQiaolianMode(mode: 'name' | 'question'): void {
      if (mode === this.qiaolianMode) return
      this.invalidateReading()
      this.qiaolianMode = mode
      this.qiaolianResult = null
      this.linkCase(null)
    },
    /** An answer never stands under words that it wasn't given for. */
    setInput(field: 'inputNumber' | 'inputText' | 'inputQuestion' | 'inputAge', text: string): void {
      this.invalidateReading()
      this[field] = text
      if (!this.qiaolianResult) return
      this.qiaolianResult = null
      this.linkCase(null)
    },
    redivine(): void {
      this.invalidateReading()
      Object.assign(this, noResults(), noInputs())
      this.linkCase(null)
    },
  },
})
