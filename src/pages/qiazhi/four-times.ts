import type { NyrsRequest, NyrsResult, NyrsTopic, NyrsTopics } from '@contracts/qiazhi'
import { defineComponent } from 'vue'
import { lateAnswers } from '@/mixins/late-answers'
import { failureText, pageFailureText } from '@/services/charts/failure-text'
import { fetchNianyuerishiOptions, requestNianyuerishi } from '@/services/methods/qiazhi'
import { cast } from './cast'

const shortNames: Record<string, string> = {
  占体型貌相: '体貌',
  占性格: '性格',
  占身体健康: '健康',
  占病症: '病症',
  占邪症: '邪症',
  占寻人: '寻人',
  占寻物: '寻物',
  占恋爱婚姻: '婚恋',
  占怀孕分娩: '六甲',
  占升学考试: '升学',
  占工作就业: '就业',
  占升官晋职: '升迁',
  占刑事破案: '破案',
  占官司诉讼: '官司',
  占官灾牢狱: '官灾',
  占体育竞赛: '竞赛',
  占天时气象: '天时',
  占地理风水: '风水',
  占人生近期运气: '近运',
  占军事战争: '军战',
  占求谋办事: '谋事',
  占兆应吉凶: '兆应',
  占来意: '来意',
  占生意求财: '求财',
  占出行吉凶: '出行',
}

export const nyrsShortName = (name: string): string =>
  shortNames[name] ?? [...name.replace(/^占/, '')].slice(0, 2).join('')

/** Group by group. Without groups, or with topics of unknown groups only, they come as they are. */
function topicsInOrder({ TOPICS, TOPIC_GROUPS }: NyrsTopics): NyrsTopic[] {
  const grouped = TOPIC_GROUPS.flatMap(({ key }) => TOPICS.filter(({ group }) => group === key))
  return grouped.length ? grouped : TOPICS
}

export const nyrsSubjects = ['本人', '配偶', '子女', '父母', '兄弟']

/** 年月日时法: one question about the page's moment, beside the plate of 四时占. */
export const fourTimes = defineComponent({
  mixins: [cast, lateAnswers],
  data: () => ({
    showSishi: false,
    nyrsTopics: [] as NyrsTopic[],
    nyrsTopicsError: '',
    nyrsSelectedTopic: 'tixing',
    /** Empty for oneself. */
    nyrsSubject: '',
    nyrsResult: null as NyrsResult | null,
    nyrsError: '',
  }),
  computed: {
    nyrsCurrentTopic(): NyrsTopic | undefined {
      return this.nyrsTopics.find(({ key }) => key === this.nyrsSelectedTopic)
    },
    /** Null while the panel is closed. */
    nyrsQuestion(): Omit<NyrsRequest, 'date'> | null {
      const { sizhu, sishiGender: gender, lunarMonth, lunarDay, currentHour: hour } = this
      if (!this.showSishi || !this.result) return null
      const signs = ([gan = '', zhi = '']: string) => ({ gan, zhi })
      return {
        gender,
        yearBranch: sizhu.year[1] ?? '',
        lunarMonth,
        lunarDay,
        hour,
        topic: this.nyrsSelectedTopic,
        subject: this.nyrsSubject || null,
        sizhu: {
          year: signs(sizhu.year),
          month: signs(sizhu.month),
          day: signs(sizhu.day),
          hour: signs(sizhu.hour),
        },
      }
    },
  },
  watch: {
    /** Also when the panel opens again at another time: plate and answer are of one moment. */
    nyrsQuestion(now: object | null, before: object | null) {
      if (now && (JSON.stringify(now) !== JSON.stringify(before) || !this.nyrsResult)) void this.calcNyrs()
    },
  },
  methods: {
    async ensureNyrsData(): Promise<void> {
      if (this.nyrsTopics.length) return
      this.nyrsTopicsError = ''
      try {
        this.nyrsTopics = topicsInOrder(await fetchNianyuerishiOptions())
      } catch (error) {
        this.nyrsTopicsError = pageFailureText(error, '事项加载失败，点击重试')
      }
    },
    selectNyrsTopic(key: string): void {
      this.nyrsSelectedTopic = key
      if (!this.nyrsCurrentTopic?.subjectSwitch) this.nyrsSubject = ''
    },
    setNyrsSubject(subject: string): void {
      this.nyrsSubject = subject
    },
    async calcNyrs(): Promise<void> {
      const { nyrsQuestion: question, shownDate: date } = this
      if (!question) return
      const isWanted = this.expectAnswer('nyrs')
      let result: NyrsResult | null = null
      let error = ''
      try {
        result = await requestNianyuerishi({ ...question, date })
      } catch (reason) {
        error = failureText(reason)
      }
      // A reading of another question would be taken for the answer, so none stays after a failure.
      if (isWanted()) Object.assign(this, { nyrsResult: result, nyrsError: error })
    },
  },
})
