/** 一掌经 in our own words: what a star stands for, and what it says in each of the four palaces. */
export interface PalmStarText {
  luck: '吉' | '中' | '凶'
  nature: string
  detail: string
  /** Ancestors and childhood. */
  year: string
  /** Parents, siblings and youth. */
  month: string
  /** Marriage and the middle years. */
  day: string
  /** Children and old age. */
  hour: string
  /** Ten years under it, in a few words and in a sentence. */
  summary: string
  period: string
  advice: string
}

/** In the order of `palmStars`. */
export const palmStarTexts: PalmStarText[] = [
  {
    luck: '吉',
    nature: '尊重、正直',
    detail: '为人端正自重，待人有礼，遇难处常有人出手相助。越守本分，越得人信任。',
    year: '祖上有声望或重规矩，少年时受人看重。',
    month: '父母兄弟能相扶，青年时遇得着好师长。',
    day: '配偶端庄有主见，中年名声渐起。',
    hour: '一生靠信誉立身，子女知礼，晚年受敬重。',
    summary: '贵人相扶',
    period: '容易遇到赏识自己的人，宜求学、求职、求名。',
    advice: '受人之助，记得回报。',
  },
  {
    luck: '凶',
    nature: '磨炼、多思',
    detail: '聪明而多虑，凡事起步慢、波折多。离开出生地，耐心做一件事，反而越做越稳。',
    year: '祖业难倚，少年时多靠自己。',
    month: '与父母兄弟聚少离多，青年奔忙。',
    day: '成家早晚都好，夫妻贵在体谅，中年渐稳。',
    hour: '一生先苦后甜，为子女操心多，晚年重在保养。',
    summary: '先难后易',
    period: '事情容易拖延反复，宜守成、调养、理清旧账。',
    advice: '留足余地，量力而行。',
  },
  {
    luck: '吉',
    nature: '主见、担当',
    detail: '处事果断，能号召人，适合独当一面。听得进不同意见，成就更大。',
    year: '家中有能主事的人，少年早当家。',
    month: '兄弟之间多由自己拿主意，青年便有机会掌事。',
    day: '夫妻都有主张，分工清楚便和睦，中年得权。',
    hour: '一生有威信，子女能干，晚年说话仍有分量。',
    summary: '掌事得势',
    period: '职责加重，机会也多，宜升迁、创业、带人。',
    advice: '放手让别人也做主。',
  },
  {
    luck: '凶',
    nature: '变动、更新',
    detail: '出手大方，钱财来去都快，常要推倒重来。肯精打细算，破过之后能另起一番局面。',
    year: '祖产不易守住，少年时家境有起落。',
    month: '与兄弟在钱财上宜分清，青年花费大。',
    day: '夫妻宜共同理财，中年有一次大的变动。',
    hour: '一生白手起家，子女各有去处，晚年有自己的积蓄就安心。',
    summary: '破旧立新',
    period: '开支与变动都大，宜清理旧事、换新方向，忌担保借贷。',
    advice: '先存后花。',
  },
  {
    luck: '凶',
    nature: '机变、好胜',
    detail: '心思灵活，善于谋划，不肯落在人后。用在正事上是才干，用在人身上便招是非。',
    year: '家里人多事多，少年时早懂人情。',
    month: '兄弟朋友间有竞争，青年靠机智出头。',
    day: '夫妻贵在坦诚，中年防口舌。',
    hour: '一生在竞争里成事，子女聪明好强，晚年宜放宽心。',
    summary: '竞争多变',
    period: '对手多、变化快，宜谈判、攻关，忌卷入是非。',
    advice: '话说清楚，事留凭据。',
  },
  {
    luck: '吉',
    nature: '文采、好学',
    detail: '悟性高，喜读书写作，举止温和。学有专精，靠笔墨与口才都能立身。',
    year: '家中重教育，少年聪慧。',
    month: '得师友之益，青年宜求学应考。',
    day: '夫妻志趣相投，中年以学识得名。',
    hour: '一生与书有缘，子女好学，晚年不寂寞。',
    summary: '文书得利',
    period: '学习、考试、写作、签约都顺，宜进修。',
    advice: '学一样，成一样。',
  },
  {
    luck: '吉',
    nature: '宽厚、安稳',
    detail: '心宽量大，衣食不缺，做事不与人争。福气来得平稳，怕的是安逸久了不思进取。',
    year: '祖上有余荫，少年少受苦。',
    month: '父母慈爱，青年起步平顺。',
    day: '夫妻和气，中年家道丰足。',
    hour: '一生少大风浪，子女孝顺，晚年安享。',
    summary: '平稳有余',
    period: '收入安定，家事和顺，宜置业、成家、积蓄。',
    advice: '顺境里添一项本领。',
  },
  {
    luck: '凶',
    nature: '奔走、迁动',
    detail: '坐不住、走得远，在外的机会比家里多。奔波是常态，选对方向便能动中得财。',
    year: '祖上多迁徙，少年离家早。',
    month: '与父母兄弟各在一方，青年走南闯北。',
    day: '夫妻聚少离多，中年仍多搬动。',
    hour: '一生在路上的时候多，子女在外发展，晚年宜有固定居所。',
    summary: '奔走变动',
    period: '搬家、换工作、出远门的事多，宜往外开拓。',
    advice: '动身之前，先定好落脚处。',
  },
  {
    luck: '凶',
    nature: '独立、清静',
    detail: '喜清静，凡事靠自己，不爱热闹。适合研究与手艺，只是家人要常联系。',
    year: '早早自立。',
    month: '与兄弟来往淡，青年独自打拼。',
    day: '成家不急，中年要多说心里话。',
    hour: '一生凭自己，晚年宜多交朋友。',
    summary: '独自用功',
    period: '帮手少，适合钻研、进修和独立完成的事。',
    advice: '常给亲友留一段时间。',
  },
  {
    luck: '中',
    nature: '刚强、果断',
    detail: '有胆识，敢碰难事，脾气也急。习武、行医、做技术都合适，忌一怒之下作决定。',
    year: '家风刚直，少年好动，留意磕碰。',
    month: '与兄弟容易争执，青年敢闯。',
    day: '夫妻都刚强，中年要学会让一步。',
    hour: '一生以胆识成事，子女有主见，晚年宜收敛性子。',
    summary: '刚猛有为',
    period: '能攻下难关，也容易起冲突，宜技术、竞赛、开拓。',
    advice: '慢一步再开口，安全第一。',
  },
  {
    luck: '吉',
    nature: '技艺、巧思',
    detail: '手巧心灵，学什么像什么，靠一技之长不愁衣食。专守一门，胜过样样都会。',
    year: '家中有手艺或才艺的传统，少年多才。',
    month: '得朋友提携，青年以技艺立足。',
    day: '夫妻能共事，中年技艺成名。',
    hour: '一生有一技傍身，子女多才，晚年仍有事可做。',
    summary: '以技得财',
    period: '手艺、设计、表演方面有收获，宜拜师、考证、开店。',
    advice: '把一件作品做到最好。',
  },
  {
    luck: '吉',
    nature: '慈和、有恒',
    detail: '性情慈和，做事有始有终，根基稳而后劲足。平日多行善，福气随年岁增长。',
    year: '祖上多长寿，少年得长辈疼爱。',
    month: '家人和睦，青年稳步向前。',
    day: '夫妻能长久，中年健康平稳。',
    hour: '一生平和，子女贤良，晚年康宁。',
    summary: '平和长久',
    period: '起伏少，宜做长期的事：养身、置产、育人。',
    advice: '按部就班，不必求快。',
  },
]

