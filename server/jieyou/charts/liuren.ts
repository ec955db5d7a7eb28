import type { JieyouLiurenPan } from '../../../contracts/jieyou.ts'
import { liurenView } from '../../methods/liuren/view.ts'
import type { Asked, CastChart } from '../charts.ts'
import { sayAnswer } from '../say-answer.ts'

export function cast({ moment, question, isMale }: Asked): CastChart<JieyouLiurenPan, null> {
  const { result, answer, kongWang, keTiNames, yinpanRows, sanChuanDisplay } = liurenView({
    moment,
    sunAhead: moment.sunAhead,
    isMale,
    matter: question,
    options: {
      guishenType: 'maoyou',
      huanJiangType: 'zhongqi',
      guirenQiufa: 'jiawugeng',
      shehaiType: 'mengzhongji',
    },
  })
  const { info, sanChuan, siKe, tianJiang, pan } = result
  const { chuChuan, zhongChuan, moChuan } = sanChuan
  const names = keTiNames.slice(0, 2).join('、')
  return {
    pan: {
      info: { ...info, kongWang },
      sanChuan,
      siKe,
      tianJiang,
      pan: { tianPan: pan.tianPan },
      tianGan: Object.fromEntries(yinpanRows.flat().map(({ tianPan, tianGan }) => [tianPan, tianGan])),
      liuQin: Object.fromEntries(sanChuanDisplay.map(({ dizhi, liuqin }) => [dizhi, liuqin])),
    },
    display: null,
    said: sayAnswer(answer),
    facts: `${names}课，三传${chuChuan}${zhongChuan}${moChuan}`,
  }
}
