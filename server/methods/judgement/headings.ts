import { lunduanSubSections, type LunduanPlace } from '../../../contracts/bazi/lunduan-domains.ts'
import { wordingFor } from '../../classics/listener.ts'
import { listenerIn, type Judged } from './judged.ts'

/**
 * What the headings of 命书综述 are called for whoever has that part of life ahead, and for whoever has it behind: the
 * sentences below don't say it again.
 */
const wordings: Record<string, [child: string, late: string]> = {
  'destiny.level': ['将来能走多高', '这一生的格局'],
  'destiny.phase': ['哪一步开始起势', '哪一步开始起势'],
  'career.path': ['将来适合做什么', '年轻时适合做什么'],
  'career.ability': ['将来靠什么本事', '当年靠什么本事'],
  'career.event': ['将来工作上的变化', '当年工作上的变化'],
  'career.title': ['将来担多大的事', '当年担多大的事'],
  'wealth.level': ['将来有多宽裕', '一生有多宽裕'],
  'wealth.source': ['将来财从哪里来', '一生财从哪里来'],
  'wealth.stability': ['将来守不守得住财', '一生守不守得住财'],
  'wealth.asset': ['将来钱怎么存', '钱怎么存'],
  'wealth.risk': ['将来钱上要防的事', '钱上要防的事'],
  'resource.path': ['本事怎么换来收获', '本事怎么换来收获'],
  'resource.network': ['谁肯帮你', '谁肯帮你'],
  'marriage.time': ['将来的姻缘', '年轻时的姻缘'],
  'marriage.profile': ['将来的另一半', '另一半的性情'],
  'marriage.after': ['将来两个人的日子', '年轻时两个人的日子'],
  'marriage.risk': ['将来两个人要留意的', '年轻时两个人要留意的'],
  'family.parents': ['父母与家里', '父母与老家'],
  'family.elder': ['肯带你的长辈', '晚年靠谁'],
  'children.child': ['将来和孩子的缘分', '和孩子的缘分'],
  'children.edu': ['将来怎么带孩子', '孩子的性情与前程'],
  'study.exam': ['读书与考试', '当年的考试'],
  'study.skill': ['学什么最快', '学什么最快'],
  'health.risk': ['要多留意身体的时候', '要多留意身体的时候'],
  'disaster.accident': ['磕碰与安全', '出门与居家的安全'],
  'disaster.lawsuit': ['口舌是非', '口舌是非'],
  'environment.place': ['将来往哪边最顺', '住处与方向'],
  'environment.industry': ['将来适合的行业', '当年适合的行业'],
}

export function headingOf(judged: Judged, { theme, subCategory }: LunduanPlace): string {
  const text = (lunduanSubSections[theme] as Record<string, string>)[subCategory]!
  const [child, late] = wordings[`${theme}.${subCategory}`] ?? []
  return child && late ? wordingFor(listenerIn(judged, judged.nowYear), { text, child, late }) : text
}