/** Seven years of a child, of somebody at school and of old age, in the order of `palmStars`. */
export const palmChildYears = `
招人喜欢，长辈和老师都肯教。
走路说话慢半拍也不要紧，着凉要早添衣。
有主意，带着小伙伴玩，规矩要讲在前面。
玩具衣物费得快，搬家换环境时多陪几天。
机灵好胜，输了会闹，教着认输也算本事。
爱听故事，认字早，养成读书的习惯。
吃得香，睡得稳，家里气氛好。
坐不住，常跟着大人出门，看紧一点。
喜欢自己玩，多带去见同龄的孩子。
胆子大，爬高下低，留意磕碰。
手巧，画画、唱歌、搭东西都可以试。
长得稳，少生病，作息照常就好。`
  .trim()
  .split('\n')

export const palmYouthYears = `
有好老师带，读书考试都顺。
进步来得慢，基础打牢了就追得上。
当得了班长队长，带着大家做事。
换学校、换环境的时候多，适应得也快。
好胜心强，比赛有劲头，别和人赌气。
文科和写作出彩，考试发挥得好。
朋友处得来，功课不慌不忙。
常在外面跑，离家读书也合适。
喜欢一个人钻研，冷门的也学得深。
敢冲敢闯，运动时留意受伤。
手上的才艺有人看见，可以往深里学。
作息稳，心也稳，按部就班就好。`
  .trim()
  .split('\n')

