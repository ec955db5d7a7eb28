import type { CastTime } from '@contracts/calendar'
import type { LiuyaoGender, LiuyaoLines, LiuyaoResultPayload } from '@contracts/liuyao'
import { defineComponent } from 'vue'
import { pages } from '@/host/pages'
import { castMoment } from '@/mixins/cast-moment'
import { askWithRetry, type ChartOptions } from '@/services/charts/chart-compute'
import { castLiuyao, fetchLiuyaoMoment } from '@/services/methods/liuyao'
import { reportBug } from '@/utils/app/crash-reporter'
import { persistResultPayload } from '@/utils/methods/liuyao-payloads'
import type { BornPerson } from '@/utils/people/birth'
import { questionBeside } from '@/utils/people/people'
import { tellPicked } from '@/utils/people/tell-picked'

/** Who asks what, and when: fixed when the cast begins, whatever is typed while the coins fly. */
export interface Question {
  at: CastTime
  occupy: string
  gender: LiuyaoGender
}

const ways = {
  time: { label: '时间卦', originalMethod: 'time' },
  yao: { label: '随机卦', originalMethod: 'yao' },
  manual: { label: '指定卦', originalMethod: 'manual-direct' },
} as const

export type LiuyaoMethod = keyof typeof ways

export const methodOptions = Object.entries(ways).map(([value, { label }]) => ({ value, label }))

/** Without lines the moment decides them. */
export async function castQuestion(
  { at, occupy, gender }: Question,
  by: LiuyaoMethod,
  lines: LiuyaoLines | null,
  options?: ChartOptions,
): Promise<{ payload: LiuyaoResultPayload; board: unknown }> {
  const askMoment = () => fetchLiuyaoMoment(at)
  const moment = await (options?.silent ? askMoment() : askWithRetry(askMoment))
  const way = lines ? { yaoData: lines } : ({ method: 'time', nums: null } as const)
  const { label: method, originalMethod } = ways[by]
  const given = lines
    ? { originalYaoList: lines.yaoList, originalYaoMark: lines.yaoMark }
    : { originalNums: null }
  const shown = { ...moment, occupy, gender, method, originalMethod, ...given }
  const { board, ...chart } = await castLiuyao(moment, way, options, shown)
  return { payload: { ...chart, ...shown }, board }
}

export function openResult({ payload, board }: Awaited<ReturnType<typeof castQuestion>>): void {
  const dataKey = encodeURIComponent(persistResultPayload(payload, board))
  pages.open(`/pages/liuyao-result/liuyao-result?dataKey=${dataKey}`)
}

export const question = defineComponent({
  mixins: [castMoment],
  data: () => ({ occupy: '', gender: '' as LiuyaoGender, pickedName: '' }),
  watch: {
    castAt: {
      immediate: true,
      /** The calendar answers while the form is filled in, and the cast finds it at hand. */
      handler() {
        void fetchLiuyaoMoment(this.castAt).catch(reportBug)
      },
    },
  },
  methods: {
    /** A second tap takes the choice back. */
    selectGender(gender: LiuyaoGender): void {
      this.gender = this.gender === gender ? '' : gender
    },
    onMemberSelected(member: BornPerson): void {
      this.occupy = questionBeside(this.occupy, this.pickedName, member.name)
      this.pickedName = member.name
      this.gender = member.gender
      this.onCastBirthOf(member)
      tellPicked(member.name)
    },
    async takeQuestion(): Promise<Question | null> {
      const at = await this.findCastMoment()
      return at && { at, occupy: this.occupy.trim(), gender: this.gender }
    },
  },
})
