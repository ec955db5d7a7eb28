import { mount } from '@vue/test-utils'
import { beforeEach, expect, test } from 'vitest'
import { useFake } from '@/host/capability'
import { memoryStorage, scriptedHttp } from '@/host/fakes'
import { http } from '@/host/http'
import { storage } from '@/host/storage'
import ShareView from './share-view.vue'

/** What the result pages of these methods hold, in short. */
const pillars = {
  yearGan: '甲',
  yearZhi: '辰',
  monthGan: '丙',
  monthZhi: '子',
  dayGan: '戊',
  dayZhi: '寅',
  hourGan: '丁',
  hourZhi: '巳',
}
const line = { liuShenShort: '玄武', liuQin: '兄弟', diZhi: '未', yaoXiang: '--', fuShen: { a: 1 } }
const charts: [type: string, chartData: object, shown: string[]][] = [
  [
    'bazi',
    {
      activeTab: 'basic',
      timestamp: 643435500000,
      name: '林清越',
      gender: 2,
      basic: { ...pillars, timeGan: '壬', timeZhi: '戌', hourGan: undefined, unknownHour: false },
      hiddenGan: { year: [{ gan: '戊', shiShenSimple: '才' }] },
    },
    ['甲', '辰', '壬', '戌', '林清越', '女'],
  ],
  ['bazi', { 岁运: '水运太过', 有利: ['今年偏水'] }, ['岁运水运太过', '有利今年偏水']],
  [
    'qimen',
    {
      chartInfo: { ...pillars, ju: '阳遁1局', zhiFuDisplay: '天英星9宫', siHai: {}, sizhu: {} },
      palaces: Array.from({ length: 9 }, (_, index) => ({
        star: `天${'辅英芮冲禽柱任蓬心'[index]}`,
        door: '杜门',
        god: '六合',
        stemSky: '辛',
        stemEarth: '乙',
        stemSkyList: [{ char: '辛', color: '#000000' }],
      })),
    },
    ['阳遁1局', '巽四六合天辅辛杜门乙', '乾六六合天心'],
  ],
  [
    'liuren',
    {
      guishenType: 'maoyou',
      result: { info: { yueJiang: '丑' }, sanChuan: { chuChuan: '申' } },
      sizhu: pillars,
      sanChuanDisplay: [
        { liuqin: '子孙', tiangan: '庚', dizhi: '申', tianjiang: '青龙', tianjiangClass: 'good' },
      ],
      siKeDisplay: [{ tianjiang: '白虎', shang: '辰', xia: '酉' }],
      duanKeAnalysis: { keGeHints: [{ name: '元首' }] },
    },
    ['初传子孙庚申青龙', '白虎辰酉'],
  ],
  [
    'liuyao',
    {
      dayGanZhi: '戊寅',
      benGua: { guaName: '泽天夬' },
      bianGua: { guaName: '雷天大壮' },
      rawData: { yaoData: { yaoList: ['--'] } },
      yaoDisplay: [{ ...line, hasDong: true, yaoMark: '×', shiYing: '世' }, line],
    },
    ['泽天夬雷天大壮', '玄武兄弟未×世', '戊寅'],
  ],
  [
    'meihua',
    {
      readingLoading: false,
      serverReading: { steps: [{ text: '体克用' }] },
      methodName: '时间起卦',
      benGua: { fullName: '天地否', yao: [0, 0, 0] },
      duanyu: ['宜守不宜进。', { title: '应期', content: '三日之内。' }, { other: {} }, 7],
    },
    ['方式时间起卦', '本卦天地否', '论断1宜守不宜进。', '应期三日之内。', '论断47'],
  ],
  ['taigong', { steps: [{}], panMode: 'normal' }, ['太公排盘数据']],
]

beforeEach(() => void useFake(storage, memoryStorage()))

test.each(charts)('%s without a picture can be read', async (type, chartData, shown) => {
  const typeName = type === 'taigong' ? '太公' : type
  const data = { type, typeName, title: '排盘', datetimeStr: '', remark: '', snapshotUrl: '', chartData }
  useFake(http, scriptedHttp({ body: { success: true, data, msg: '' } }))
  const view = mount(ShareView, { data: () => ({ recordId: '7' }) })
  await view.vm.loadShareData()
  const text = view.text().replace(/\s+/g, '')
  for (const words of shown) expect(text).toContain(words)
  expect(text).not.toMatch(/object|undefined|null|false|[{}[\]]|maoyou|good/)
})
