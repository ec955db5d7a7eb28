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

/** What the table of towns lacks, or has under another name: islands, and parts of towns where many Chinese live. */
export const partsAbroad = `塞班/塞班岛/美国塞班|Saipan|MP|15.19|145.75|Pacific/Saipan
北海道|Hokkaido|JP|43.06|141.35|Asia/Tokyo
法拉盛|Flushing|US-NY|40.77|-73.83|America/New_York
天普市|Temple City|US-CA|34.11|-118.06|America/Los_Angeles
阿卡迪亚|Arcadia|US-CA|34.14|-118.04|America/Los_Angeles
好市围|Hurstville|AU|-33.97|151.1|Australia/Sydney
宝活|Burwood|AU|-33.88|151.1|Australia/Sydney
车士活|Chatswood|AU|-33.8|151.18|Australia/Sydney
博士山|Box Hill|AU|-37.82|145.12|Australia/Melbourne
新宿/新宿区|Shinjuku|JP|35.69|139.7|Asia/Tokyo
涩谷/涩谷区|Shibuya|JP|35.66|139.7|Asia/Tokyo
池袋|Ikebukuro|JP|35.73|139.71|Asia/Tokyo`.split('\n')

/** Towns abroad whose names many a Chinese village or school begins with too. */
export const alsoAtHome = new Set('泗水 大田 高阳 富川 巴东 光州 城南 新山 自由'.split(' '))

/** 罗马花园, 巴黎春天, 汉城湖 and 威尼斯水城 are houses, shops and a lake in China. */
export const isAtHomeAfterTown = (rest: string): boolean =>
  /^(湖|水城|.{0,2}(花园|春天|广场|小区|家园|公馆|大厦|酒店|宾馆|商场|新城|小镇|山庄|别墅|假日|印象|风情|华府|豪庭|名苑))/.test(
    rest,
  )