export const palmLateYears = `
受晚辈敬重，有事常来请教。
身上容易乏，定期检查，旧账旧物慢慢理。
家里的大事还听你的，小事让晚辈做主。
家用和住处有变动，大笔的钱和家人商量着用。
闲话多，听过就算，不替人担保。
看书、写字、教孙辈都合适。
衣食安稳，家里热闹。
出门走亲戚、旅行的机会多，有伴同行更好。
清静的时候多，常和老友通个电话。
脾气容易急，走路上下楼慢一点。
手上有活，养花做菜都见功夫。
起居安稳，早睡早起就好。`
  .trim()
  .split('\n')

/** 六道, one for each place and the one across from it. */
export const realms = [
  ['佛道', '心地慈悲，重情义，愿意助人，也常得人相助。适合教育、医护一类的工作。'],
  ['鬼道', '心思深，想得多，劳碌在前、收成在后。宜少猜疑，把精神用在一件事上。'],
  ['人道', '平和谦让，懂得与人相处，成败多在人缘。宜守信用，广结善缘。'],
  ['畜道', '勤劳朴直，凡事靠力气和耐性，自成自立。宜量入为出，留意积蓄。'],
  ['修罗道', '好强能主事，敢争敢当，成就多在竞争之中。宜收住脾气，以理服人。'],
  ['仙道', '性情洒脱，爱清闲，有书卷气。宜做自己喜欢的事，忌有始无终。'],
] as const

export const realmVerse = `十二个位置轮回数，落在哪里是哪里。
佛道重情肯助人，鬼道多思多费力。
人道平和得人缘，畜道勤恳靠自己。
修罗好强能主事，仙道清闲爱学艺。`

export const palmRules = [
  '时宫之星即命宫，为一生之主；年、月、日三宫为辅，看它们扶主星还是伤主星。',
  '同一颗星重见，性质会变：厄、破、奸、刃两重反而转好，贵、艺、寿重见反而减色。',
  '男命不喜孤、驿，四宫中有福、贵便无妨；女命不喜破、刃、厄，有权星能兴家。',
  '行运七年一宫，从时宫的下一宫起；流年从该运之宫起，一年一宫。',
]

/**
 * What a man's and a woman's chart are each looked at for, in the order told. `stars` go by the sign after 天. A rule
 * holds where one of them stands in the chart, `with` one of the helpers or without any; `twice` asks for two palaces.
 */
interface SexRule {
  stars: string
  with?: string
  without?: string
  twice?: true
  text: (found: string) => string
}

export const sexRules: { man: SexRule[]; woman: SexRule[]; clear: { man: string; woman: string } } = {
  man: [
    {
      stars: '孤驿',
      with: '福贵',
      text: (found) => `男命先看孤、驿。见${found}，又有福、贵同在：出门在外有人照应。`,
    },
    {
      stars: '孤驿',
      without: '福贵',
      text: (found) => `男命先看孤、驿。见${found}而没有福、贵：事业多靠自己，家里要常联系。`,
    },
    { stars: '贵', twice: true, text: () => '天贵重见：名声先到，实惠晚些才来。' },
    { stars: '权', twice: true, text: () => '天权重见：说话有分量，真正掌事要等一等。' },
  ],
  woman: [
    {
      stars: '破刃厄',
      with: '权',
      text: (found) => `女命先看破、刃、厄。见${found}，有天权镇住：难事到你手里能办成。`,
    },
    {
      stars: '破刃厄',
      without: '权',
      text: (found) => `女命先看破、刃、厄。见${found}而没有天权：钱财留一份在自己名下。`,
    },
    { stars: '权', text: () => '有天权：有主见，家人也因你得力。' },
    { stars: '文艺', text: (found) => `有${found}：心思巧，学东西快。` },
    { stars: '福贵寿', text: (found) => `有${found}：根基稳实。` },
    { stars: '贵', twice: true, text: () => '天贵重见：迟早受人敬重。' },
    { stars: '驿', twice: true, text: () => '天驿重见：在外奔走，走出身份来。' },
  ],
  clear: {
    man: '男命先看孤、驿。这两颗星都不在，亲友离得近，遇事有人商量。',
    woman: '女命先看破、刃、厄。这三颗星都不在，少有大起大落。',
  },
}

