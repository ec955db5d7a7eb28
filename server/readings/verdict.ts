import { readAnswer, wordBeside } from '../../contracts/answer.ts'
import type { chartNames } from '../../contracts/chart-names.ts'
import { type JsonRecord } from '../../contracts/read.ts'
import { joined, labelled, texts, words } from './fields.ts'

/** What the page says to the question: whoever reads another answer in the chat trusts neither. */

/** Where each kind keeps its verdict, some with what it is about before it; older apps send no `answer`. */
const places: Record<keyof typeof chartNames, string[]> = {
  liuyao: ['jieshuoCore.verdict', 'jieshuoCore.keyReasons'],
  meihua: ['cankaoJiedu.scoreLabel', 'cankaoJiedu.sections.0.text'],
  jinkue: ['jieshuoCore.conclusion'],
  liuren: ['duanyu.verdict.toneLabel', 'duanyu.verdict.headline'],
  sanshi: ['combined_analysis.overallJudgment'],
  geomancy: ['verdict.label', 'verdict.summary'],
  lingqijing: ['gua.nameWithSuffix', 'gua.luck', 'summary.text', 'sections.1.text'],
  tarot: ['comprehensiveReading.verdict', 'comprehensiveReading.lead'],
  lenormand: ['overall.overview.verdict'],
  yapai: ['hexagram.name', 'hexagram.summary', 'hexagram.judge'],
  yicuojin: ['duanyuText'],
  yuzhishu: ['entry.title', 'entry.interpretation'],
  tuting: ['entry.note'],
  taigong: ['wuxingRelDesc'],
  shenshu: ['guaResult.guaShi.name', 'guaResult.guaShi.desc'],
  'heluo-lisu': ['gua.name', 'yao.name', 'tiawen'],
  wuxing: ['matterResults.0.text', 'matterResults.0.summary'],
  divination: ['result.modern', 'result.duanyu', 'result.text'],
  tiangang: ['chart.总论'],
  xunwu: ['chart.liurenFullText'],
  chuxing: ['currentResult.duanyu'],
  haoma: ['summary.level', 'summary.levelDesc', 'summary.verdict', 'summary.endComment', 'endAdvice'],
  'name-analysis': ['grade', 'suggestions'],
  quming: ['names.0'],
  tieban: ['前六段大运=xiantian.yuantang.plain', '后六段大运=houtian.yuantang.plain'],
  astrology: ['reading'],
  qizheng: ['overview'],
  wuyun: [
    'innateResult.primary.name',
    'compareResult.warnings',
    'compareResult.benefits',
    'compareResult.suggestions',
  ],
  mbti: ['report.overview'],
  qiazhi: [
    'chart.fortuneLabel',
    'chart.fortuneDetail.desc',
    'chart.duanyu',
    'chart.年月日时法.conclusion.summary',
    'chart.总论',
    'chart.liurenFullText',
  ],
  personality: ['typeDescription'],
  'mbti-match': ['level'],
  sukuyo: ['reading.0', 'reading.sections.0.text'],
  'sukuyo-match': ['relation.verdict', 'reading.0', 'relation.verdict.label', 'reading.sections.0.text'],
  // Their verdict comes as `answer` or from a teller of their own, or they have none.
  bazi: [],
  'bazi-mingli': [],
  'bazi-match': [],
  ziwei: [],
  'ziwei-mingshu': [],
  zeri: [],
  qimen: [],
  'qimen-chuantong': [],
  'qimen-shanxiang': [],
  'feigong-xiaoqimen': [],
  dadingshu: [],
  suzhan: [],
  harmonic: [],
  tongshefa: [],
  canping: [],
}

const placesOf = (panType: string): string[] =>
  Object.hasOwn(places, panType) ? places[panType as keyof typeof places] : []

const withoutStop = (text: string): string => text.replace(/。$/, '')

function wordsAt(chart: JsonRecord, place: string): string {
  const [path = '', label = ''] = place.split('=').toReversed()
  const list = texts(chart, path).map(withoutStop)
  const said = list.join(list.some((each) => each.length > 40) ? '\n' : '；') || words(chart, path)
  return label ? labelled(label, withoutStop(said)) : withoutStop(said)
}

/** Members that stand whole in the verdict need not come again with the chart. */
export const toldInVerdict = (panType: string): string[] =>
  placesOf(panType).filter((path) => !path.includes('.'))

const longest = 800

export function verdictOf(panType: string, chart: JsonRecord): string {
  const answer = readAnswer(chart.answer)
  if (answer) {
    const word = wordBeside(answer)
    return joined([answer.verdict + (word ? `（${word}）` : ''), ...answer.reasons, answer.time], '\n')
  }
  return joined(
    placesOf(panType).map((path) => wordsAt(chart, path)),
    '。',
  ).slice(0, longest)
}
