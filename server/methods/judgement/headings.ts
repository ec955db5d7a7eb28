import { lunduanSubSections, type LunduanPlace } from '../../../contracts/bazi/lunduan-domains.ts'
import { wordingFor } from '../../classics/listener.ts'
import { listenerIn, type Judged } from './judged.ts'

/**
 * What the headings of 命书综述 are called for children and the old, whom most of them wouldn't fit. Of which time
 * something is told says the sentence below, but for two fields of life whose sentences are the same at any age.
 */
const wordings: Record<string, string | [child: string, late: string]> = {
  'destiny.level': ['将来能走多高', '这一生的格局'],
  'destiny.phase': '哪一步开始起势',
  'career.path': '适合做什么',
  'career.ability': '靠什么本事',
  'career.event': '和人一起做事',
  'career.title': '担多大的事',
  'wealth.level': '有多宽裕',
  'wealth.source': '财从哪里来',
  'wealth.stability': '守不守得住财',
  'wealth.asset': '钱怎么存',
  'wealth.risk': '钱上要防的事',
  'resource.path': '本事怎么换来收获',
  'resource.network': '谁肯帮你',
  'marriage.time': '人缘与喜事',
  'marriage.profile': '另一半的性情',
  'marriage.after': '和身边人相处',
  'marriage.risk': '相处要留意的',
  'family.parents': ['父母与家里', '父母与老家'],
  'family.elder': ['肯带你的长辈', '晚年靠谁'],
  'children.child': '和孩子的缘分',
  'children.edu': ['怎么带孩子', '孩子的性情与前程'],
  'study.exam': ['读书与考试', '当年的考试'],
  'study.skill': '学什么最快',
  'health.risk': '要多留意身体的时候',
  'disaster.accident': ['磕碰与安全', '出门与居家的安全'],
  'disaster.lawsuit': '口舌是非',
  'environment.place': ['将来往哪边最顺', '住处与方向'],
  'environment.industry': ['将来适合的行业', '当年适合的行业'],
}

export function headingOf(judged: Judged, { theme, subCategory }: LunduanPlace): string {
  const text = (lunduanSubSections[theme] as Record<string, string>)[subCategory]!
  const own = wordings[`${theme}.${subCategory}`] ?? text
  const [child, late] = typeof own === 'string' ? [own, own] : own
  return wordingFor(listenerIn(judged, judged.nowYear), { text, child, late })
}