/** What a star turns into where two, three or four palaces hold it, in the order of `palmStars`. */
export const repeatedStars: [isGood: boolean, text: string][][] = [
  [
    [false, '名望多于实惠，宜早备一项谋生的本领。'],
    [false, '名望虽高，仍须自己谋生。'],
    [true, '衣食丰足，与子女的缘分要多用心。'],
  ],
  [
    [true, '重叠反不为害，先苦后甜。'],
    [true, '灾厄转轻，衣食有余。'],
    [true, '衣食有余，家里热闹。'],
  ],
  [
    [true, '庄重正大，言出有信。'],
    [true, '威望更重，宜掌大事。'],
    [true, '事事做主，记得让人分担。'],
  ],
  [
    [true, '破处反稳，衣食有着落。'],
    [false, '家业难聚，最忌担保与投机。'],
    [false, '花费要省着，积蓄与身体都早作打算。'],
  ],
  [
    [true, '机心化为正直，可当大事。'],
    [false, '精于算计，容易失去人心。'],
    [false, '易惹官司与破耗，凡事守法守约。'],
  ],
  [
    [true, '文才得用，名利都有。'],
    [false, '学问多而钱财少，宜以所学谋生。'],
    [false, '一头扎进书里，陪家人的时候少，眼睛也累。'],
  ],
  [
    [true, '早得名位；夫妻之间要多体谅。'],
    [false, '身体长健，福气却来得慢。'],
    [true, '衣食充裕，一生不缺。'],
  ],
  [
    [true, '奔波渐息，反得安稳。'],
    [false, '迁动太多，难有地位，宜守住一行。'],
    [true, '常得手下人出力。'],
  ],
  [
    [true, '孤而不孤，儿孙有靠。'],
    [false, '要给家人多留时间。'],
    [false, '日子靠两个人一起撑，一同持家就稳。'],
  ],
  [
    [true, '刚中带慈，肯帮人。'],
    [true, '有权有威，能成大事。'],
    [false, '权重而耗身，最要保养。'],
  ],
  [
    [false, '一心在技艺上，家人容易受冷落。'],
    [false, '样样想学，反而不精。'],
    [false, '起落多，专守一门才成。'],
  ],
  [
    [false, '朴实迟缓，慢慢来反而稳当。'],
    [true, '喜清修，年岁长。'],
    [false, '离开祖居，清俭而好善。'],
  ],
]

/** What the other palaces do to the star of the hour. Stars go by the sign after 天. */
export const companions: Record<string, [stars: string, isGood: boolean, text: string][]> = {
  贵: [
    ['权驿', true, '名利都来，荣显有望'],
    ['孤厄破刃', false, '名位容易受挫，得意时多留退路'],
  ],
  厄: [
    ['权贵', true, '灾厄减轻，能居人前'],
    ['破刃', false, '难事容易凑到一起，量力而行'],
    ['孤驿奸', false, '事情来得慢，多在外地忙'],
  ],
  权: [
    ['贵福文寿', true, '人人敬重'],
    ['厄破孤驿', false, '出力多而积聚少'],
  ],
  破: [
    ['权贵福', true, '耗散有度，家计平稳'],
    ['驿刃孤厄', false, '做事费力，钱也不容易攒下'],
  ],
  奸: [
    ['贵福', true, '机变用在正处，财物丰足'],
    ['权刃', false, '好胜心重，待人要宽'],
    ['孤厄破驿', false, '容易和人比较，放宽心就好'],
  ],
  文: [
    ['贵福艺', true, '读书考试都顺手'],
    ['权刃', true, '文武兼长'],
    ['破厄孤驿', false, '会的多，专精一门才显'],
  ],
  福: [
    ['权刃', true, '家中丰足有余'],
    ['驿孤奸破', false, '福气来得慢些，待人大方就好'],
  ],
  驿: [
    ['福权贵刃寿文', true, '走到哪里都受礼待'],
    ['孤破厄', false, '漂泊不定，宜早定居所'],
  ],
  孤: [
    ['权福贵寿', true, '孤中有靠，先难后好'],
    ['破驿奸厄刃', false, '在外少依靠，要多交可信的朋友'],
  ],
  刃: [
    ['权贵福', true, '刚强而有礼'],
    ['孤破奸厄', false, '胆大心粗，防受伤'],
  ],
  艺: [
    ['权贵福文寿', true, '刚柔相济，技艺有成'],
    ['孤', true, '宜清修或守独门技艺，能出众'],
    ['破厄', false, '学艺容易半途而废'],
  ],
  寿: [
    ['权福贵刃', true, '宽厚而福寿绵长'],
    ['孤破厄', false, '身体硬朗，衣食平平'],
  ],
}

