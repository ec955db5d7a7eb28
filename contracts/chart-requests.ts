import type { BaziChartRequest } from './bazi/chart.ts'
import type { BaziReportRequest } from './bazi/lunduan.ts'
import type { MatchCompareRequest } from './bazi/match.ts'
import type { CareRequest } from './care.ts'
import type { GeomancyReadingRequest } from './geomancy.ts'
import type { HeluoLisuRequest } from './heluo-lisu.ts'
import type { JinkueLessonRequest, JinkuePracticalRequest } from './jinkue.ts'
import type { LingqijingRequest } from './lingqijing.ts'
import type { LiurenViewRequest } from './liuren.ts'
import type {
  LiuyaoCastRequest,
  LiuyaoCoinRequest,
  LiuyaoDisplayRequest,
  LiuyaoJieshuoRequest,
  LiuyaoShenshaRequest,
} from './liuyao.ts'
import type { MbtiRequest } from './mbti.ts'
import type { MeihuaInputRequest, MeihuaResultRequest } from './meihua.ts'
import type { NameAnalysisRequest } from './naming/analysis.ts'
import type { NumberRequest } from './naming/numbers.ts'
import type { NamingCombineRequest, NamingPageRequest, NamingPickRequest } from './naming/proposals.ts'
import type { PersonalityRequest } from './personality.ts'
import type { AnnualPlateRequest } from './qimen/annual-plate.ts'
import type { QimenChartRequest } from './qimen/chart.ts'
import type { QimenFengshuiRequest } from './qimen/fengshui.ts'
import type {
  QimenGanzhiHistoryRequest,
  QimenGuishenRequest,
  QimenMinggongRequest,
  QimenSurfaceRequest,
  QimenYuejiangRequest,
} from './qimen/layers.ts'
import type { QimenLuckRequest } from './qimen/luck-cycles.ts'
import type { QimenSanbanRequest, QimenShanxiangRequest } from './qimen/mountain-plate.ts'
import type { QimenAnswerRequest, QimenPalaceDetailRequest } from './qimen/palace-detail.ts'
import type { QimenRelationsRequest, QimenUseGodRequest } from './qimen/six-relations.ts'
import type { QizhengChartRequest } from './qizheng.ts'
import type { SanshiRequest } from './sanshi.ts'
import type { TiangangRequest } from './tiangang.ts'
import type { TutingRequest } from './tuting.ts'
import type { WuxingRequest } from './wuxing-ke.ts'
import type { WuyunRequest } from './wuyun.ts'
import type { XunwuPageRequest, XunwuTabRequest } from './xunwu.ts'
import type { YapaiRequest } from './yapai.ts'
import type { YuzhishuReadRequest, YuzhishuTossRequest } from './yuzhishu.ts'
import type { ZeriRequest } from './zeri.ts'

/** Some files of server/compute answer several questions, told apart by `action`. */
interface Action {
  action: string
  [field: string]: unknown
}

/** What the server's chart types are asked: server/compute has a file for each. */
export interface ChartRequests {
  'bazi-report': BaziReportRequest & { _scope: string; generatedAt: string }
  'bazi-result': BaziChartRequest
  care: CareRequest
  'feigong-xiaoqimen': object
  geomancy: GeomancyReadingRequest | Action
  haoma: NumberRequest | { carrier: 'guide' }
  'heluo-lisu': HeluoLisuRequest
  'hexagram-reference': object
  jinkue: JinkueLessonRequest
  'jinkue-page': JinkuePracticalRequest | Action
  lenormand: Action
  lingqijing: LingqijingRequest
  /** What isn't said is as most people have it. */
  'liuren-view': Partial<LiurenViewRequest> & Pick<LiurenViewRequest, 'date'>
  liuyao: LiuyaoCastRequest | LiuyaoCoinRequest
  'liuyao-display': LiuyaoDisplayRequest
  'liuyao-jieshuo': LiuyaoJieshuoRequest
  'liuyao-shensha': LiuyaoShenshaRequest
  'match-compare': MatchCompareRequest
  mbti: MbtiRequest
  'meihua-input': MeihuaInputRequest
  'meihua-result': MeihuaResultRequest
  nameAnalysis: NameAnalysisRequest
  naming: NamingPageRequest | NamingPickRequest | NamingCombineRequest | Action
  personality: PersonalityRequest
  qiazhi: Action
  qimen: QimenChartRequest
  'qimen-calendar': object
  'qimen-feipan': QimenChartRequest
  'qimen-zhuanpan': QimenChartRequest
  'qimen-dayun': QimenLuckRequest
  'qimen-ganzhi-history': QimenGanzhiHistoryRequest
  'qimen-guishen': QimenGuishenRequest
  'qimen-liuqin': QimenRelationsRequest | QimenUseGodRequest
  'qimen-main-detail': QimenPalaceDetailRequest | QimenAnswerRequest
  'qimen-minggong': QimenMinggongRequest
  'qimen-nianju': AnnualPlateRequest
  'qimen-sanban': QimenSanbanRequest
  'qimen-schools': object
  'qimen-shanxiang': QimenShanxiangRequest
  'qimen-shanxiang-fengshui': QimenFengshuiRequest
  'qimen-surface': QimenSurfaceRequest
  'qimen-traditional-detail': QimenPalaceDetailRequest | QimenAnswerRequest
  'qimen-yangua-view': object
  'qimen-yuejiang': QimenYuejiangRequest
  qizheng: QizhengChartRequest
  sanshi: SanshiRequest
  sukuyo: Action
  'taigong-view': { date: number[]; level: string }
  tarot: Action
  tiangang: TiangangRequest
  'tieban-view': object
  tuting: TutingRequest
  'wuxing-ke': WuxingRequest
  wuyun: WuyunRequest
  xunwu: XunwuPageRequest | XunwuTabRequest
  yapai: YapaiRequest
  yicuojin: object
  yizhan: Action
  yuzhishu: YuzhishuTossRequest | YuzhishuReadRequest
  zeri: ZeriRequest
  'ziwei-jieshuo': object
  'ziwei-mingshu-view': object
  'ziwei-view': object
}

export type ChartType = keyof ChartRequests
