/**
 * Members of charts that say nothing to whoever asks, by name or as "parent.name": what the page draws, how it was
 * reckoned, and what stands in the chart once more.
 */
const named = {
  liuren: 'tianJiangInfo tianPan diPan duanyu.verdict',
  jinkue: 'promptSiwei assistInput conclusion kongSummary yongYaoQushi',
  liuyao: 'cuoGua zongGua jieshuoCore.verdict keyReasons',
  meihua: 'cuoGua zongGua yaociList scoreLabel',
  tuting: 'meta currentMonthReading calcBasis birth surname',
  yuzhishu: 'source first second',
  geomancy: 'focus shield counts verdict',
  lenormand: 'overall.love overall.work overall.money overall.person',
  astrology: 'input',
  qizheng: 'input',
  sukuyo: 'input calendar quadrant group groupRule palaces shape deity sutraCloth dayPlain sutraDay',
  'sukuyo-match': 'input people',
  jieyou:
    'tianPan pan tianGan liuQin base fortuneLevel cuoGua zongGua strokeSum chars xun zhanShi info.jieqi',
  tieban: 'dayun.hourZhi input tianDiShu inner outer summary birth.solarText birth.lunarText',
  'heluo-lisu': 'gua.upper gua.lower heluoNumbers guaName',
  wuyun: 'compareResult score',
  xunwu:
    'star28 officer xiaoliurenCourse xiaoliurenText star28Display officerDisplay liurenFullText sizhuDisplay',
  qiazhi:
    'star28 officer xiaoliurenCourse xiaoliurenText star28Display officerDisplay liurenFullText currentDisplay lunarDisplay timePalaces sizhuDisplay',
  'name-analysis': 'scores',
}

export const besideThePoint: ReadonlyMap<string, ReadonlySet<string>> = new Map(
  Object.entries(named).map(([panType, members]) => [panType, new Set(members.split(' '))]),
)