/** Two stars that work against each other wherever they stand. */
export const starPairs: [pair: string, text: string][] = [
  ['贵驿', '多劳碌'],
  ['破文', '起步多挫折，早些养成好作息'],
  ['权孤', '在家的日子少，多和家人联系'],
  ['艺奸', '钱财守不牢，走捷径要吃亏'],
  ['刃厄', '留意身体和手脚磕碰'],
]

/** By the lunar month of birth. */
export const monthTexts = [
  '常得贵人引路，做事仔细，家庭和睦。',
  '性情温和，亲戚往来少，中年财力渐丰。',
  '宽厚能忍，早年平平，越往后越好。',
  '心思不定，朋友多，不靠祖业，自立门户。',
  '待人和善，办事有威信；两口子要多留时间相处。',
  '手巧通达，不守祖业而另有所成，谋算不必过细。',
  '心善，做事仔细，早年平平，中年以后兴旺。',
  '眼明心正，通情达理，离开家乡发展更好。',
  '性子刚，易惹口舌，贵在耐心；成家偏晚。',
  '不急不慢，先难后易，衣食够用。',
  '性急而聪明，多谋有权，中年以后转旺。',
  '操心多，说话直，钱财多从外地来。',
]

/** By the branch of the hour of birth. */
export const hourTexts = [
  '性急好强，主意常变，家业靠自己挣来。',
  '有势有力，敬重长者，晚年安好。',
  '离开家乡方好，早年平平，晚年得财。',
  '亲人帮手少，前半生多有反复，晚年安稳。',
  '聪明伶俐，早年有财，中年破耗，后来又挣回。',
  '聪明早发，衣食有余，家业自己立成。',
  '待人和气，改换祖业，早年中年都顺。',
  '前半生辛苦，中年有一次波折，晚年财禄有余。',
  '离开祖居为吉，早年反复，晚年大好。',
  '为人敦厚，早年起落，往后渐稳。',
  '清秀开朗，聪明，早年中年平顺。',
  '心直口快，祖业难守，晚年大好。',
]

/** 值日星: six stars take turns over the days of a lunar month, from the first on. */
export const dutyStars: [name: string, text: string][] = [
  ['太阳', '衣食有余，年轻时平常，晚年最好。'],
  ['太阴', '秀气聪明，亲人难以倚靠，凭自己成立。'],
  ['天武', '离开祖业另立家门，子女早早自立，晚年显达。'],
  ['天母', '学得多、做完的少，中年防口舌，晚年得财。'],
  ['天皇', '伶俐而独立，钱财不缺，一生中平。'],
  ['太乙', '多才多艺，早年得名，中年平稳，晚年财旺。'],
]

/** Organs that tradition gives to an element. */
export const elementOrgans: Record<string, [organs: string, care: string]> = {
  水: ['肾与泌尿', '多喝水，少熬夜，注意腰部保暖'],
  火: ['心脏与眼睛', '少动气，按时休息，别久看屏幕'],
  木: ['肝胆与筋骨', '早些睡，多舒展，别久坐'],
  金: ['肺与呼吸道', '避烟尘，换季时留意咳嗽'],
  土: ['脾胃', '三餐定时，少吃生冷'],
}
