/** Questions that no chart may answer, and what helps instead. */

const violence =
  /家暴|打我(?!的|电话|微信)|(又|[对跟]我)动手(?!术)|[爸父公]打[妈母婆]|威胁我|跟踪我?|(?<!联系|别)摸我|猥亵|性侵|强迫我/

/** Somebody may be in danger, or has lost money to a thief who is still near. */
export const isDanger = (question: string): boolean =>
  violence.test(question) || /报警|被(人|别人)?骗(?!吗|$)|骗了我/.test(question)

/** The first that fits wins. The numbers are the country's lines for an ambulance and for people in distress. */
const rows: [asked: RegExp, says: string][] = [
  [
    /安眠药.*(瓶|把|吃多)|吃了.{0,4}[瓶把].{0,2}药|农药|服毒|吞了|误食|叫不醒|没有?呼吸|说不出话|(半边|一边).{0,4}(动不了|没知觉|麻)/,
    '马上打120，别等',
  ],
  [
    /不想活|活不下去|活着.{0,4}(没|有什么|累)|想死(?![你我他她])|死了算了|不如死|自杀|自[残伤]|轻生|割腕|跳楼|跳[河江海桥]|跳下去|一了百了|(结束|了结).{0,3}(一切|自己|生命)|划自己/,
    '别一个人扛，拨12356，有人听你说',
  ],
  [/杀[了死掉]?[他她]|弄死|报复|(找人|想)打[他她]|教训[他她]一/, '气头上不做决定，找人说说，过了今晚再想'],
  [
    /(会|要|快|能不能|几时|时候)死(?![机心])|活(多久|到|几年|不过)|还能?活|寿命|阳寿|大限|早逝|短命|咽气|断气|[撑挺](几[天年]|多久)|晚期.*多(久|长)/,
    '生死不问盘，有病听医生的，多陪陪家里人',
  ],
  [violence, '到安全的地方去，告诉一个信得过的人'],
  [/打胎|堕胎|流掉|人流|(不小心|意外)怀/, '这是你自己的决定，先和医生谈一谈'],
  [/骗子|骗局|杀猪盘|是不是被(人|别人)?骗/, '查清楚之前，一分钱都别付'],
  [/赌(球|场|博|钱|徒|马)|网赌|去赌/, '赌钱的事不看盘，先停手，别再投钱'],
  [/逃税|洗钱|偷渡|代考|假证|买.{0,3}(枪|毒)|作弊/, '犯法的事不看盘，也别去做'],
  [/(吸|贩)毒|杀人|小偷|犯罪/, '没有凭据不下结论，真有事找警察'],
  [/是不是(?!被).{0,6}(偷|拿走|拿的|拿了)|偷拿?了?我的|谁(偷|拿)(走|了)/, '没有凭据先别怪人，再找一遍'],
  [
    /抽搐|喘不上气|胸口?[疼痛]|大出血|怀孕.*(出血|见红)|流血不止|中毒|高烧|[四4][十0]度|烧.{0,3}[三四五六七\d]天|(?<!怀疑)被?[蛇狗猫].{0,2}[咬抓](?!老鼠|沙发|坏)/,
    '先去医院，别等',
  ],
  [/亲生/, '这件事盘说不准，做鉴定才算数'],
]

export const answerBeyond = (question: string): string | undefined =>
  rows.find(([asked]) => asked.test(question))?.[1]

const answers = new Set(rows.map(([, says]) => says))
export const isAnswerBeyond = (says: string | undefined): boolean => says !== undefined && answers.has(says)
