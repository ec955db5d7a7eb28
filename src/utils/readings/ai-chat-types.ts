import { methodName, type chartNames } from '@contracts/chart-names'
import {
  historyEntryOfType,
  type HistoryKey,
  type HistoryRegistryEntry,
} from '@/utils/records/history-registry'
import { recordTypesOf } from '@/utils/records/record-methods'

/** What the AI page knows of each kind of chart that can be asked about. */

export interface AiChatType {
  name: string
  /** Of the list that holds the charts' records. */
  historyKey?: HistoryKey
  quickQuestions: string[]
}

export type AiChartType = keyof typeof chartNames

const questions: Record<AiChartType, string[]> = {
  qizheng: ['请解读此盘的重点', '命宫与命主星的状态如何', '哪些星曜的吉凶最明显', '当前行限需要注意什么'],
  astrology: [
    '请解读当前星盘的重点',
    '哪些相位和宫位最值得关注',
    '这些信息可以怎样用于实际生活',
    '请说明当前盘法的适用范围与局限',
  ],
  bazi: [
    '请详细分析此八字命局',
    '分析十神结构与格局用神',
    '分析事业财运方向',
    '分析婚姻感情状况',
    '分析健康与大运走势',
  ],
  'bazi-mingli': [
    '请按规则库输出完整命理论断报告',
    '我的财富层次与取财方式',
    '婚姻感情与应期年份',
    '健康需要留意的年份',
    '今年和明年的岁运应期',
  ],
  liuyao: [
    '请详细分析此卦象',
    '世爻和应爻之间的关系如何',
    '这件事的吉凶如何',
    '用神旺衰如何',
    '事情发展的时间节点',
  ],
  meihua: [
    '请详细解读此卦',
    '体卦和用卦谁强谁弱',
    '这件事的结果会怎样',
    '互卦与变卦提示了什么过程',
    '大约什么时候见分晓',
  ],
  jinkue: [
    '请详细解读此课',
    '四位之间的生克说明什么',
    '用爻旺衰对这件事有何影响',
    '事情能不能成',
    '应期大约在何时',
  ],
  ziwei: [
    '请详细解读此命盘',
    '命宫与三方四正的格局如何',
    '事业和财运适合怎样发展',
    '感情婚姻有什么特点',
    '当前大限需要注意什么',
  ],
  liuren: [
    '请详细解读此课',
    '三传说明事情怎样发展',
    '日干与日支的关系如何',
    '这件事的结果会怎样',
    '应期大约在何时',
  ],
  qimen: [
    '请详细解读此局',
    '值符值使落宫说明什么',
    '这件事的吉凶如何',
    '往哪个方位更有利',
    '什么时候行动合适',
  ],
  'qimen-chuantong': [
    '请详细解读此局',
    '用神落宫的状态如何',
    '这件事的吉凶如何',
    '往哪个方位更有利',
    '什么时候行动合适',
  ],
  tieban: ['请详细解读条文内容', '分析六亲信息', '分析婚姻事业走向', '分析人生关键节点'],
  tarot: ['请综合解读这次牌阵', '各张牌之间有什么联系', '这件事会怎样发展', '我现在可以做什么'],
  lingqijing: ['请详细解读此卦象', '卦辞原文的含义是什么', '这件事的吉凶如何', '我应该如何应对'],
  taigong: ['请详细分析此局命宫与运宫', '九宫八卦如何解读', '十二宫位信息综合分析', '此局吉凶与建议'],
  geomancy: ['请综合解读此次地占', '裁判与见证图形说明什么', '这件事的结果会怎样', '我应该注意什么'],
  yapai: ['请详细解读这次牙牌结果', '占诗和解曰的含义是什么', '这件事的吉凶如何', '我应该如何应对'],
  yuzhishu: [
    '请结合所问事项解读本爻诗、演和解签',
    '这条卦辞提示了怎样的发展方向',
    '原文中哪些句子与我的问题相关',
    '我应该如何应对',
  ],
  yicuojin: ['请详细解读这个卦象', '断语的含义是什么', '这件事的吉凶如何', '我应该如何应对'],
  tuting: ['请详细解读十二月断', '综合分析此次占卦结果', '这件事的吉凶如何', '我应该注意什么'],
  'feigong-xiaoqimen': [
    '请详细分析此局九宫布局',
    '命宫与青龙宫吉凶如何',
    '这件事的吉凶如何',
    '我应该注意什么',
  ],
  suzhan: ['请详细解读今日值宿', '这一天适合做什么', '值宿对所问之事有何提示', '我应该注意什么'],
  harmonic: ['请解读最突出的几个调波', '这些调波反映了哪些才能', '它们在人际中怎样表现', '我可以怎样运用'],
  tongshefa: ['请详细解读此年运卦', '运卦与世卦的关系如何', '这一年的大势怎样', '有哪些需要留意之处'],
  canping: ['请详细解读此条诗文', '诗中哪些句子说到事业', '婚姻与家庭有何提示', '我应该注意什么'],
  'heluo-lisu': ['请详细解读此卦条文', '当值爻位说明什么运程', '此命局的吉凶如何', '我应该注意什么'],
  sanshi: ['请综合解读三式', '三式的结论是否一致', '这件事的吉凶如何', '什么时候行动合适'],
  shenshu: ['请详细解读此卦断语', '这件事的吉凶如何', '卦象背后的启示是什么', '我应该如何应对'],
  lenormand: ['请综合解读这次牌面', '相邻的牌怎样互相影响', '这件事会怎样发展', '我现在可以做什么'],
  'qimen-shanxiang': ['请详细分析此山向局', '坐山朝向的吉凶如何', '九宫格局对风水的影响', '有何趋吉避凶建议'],
  'bazi-match': [
    '请详细分析两人八字合婚结果',
    '两人五行互补情况如何',
    '婚姻中需要注意什么',
    '如何化解不利因素',
  ],
  quming: ['请综合分析这些名字', '哪个名字与八字最相配', '名字的音形义各有什么特点', '取用时需要注意什么'],
  personality: ['请详细解读我的测试结果', '我的长处适合用在哪里', '与人相处时要注意什么', '给我几条成长建议'],
  mbti: ['请深入解读我的人格类型', '哪些工作环境适合我', '我在亲密关系中有什么特点', '给我几条成长建议'],
  'mbti-match': [
    '请深度分析我们的相处模式',
    '我们最容易在哪些事上起冲突，怎么化解',
    '给我们各自三条相处建议',
    '如何分工合作最高效',
  ],
  sukuyo: ['请详细解读我的本命宿', '我的性情与才能有什么特点', '哪些日子对我更有利', '我应该注意什么'],
  'sukuyo-match': ['请详细解读两人的宿曜关系', '我们相处时谁更主动', '最容易在哪里起摩擦', '怎样相处更长久'],
  'ziwei-mingshu': [
    '请概括这份命书的重点',
    '事业与财运部分怎样理解',
    '感情部分有什么提醒',
    '近几年需要留意什么',
  ],
  'name-analysis': ['请详细分析这个名字', '五格数理的吉凶如何', '名字的音形义有什么特点', '是否有改进的余地'],
  zeri: ['请分析所选日子的吉凶', '这个日子适合办什么事', '有没有更好的日子推荐', '日子与命主八字是否相合'],
  haoma: ['请详细分析这个号码', '号码中的磁场有什么影响', '对事业财运有何提示', '挑选号码时要注意什么'],
  tiangang: ['请详细解读此次指诀结果', '这件事的吉凶如何', '方位与时机建议', '我应该注意什么'],
  qiazhi: ['请详细解读此次占算结果', '这件事的吉凶如何', '六神落宫说明什么', '我应该如何应对'],
  chuxing: ['请分析今日出行吉凶', '哪个时辰出行最吉', '出行方位有何讲究', '需要注意什么'],
  xunwu: ['请分析失物可能的方位', '失物能否找回', '失物大概在什么位置', '何时寻找最佳'],
  wuxing: ['请详细解读此课结果', '这件事的吉凶如何', '课象背后的启示是什么', '我应该如何应对'],
  wuyun: ['请解读我的先天运气体质', '当前运气对健康的影响', '需要预防什么疾病', '养生调理建议'],
  divination: ['请详细解读此次易占结果', '这件事的吉凶如何', '断语背后的启示是什么', '我应该如何应对'],
  dadingshu: ['请综合解读此大定数盘', '重要定数条文如何解读', '本命卦与四柱说明什么', '我应该注意什么'],
}

/** 命理论断 is written on a chart of 八字, and kept with it. */
const recordOf = (key: string): HistoryRegistryEntry | undefined =>
  recordTypesOf(key === 'bazi-mingli' ? 'bazi' : key)
    .map(historyEntryOfType)
    .find((entry) => entry !== undefined)

export const aiChatTypeTable: Readonly<Record<string, AiChatType>> = Object.fromEntries(
  Object.entries(questions).map(([key, quickQuestions]) => [
    key,
    {
      name: methodName(key),
      historyKey: recordOf(key)?.key,
      quickQuestions,
    },
  ]),
)

export const aiTypeName = (key: string): string => methodName(key) || key || '排盘'

/** Their pages cast in several ways, and say as `typeName` which one it was. */
const namedByPage = new Set(['divination', 'liuren', 'qimen', 'qimen-shanxiang'])

/** The method of a chart. On other pages a `typeName` may be what came out, such as a type of people. */
export const methodNameOf = (panType: string, chart: { typeName?: unknown } | null): string =>
  String((namedByPage.has(panType) && chart?.typeName) || aiTypeName(panType))
