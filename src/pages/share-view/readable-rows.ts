import { isRecord, type JsonRecord } from '@contracts/read'
import { factText, isFirstOfLabel, wordIn, wordOf, type Fact } from './page-data'

/** Turns any chart's data into lines that a visitor can read. */

const mostRows = 20
const longestText = 199

/**
 * The names under which result pages keep things, and what people call these. Whatever isn't here, and isn't named in
 * Chinese, means nothing to a visitor.
 */
const fieldNames: Record<string, string> = {
  姓名: 'name clientName inputName',
  性别: 'gender',
  时间: 'datetimeStr dateTimeStr dateStr timeStr datetime solarStr dateDisplay birthTime birthDate',
  公历: 'solarDate',
  农历: 'lunarDate lunar lunarStr',
  节气: 'jieqi jieqiDisplay jieqiInfo',
  生肖: 'zodiac shengxiao',
  日主: 'dayMaster riYuan',
  空亡: 'kongWang kongwang xunkong rikong',
  马星: 'maXing yiMa',
  月将: 'yuejiang yueJiang',
  方式: 'method methodName',
  局: 'ju juInfo',
  值符: 'zhifu zhiFuDisplay',
  值使: 'zhishi zhiShi',
  本卦: 'benGua benGuaName',
  变卦: 'bianGua bianGuaName',
  互卦: 'huGua huGuaName',
  错卦: 'cuoGua',
  综卦: 'zongGua',
  卦名: 'guaName fullName hexName',
  上卦: 'upperGuaName',
  下卦: 'lowerGuaName',
  卦辞: 'guaci guaCi',
  爻辞: 'yaoci yaoCi',
  象辞: 'xiangci xiangCi',
  动爻: 'dongYao',
  地分: 'difen',
  将神: 'jiangShen',
  贵神: 'guiShen',
  人元: 'renYuan',
  课体: 'keType keTi keTiNames',
  用神: 'yongShen',
  体用: 'tiYong',
  牌阵: 'spreadName',
  牌面: 'cards cardNames',
  正逆: 'orientation',
  星座: 'xingzuoName sunSign',
  命宫: 'mingGong',
  身宫: 'shenGong',
  五行局: 'wuxingju',
  数理: 'number shu totalNumber',
  得分: 'score',
  五行: 'wuxing',
  吉凶: 'jixiong luck',
  等级: 'level levelName',
  诗曰: 'poem poetry',
  断语: 'duanci',
  解曰: 'explanation jieyue jieshuo',
  释义: 'meaning interpretation description',
  总论: 'summary zonglun',
  宜: 'yi suitable',
  忌: 'ji avoid',
  方位: 'direction fangwei',
  建议: 'advice suggestion',
  结论: 'conclusion verdict',
  内容: 'content text',
  标题: 'title',
}

const labels = new Map(
  Object.entries(fieldNames).flatMap(([label, names]) =>
    names.split(' ').map((name) => [name, label] as const),
  ),
)

const isChinese = (text: string) => /\p{Script=Han}/u.test(text)

/** "" for a name that only developers know. */
export const fieldLabel = (name: string): string => (isChinese(name) ? name : (labels.get(name) ?? ''))

export function readableRows(data: JsonRecord): Fact[] {
  return Object.entries(data)
    .flatMap(([name, value]) => (isRecord(value) ? membersOf(name, value) : [rowOf(fieldLabel(name), value)]))
    .filter(({ label, text }) => label && text && text.length <= longestText)
    .filter(isFirstOfLabel)
    .slice(0, mostRows)
}

/** Something with a name of its own, such as a hexagram, is told by it. */
function membersOf(name: string, members: JsonRecord): Fact[] {
  const ownName = wordIn(members, 'guaName', 'fullName', 'name')
  if (ownName) return [rowOf(fieldLabel(name), ownName)]
  return Object.entries(members).map(([member, value]) => {
    const path = [fieldLabel(name), fieldLabel(member)]
    return rowOf(path.every(Boolean) ? path.join('·') : '', value)
  })
}

function rowOf(label: string, value: unknown): Fact {
  const text = Array.isArray(value) ? value.map(wordOf).filter(Boolean).join('、') : factText(label, value)
  // Latin words are codes of the program, such as "maoyou".
  return { label, text: isChinese(text) || /\d/.test(text) ? text : '' }
}
