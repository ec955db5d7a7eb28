import { isRecord, type JsonRecord } from '../../../contracts/read.ts'
import { palaceOf, ring } from '../../methods/qimen/palaces.ts'
import { hourNoteIn, joined, labelled, records, texts, words } from '../fields.ts'

/** A plate, one line a palace: "乾六宫：阴 芮 死 天戊辛 地壬 所问：… 格局：… 克应：…". */

const troubles: [field: string, name: string][] = [
  ['menpo', '门迫'],
  ['jixing', '击刑'],
  ['rumu', '入墓'],
]

const patternsOf = (reading: unknown): string =>
  records(reading, 'gejuList')
    .map((pattern) => {
      const name = words(pattern, 'shortName') || words(pattern, 'name') || words(pattern, 'comboKey')
      const meaning = words(pattern, 'hanyi')
      return name && `${name}${words(pattern, 'geju')}${meaning && `（${meaning.replace(/。$/, '')}）`}`
    })
    .filter(Boolean)
    .join('、')

function tellPalace(palace: JsonRecord): string {
  const { interpretation: reading, problems } = palace
  const [sky, earth, hidden] = ['stemSky', 'stemEarth', 'yinGan'].map((name) => words(palace, name))
  const asked = records(reading, 'matter.items').map((item) => `${words(item, 'name')}在此宫`)
  const omens = records(reading, 'keyingItems').map((item) => words(item, 'duanyu').replace(/。$/, ''))
  return `${words(palace, 'name')}：${joined([
    ...['god', 'star', 'door'].map((name) => words(palace, name)),
    sky && `天${sky}`,
    earth && `地${earth}`,
    hidden && `隐${hidden}`,
    ...troubles.map(([field, name]) => isRecord(problems) && problems[field] === true && name),
    palace.showKongWang === true && '空亡',
    isRecord(reading) && reading.hasMaXing === true && '马星',
    labelled('所问', asked.join('、')),
    labelled('格局', patternsOf(reading)),
    labelled('克应', omens.join('；')),
  ])}`
}

const pillarsOf = (info: unknown): string =>
  joined(['year', 'month', 'day', 'hour'].map((name) => words(info, `sizhu.${name}`)))

const headOf = (info: unknown): string =>
  joined([
    words(info, 'ju'),
    labelled('四柱', pillarsOf(info)),
    labelled('空亡', words(info, 'kongWang')),
    labelled('值符', words(info, 'zhiFuDisplay') || words(info, 'zhiFu')),
    labelled(
      '值使',
      joined([words(info, 'zhiShi'), words(info, 'zhiShiPalace') && `${words(info, 'zhiShiPalace')}宫`], ''),
    ),
    labelled('马星', words(info, 'maXing')),
  ])

/** Another plate beside the board: its signs, without what its palaces mean, and without whose it is. */
const tellPlate = (name: string, plate: unknown): string =>
  records(plate, 'palaces').length
    ? joined(
        [
          `${name}：${joined([headOf(isRecord(plate) ? plate.chartInfo : null), hourNoteIn(plate)])}`,
          ...records(plate, 'palaces').map((palace) => tellPalace({ ...palace, interpretation: null })),
        ],
        '\n',
      )
    : ''

const besides: [pane: string, name: string][] = [
  ['mingpan', '命盘'],
  ['shipan', '当前时盘'],
  ['hecanPan', '合参盘（另起的一盘，只作对照）'],
  ['shanxiang', '山向盘'],
]

const tellHexagram = (hexagram: unknown): string => {
  const [before, after] = ['benGuaName', 'bianGuaName'].map((name) => words(hexagram, name))
  return before === after ? before! : `${before}之${after}`
}

const hexagramsOf = (panes: unknown): string =>
  isRecord(panes) && isRecord(panes.yangua) ? Object.values(panes.yangua).map(tellHexagram).join('、') : ''

/** The ten years of somebody's life in which he stands, and those around. */
function luckOf(chart: unknown): string {
  const at = Number(words(chart, 'currentDayunIndex') || -1)
  return records(chart, 'dayun')
    .slice(Math.max(0, at - 1), at + 3)
    .map((each) => `${words(each, 'startYear')}-${words(each, 'endYear')} ${words(each, 'pillar')}`)
    .join('、')
}

export function tellQimen(chart: JsonRecord): string[] {
  const { chartInfo, hecanPanes: panes } = chart
  const life = isRecord(panes) ? panes : { mingpan: chart.mingpan }
  return [
    joined([words(chart, 'dateStr'), words(chart, 'castBy'), words(chart, 'panMode')]),
    headOf(chartInfo),
    ...records(chart, 'palaces').map(tellPalace),
    labelled('大运', luckOf(chart)),
    labelled('演卦', hexagramsOf(panes)),
    labelled('命盘大运', luckOf(life.mingpan)),
    ...besides.map(([pane, name]) => tellPlate(name, life[pane])),
    labelled('门户', joined(['tianmen', 'dihu'].map((name) => texts(panes, `yuejiang.${name}`).join('、')))),
  ]
}

/** The palace in which a bearing lies, in degrees from north. */
const palaceAt = (degrees: number): string => palaceOf(ring[Math.floor(((degrees + 22.5) % 360) / 45)]!).name

/** The plate of a house, with where it sits and where it looks. */
export function tellHouse(chart: JsonRecord): string[] {
  const { house } = chart
  const degree = Number(words(chart, 'degree') || NaN)
  const sides: [side: string, mountain: string, degrees: number][] = [
    ['坐', words(house, 'shanName'), degree + 180],
    ['向', words(house, 'xiangName'), degree],
  ]
  const sideOf = ([side, mountain, degrees]: (typeof sides)[number]) =>
    `${side}${mountain}${degree >= 0 && degree < 360 ? `（${palaceAt(degrees)}）` : ''}`
  const owners = records(chart, 'owners').map((owner) =>
    joined([words(owner, 'label'), words(owner, 'text')]),
  )
  return [
    joined([words(chart, 'dateStr'), sides.map(sideOf).join(' ')]),
    headOf(house),
    ...records(chart, 'palaces').map(tellPalace),
    ...owners,
  ]
}
