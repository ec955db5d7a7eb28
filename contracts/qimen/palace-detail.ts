import type { CastTime } from '../calendar.ts'
import { UnreadableField, asRecord } from '../read.ts'
import { figure, many, maybe, members, words, yes, type Of } from '../shape.ts'

/** What each palace of a board says: the compute type "qimen-main-detail", action "project". */

/** Which plate of the page: the main one, that of the hour or that of a life, which may be the main one itself. */
export type QimenPlateKind = 'main' | 'shi' | 'ming'

/**
 * The plate alone. Marks, rings and sayings are the server's own: it finds them anew, so that nothing has to be there
 * before a palace can be read.
 */
export interface QimenPalaceDetailRequest {
  action: 'project'
  contextKind: QimenPlateKind
  /** The stems and branches of the plate's pillars: yearGan … hourZhi, on a 刻盘 also keGan and keZhi. */
  chartInfo: Record<string, string>
  /** When it was cast for, or when somebody was born. */
  moment: CastTime
  /** What is asked, and by whom. */
  matter: string
  gender: string
  palaces: { id: number; star: string; door: string; god: string; stemSky: string; stemEarth: string }[]
}

/** The same board, for the answer to the question alone: `{answer}`, null without one. */
export interface QimenAnswerRequest extends Omit<QimenPalaceDetailRequest, 'action'> {
  action: 'answer'
  /** The pillar of the asker's year of birth, where it is known. */
  birthYearGanzhi?: string
}

const state = maybe(members({ zhuangtai: words, duanyu: words }))
const saying = members({ name: words, duanyu: words })
const stem = members({ char: words, detail: words })
const stemNote = maybe(members({ name: words, note: words }))
const stemPattern = maybe(
  members({ gejuName: words, guanxi: words, jixiong: words, duanyu: words, yingyong: words }),
)
const hostedStem = maybe(members({ char: words, detail: words, luogong: stemNote, luogongGeju: stemPattern }))

const acupoint = members({
  stem: words,
  /** "sky", "sky-hosted", "earth", "earth-hosted", "zhifu". */
  sources: many(words),
  xuewei: words,
  xueweiJianCheng: words,
  jingmai: words,
  qimai: words,
  guaWei: words,
  xueweiWeizhi: words,
  zhenshuBei: words,
  yaohua: words,
  jiezou: words,
})

/** Sections that have nothing to say are null or empty, and the dialog leaves them out. */
const detail = members({
  palace: members({ id: figure, name: words, fangwei: words, wuxing: words }),
  hasKongWang: yes,
  hasMaXing: yes,
  hasJiXing: yes,
  hasRuMu: yes,
  /** The signs of the matter asked that stand in this palace. */
  matter: maybe(members({ kind: words, items: many(members({ name: words, text: words })) })),
  /** On the plate of a birth: which side of the life the palace speaks of. */
  lifeNote: words,
  /** Heaven over earth stem. */
  gejuList: many(
    members({
      comboKey: words,
      shortName: words,
      name: words,
      jigong: yes,
      type: words,
      geju: words,
      hanyi: words,
      gushu: words,
      duanyu: words,
      miaoshu: words,
      xiangyi: words,
      yingyong: words,
    }),
  ),
  keyingItems: many(saying),
  keyingIsYongshen: yes,
  stemSky: stem,
  stemEarth: stem,
  stemSkyLuogong: stemNote,
  stemEarthLuogong: stemNote,
  stemSkyLuogongGeju: stemPattern,
  stemEarthLuogongGeju: stemPattern,
  jiGongStemSky: hostedStem,
  jiGongStemEarth: hostedStem,
  star: maybe(
    members({
      name: words,
      fullName: words,
      luogongZhuangtai: state,
      yuanming: words,
      description: words,
      xingqing: words,
      renwu: words,
      renti: words,
      xingyun: words,
    }),
  ),
  door: maybe(members({ name: words, fullName: words, description: words, luogongZhuangtai: state })),
  doorHexie: words,
  god: maybe(members({ name: words, fullName: words, description: words, xiandaiJiedu: words })),
  shenmenItems: many(saying),
  xingMenGua: maybe(members({ guaName: words, xingMen: words, text: words })),
  menGongGua: maybe(members({ guaName: words, menGong: words, text: words })),
  /** One for each branch of the palace. */
  yuejiangJianchu: many(
    members({
      zhi: words,
      yuejiangName: words,
      isTianmen: yes,
      yuejiangXiangyi: words,
      jianchuName: words,
      jianchuLuck: words,
      isDihu: yes,
      jianchuXiangyi: words,
      duanyu: words,
    }),
  ),
  sanweiBranches: many(
    members({
      zhi: words,
      guishenName: words,
      yuejiangName: words,
      gyRelation: words,
      guishenDuanyu: words,
      yuejiangDuanyu: words,
      gyNote: words,
    }),
  ),
  minggongXiangyi: maybe(members({ group: words, text: words, zhi: words, detail: words })),
  zhenjiuAnalysis: maybe(
    members({ items: maybe(many(acupoint)), skyZhenjiu: maybe(acupoint), earthZhenjiu: maybe(acupoint) }),
  ),
  zibaiFeixing: maybe(
    members({ name: words, nature: maybe(members({ description: words })), luogongDuanyu: words }),
  ),
  liurenGuishen: many(members({ name: words, info: maybe(members({ gainian: words })) })),
  ziweiMinggong: maybe(members({ name: words, info: maybe(members({ duanyu: words })) })),
})
export type QimenPalaceDetail = Of<typeof detail>

/** Some answers carry a single entry by itself. */
const listed = (value: unknown) => (value && !Array.isArray(value) ? [value] : value)

/** For servers that answer one palace alone. */
function readPalaceDetail(answer: unknown): QimenPalaceDetail {
  const raw = asRecord(answer)
  const read = detail({
    ...raw,
    liurenGuishen: listed(raw.liurenGuishen),
    yuejiangJianchu: listed(raw.yuejiangJianchu),
  })
  if (!read.palace.id || !Array.isArray(raw.gejuList) || !raw.stemSky || !raw.stemEarth)
    throw new UnreadableField('details')
  return read
}

/** One for each palace that was sent, in that order. */
export function readPalaceDetails(answer: unknown): QimenPalaceDetail[] {
  const { action, details } = asRecord(answer)
  if (action !== 'project' || !Array.isArray(details)) throw new UnreadableField('details')
  return details.map(readPalaceDetail)
}
