import { yapaiLevels, type YapaiHexagram } from '../../../contracts/yapai.ts'

/**
 * What three levels come to. The old book has a verse for each of the 125, but no copy of it could be had: these lines
 * are ours, one for each level at each place, and one for the way from the first to the last.
 */

/** By code, from 下下 up. The first draw is the beginning, the second the course, the third the end. */
const verses = [
  ['雪拥柴门欲出难', '雾锁津头且泊船', '云淡风轻日一竿', '春水初生绿满川', '风正潮平好放船'],
  ['桥断中途莫向前', '滩多石浅日将残', '不增不减旧家园', '路顺犹须缓着鞭', '不用扬鞭马自前'],
  ['风高及早收渔网', '夜长且等鸡声起', '到头仍是门前路', '收到八分应罢手', '待到秋成开谷库'],
]

const advice = [
  [
    '眼下不宜开始，过一阵再动手。',
    '一开始就有阻碍，等松动了再动。',
    '眼下动与不动差别不大，不必抢先。',
    '开头不错，先把分寸和期限说清楚。',
    '条件已经齐备，想做就可以动手。',
  ],
  [
    '走到一半容易断，随时准备收手。',
    '中途会拖延，或者有人作梗，要留出余地。',
    '没有大的起伏，守住手头的事就好。',
    '进行顺利，只是不要临时加码。',
    '有人相助，照原来的计划走就好。',
  ],
  [
    '很难如愿，早些了结，损失小些。',
    '来得迟，催也没有用。',
    '不赚不赔，和开头差不多。',
    '有所得，到八分就收。',
    '能够如愿，可以放心等结果。',
  ],
]
const places = ['开头', '经过', '结果']

const ways = {
  rising: { verse: '后来更比起初宽', advice: '越到后面越好，耐心比用力要紧。' },
  falling: { verse: '步步留心到岸边', advice: '越到后面越难，该定的趁早定下来。' },
  steady: { verse: '始终如一不须占', advice: '前后一致，不必为同一件事再占。' },
  mixed: { verse: '一番晴雨一番天', advice: '中间有起落，不要凭一时的好坏作决定。' },
}

/** Whatever the way, it says nothing against where it ends. */
function adviceFor(way: keyof typeof ways, end: number): string {
  if (way === 'falling' && end > 3) return '后劲不如开头，该定的趁早定下来。'
  if (way === 'rising' && end < 3) return '往后会松一点，眼下还不宜用力。'
  return ways[way].advice
}

function wayOf([first, second, third]: readonly [number, number, number]): keyof typeof ways {
  if (first === second && second === third) return 'steady'
  if (first <= second && second <= third) return 'rising'
  return first >= second && second >= third ? 'falling' : 'mixed'
}

/** By the sum of the three codes, the least first. */
const overall: [least: number, words: string][] = [
  [3, '诸事宜停'],
  [5, '阻多于顺'],
  [8, '顺阻参半'],
  [10, '顺多于阻'],
  [13, '诸事顺遂'],
]
const endings = ['结局不利', '结局迟缓', '结局平常', '结局见好', '结局圆满']

export function readingOf(codes: readonly [number, number, number]): YapaiHexagram {
  const way = wayOf(codes)
  const sum = codes.reduce((all, code) => all + code, 0)
  const [, tendency] = overall.findLast(([least]) => sum >= least)!
  return {
    name: codes.map((code) => yapaiLevels[code - 1]).join('·'),
    summary: `${tendency}，${endings[codes[2] - 1]}`,
    poem: [...codes.map((code, place) => verses[place]![code - 1]), ways[way].verse]
      .map((line, at) => line + (at % 2 ? '。' : '，'))
      .join('\n'),
    explain: [
      ...codes.map((code, place) => `${places[place]}：${advice[place]![code - 1]}`),
      adviceFor(way, codes[2]),
      '（诗句按三次的等级新写，不是《牙牌神数》的原诗。）',
    ].join('\n'),
    judge: '',
    note: '',
  }
}
