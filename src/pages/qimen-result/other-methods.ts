import { defineComponent } from 'vue'
import type { MethodLink } from '@/components/chart/method-links.vue'
import { pageUrlWithQuery, palmUrl } from '@/utils/charts/record-reopen'
import { castStampQuery } from '@/utils/dates/cast-time'
import { leansOn } from '@/mixins/leans-on'
import { chart } from '@/mixins/qimen/chart'

/** The same matter or moment by other methods. */
export const otherMethods = defineComponent({
  mixins: leansOn(chart),
  computed: {
    methodLinks(): MethodLink[] {
      const { matter, chartInfo, moment } = this
      const withMatter = (name: string) => pageUrlWithQuery(`${name}/${name}`, { matter })
      const lesson = {
        ...castStampQuery(moment),
        difen: chartInfo.hourZhi || '子',
        difenMode: 'select',
        huanjiangMode: 'jiaojie',
        guirenMode: 'niuyang',
        guishenType: 'maoyou',
        matter,
      }
      return [
        { icon: 'qimen-chuantong', label: '传统奇门', url: withMatter('qimen-chuantong') },
        { icon: 'liuren', label: '大六壬', url: withMatter('liuren') },
        { icon: 'liuyao', label: '六爻', url: withMatter('liuyao') },
        { icon: 'jinkue', label: '金口诀', url: pageUrlWithQuery('jinkue-result/jinkue-result', lesson) },
        { icon: 'meihua', label: '梅花易数', url: withMatter('meihua') },
        { icon: 'ziwei', label: '紫微斗数', url: withMatter('ziwei') },
        { icon: 'qiazhi', label: '命宫占', url: palmUrl(moment) },
        { icon: 'wanianli', label: '万年历', url: '/pages/wanianli/wanianli' },
      ]
    },
  },
})
