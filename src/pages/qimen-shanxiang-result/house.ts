import { readShanxiangPlate } from '@contracts/qimen/mountain-plate'
import { integer, number, text, type JsonRecord } from '@contracts/read'
import { defineComponent } from 'vue'
import type { Owner } from '@/components/qimen/owner-rows.vue'
import type { PartState } from '@/mixins/part-state'
import { qimenJobRunnerMixin } from '@/mixins/qimen/jobs'
import { qimenLayer } from '@/mixins/qimen/layer'
import { mountainLayer, sanbanLayer } from '@/mixins/qimen/mountain'
import { readResultParams } from '@/utils/charts/result-params'

interface Building {
  degree: number
  buildYear: number
  subJuIdx?: number
}

function readBuilding(params: JsonRecord): Building | null {
  const degree = number(params, 'degree', NaN)
  const buildYear = integer(params, 'buildYear', integer(params, 'year', 0))
  if (!(degree >= 0 && degree <= 360) || !buildYear) return null
  return { degree, buildYear, subJuIdx: integer(params, 'subJuIdx', undefined) }
}

const building = defineComponent({
  mixins: [qimenJobRunnerMixin],
  data: () => ({
    /** The owner's name, or what is asked about the house. */
    matter: '',
    /** The same as it was when the house was cast. */
    question: '',
    building: null as Building | null,
    /** The pillars of the years in which the man and the woman of the house were born. */
    nanMingGanzhi: '',
    nvMingGanzhi: '',

    showSanban: false,
    sanbanSide: 'xiang' as 'shan' | 'xiang',
    sanbanLayer: 'ren' as 'di' | 'ren' | 'tian',
  }),
  methods: {
    /** False when nothing was handed over, or no longer is kept. */
    takeBuilding(paramsKey: string): boolean {
      const params = readResultParams('qimen_shanxiang_result_params', paramsKey)
      this.building = params && readBuilding(params)
      if (!params || !this.building) return false
      this.matter = this.question = text(params, 'matter', '')
      this.nanMingGanzhi = text(params, 'nanBirthGanzhi', '')
      this.nvMingGanzhi = text(params, 'nvBirthGanzhi', '')
      return true
    },
    onMatterInput(matter: string): void {
      this.matter = matter
    },
    onSanban(side: string, layer: string): void {
      this.sanbanSide = side === 'shan' ? 'shan' : 'xiang'
      this.sanbanLayer = layer === 'di' || layer === 'tian' ? layer : 'ren'
    },
    onOwner(owner: Owner, pillar: string): void {
      if (owner === 'nan') this.nanMingGanzhi = pillar
      else this.nvMingGanzhi = pillar
    },
  },
})

const plate = defineComponent({
  mixins: [
    building,
    mountainLayer({
      name: 'plate',
      variant: 'standalone',
      building: ({ building: asked }: PartState<typeof building>) => asked,
    }),
  ],
})

const noOwners = () => ({ nan: '', nv: '' })

/** The building of the page, with its plate, its people and its hexagram. */
export const house = defineComponent({
  mixins: [
    plate,
    // Asked apart from the plate, which stays as it is whoever lives there.
    qimenLayer({
      name: 'owners',
      type: 'qimen-shanxiang',
      request({ building: asked, nanMingGanzhi, nvMingGanzhi }: PartState<typeof building>) {
        if (!asked || !(nanMingGanzhi || nvMingGanzhi)) return null
        const people = { nanBirthGanzhi: nanMingGanzhi, nvBirthGanzhi: nvMingGanzhi }
        return { action: 'chart', variant: 'standalone', ...asked, ...people }
      },
      read(answer): ReturnType<typeof noOwners> {
        const { nanMingPalaceInfo, nvMingPalaceInfo } = readShanxiangPlate(answer, { variant: 'standalone' })
        return { nan: nanMingPalaceInfo?.effect ?? '', nv: nvMingPalaceInfo?.effect ?? '' }
      },
      empty: noOwners,
      steady: true,
    }),
    sanbanLayer({
      name: 'sanban',
      variant: 'standalone',
      mountain: ({ plate: shown, showSanban, sanbanSide, sanbanLayer: layer }: PartState<typeof plate>) =>
        showSanban && shown
          ? { mountain: sanbanSide === 'shan' ? shown.shanName : shown.xiangName, layer }
          : null,
    }),
  ],
  computed: {
    /** "壬山丙向" */
    mountainText(): string {
      return this.plate ? `${this.plate.shanName}山${this.plate.xiangName}向` : ''
    },
    /** "阳遁一局" */
    juText(): string {
      if (!this.plate) return ''
      const { yinYang, currentJu } = this.plate
      return `${yinYang}遁${'一二三四五六七八九'[currentJu - 1] ?? ''}局`
    },
  },
})
