/** How people call the countries whose official names are longer, by their codes. */
export const shortCountries: Record<string, string[]> = {
  AE: ['阿联酋'],
  AU: ['澳洲'],
  BA: ['波黑'],
  BD: ['孟加拉'],
  ID: ['印尼'],
  KR: ['南韩'],
  SA: ['沙特'],
}

/** Their clocks differ. Washington and New York are towns as well. */
const states = `AK 阿拉斯加州 阿拉斯加
AL 亚拉巴马州 阿拉巴马州
AR 阿肯色州
AZ 亚利桑那州 亚利桑那
CA 加利福尼亚州 加利福尼亚 加州
CO 科罗拉多州 科罗拉多
CT 康涅狄格州 康州
DE 特拉华州
FL 佛罗里达州 佛罗里达 佛州
GA 佐治亚州 乔治亚州
HI 夏威夷州 夏威夷
IA 艾奥瓦州 爱荷华州
ID 爱达荷州
IL 伊利诺伊州 伊利诺伊 伊州
IN 印第安纳州 印第安纳
KS 堪萨斯州
KY 肯塔基州
LA 路易斯安那州
MA 马萨诸塞州 马萨诸塞 麻省 麻州
MD 马里兰州 马里兰
ME 缅因州
MI 密歇根州 密西根州 密歇根
MN 明尼苏达州 明尼苏达
MO 密苏里州
MS 密西西比州
MT 蒙大拿州
NC 北卡罗来纳州 北卡州 北卡
ND 北达科他州
NE 内布拉斯加州
NH 新罕布什尔州
NJ 新泽西州 新泽西
NM 新墨西哥州
NV 内华达州
NY 纽约州
OH 俄亥俄州 俄亥俄
OK 俄克拉荷马州
OR 俄勒冈州 俄勒冈
PA 宾夕法尼亚州 宾夕法尼亚 宾州
RI 罗得岛州
SC 南卡罗来纳州 南卡州 南卡
SD 南达科他州
TN 田纳西州
TX 得克萨斯州 德克萨斯州 得克萨斯 德克萨斯 得州 德州
UT 犹他州
VA 弗吉尼亚州 弗吉尼亚
VT 佛蒙特州
WA 华盛顿州
WI 威斯康星州
WV 西弗吉尼亚州
WY 怀俄明州`

export const americanStates = new Map(
  states.split('\n').map((row) => {
    const [code = '', ...names] = row.split(' ')
    return [code, names] as const
  }),
)

/** Islands that the table of towns lacks, or has under the name of a town; written as its rows are. */
export const islandsAbroad = `塞班/塞班岛/美国塞班|Saipan|MP|15.19|145.75|Pacific/Saipan
北海道|Hokkaido|JP|43.06|141.35|Asia/Tokyo`.split('\n')

/** Towns abroad whose names many a Chinese village or school begins with too. */
export const alsoAtHome = new Set('泗水 大田 高阳 富川 巴东 光州 城南 新山 自由'.split(' '))
