import { soundsOf, type Sound } from '../../classics/characters.ts'

/** What nobody wants to hear when a name is called. A name fails when neighbours in it sound the same, tones too. */
const words = `
无知 无能 无德 无心 无情 无用 无志 无智 无望 无缘 无才 无良 无聊 无赖 无耻 无理 无礼 无识 无福 无寿 无家 无语 无成 无果 无诚 无信 无恒 无辜
无效 无故 无益 无奈 无名 无方 无道 无爱 无子 无趣 无力 无助 无望 无光 无明 无言 阳痿 早泄 肾虚 饭桶 犯贱 犯罪 犯人 犯法 假货 假仁 假义 假意 假话
假装 假正经 假善 假诚 胡言 胡来 胡闹 胡说 糊涂 胡扯 猪头 狗屎 苟且 白痴 白费 白干 白搭 白死 禽兽 赖皮 赖账 下流 下作 吓人 送终 送命
好色 负心 负义 腐朽 毙命 必死 阴险 阴暗 没用 没救 没心 没德 没才 没钱 没福 没命 失仪 失意 失忆 失明 失身 失音 遗失 逝世 尸骨 尸身 尸体 梦遗 流产 荡妇
情妇 轻浮 早死 猥琐 余孽 妓女 沐浴 木鱼 墓地 死鬼 讨厌 危险 未成 未遂 未婚 伪善 误事 误会 贪心 贪财 独眼 肚子疼 屎真香 猪一群 秽物 诬陷 污秽
神经 神经病 沉沦 沉没 撒谎 杀人 伤心 伤身 将死 浆糊 焦虑 骄傲 矫情 郁闷 逾期 余毒
黄书 黄色 黄片 高潮 高危 胡思 孙子 包子 马桶 马虎 马屁 马云 毓婷 美林 杜蕾
无守 监狱 死刑 寿衣 自慰 瘟疫 失智 失禁 失败 痰盂 抑郁 去死 找死 气死 累死 吓死 淹死 冤死 毒死 忌日 忌辰 牢狱 囚禁 老鼠 虚伪 流亡 伤亡 伤病 没落 废人 剩男 剩女
通缉 凶手 凶器 罹难 遇难 遇害 蛮横 晦气 丧气 丧命 脚气 仇人
肺炎 胃炎 肠炎 炎症 房事 离异 离婚 僵尸 湿疹 遗言
`
  .trim()
  .split(/\s+/)

/** These hurt so much that children find them whatever the tones: 范彤 is 饭桶, 史菲 is 是非. */
const worst = `
饭桶 是非 白痴 狗屎 妓女 荡妇 流产 阳痿 早泄 猪头 下流 下贱 下作 犯贱 犯罪 犯人 送死 送终 死尸 尸体 尸骨 死鬼 禽兽 废物 垃圾 放屁 屁股 王八 混蛋 笨蛋
傻子 傻瓜 短命 贱人 强奸 肥猪 粪便 大便 小便 尿壶 马桶 毒药 杀人 智障 弱智 痴呆 窝囊 骗子 流氓 吃屎 无赖 无耻 月经 鸡巴 乞丐
阴茎 阴道 睾丸 精子 精液 射精 遗精 避孕 堕胎 难产 痛经 艾滋 梅毒 淋病 性病 性器 肾虚 淫秽 淫妇 奸淫 意淫 卖淫 嫖娼 嫖客 胸罩 屁眼 鼻屎 肚子 有病
疯子 聋子 瞎子 瘸子 跛子 秃子 麻子 胖子 矮子 麻风 中风 瘫痪 肝炎 癌症 骨灰 骨折 墓碑 棺材 死胎 鬼胎 中毒 贩毒 吸毒 歹毒 妖精 变态 败类 畜生 太监 懒虫 蟑螂
母猪 公猪 野猪 死猪 土匪 汉奸 奸臣 奸细 流浪 侮辱 羞辱 耻辱 讨厌 贪婪 侏儒 斩首 断气 软蛋 缺德 卖身 卖血
`
  .trim()
  .split(/\s+/)

/** Whole names that are jokes. */
const jokes = `
肚子疼 屎真香 猪一群 假正经 假仁义 神经病 肚脐眼 脚后跟 卫生巾 狐狸精 负心汉 戴绿帽 操你妈 来月经 王八蛋 伪君子 二百五 下贱人 没出息 讨人厌 一场空
无能 无知 无德 无用 无情 无聊 胡闹 胡来 胡说 胡扯 糊涂 白搭 白干 白费 好色 负心 阴险 犯法 假货 贪财 贪心 撒谎 孙子
`
  .trim()
  .split(/\s+/)

/** What is heard of a syllable. */
export const toned = ({ initial, final, tone }: Sound) => `${initial}${final}${tone}`

const toneless = ({ initial, final }: Sound) => `${initial}${final}`

interface Heard {
  word: string
  sound: string
}

const soundIn = (chars: readonly Sound[], hear: (char: Sound) => string) => ` ${chars.map(hear).join(' ')} `

const heardAs = (list: string[], hear: (char: Sound) => string): Heard[] =>
  list.map((word) => ({ word, sound: soundIn(soundsOf(word, { isGiven: true }), hear) }))

let heard: { exactly: Heard[]; nearly: Heard[] } | undefined

/** The word that a name sounds like, or "". */
export function badSoundOf(chars: readonly Sound[]): string {
  heard ??= { exactly: heardAs(words, toned), nearly: heardAs(worst, toneless) }
  const [name, flat] = [soundIn(chars, toned), soundIn(chars, toneless)]
  const found =
    heard.exactly.find(({ sound }) => name.includes(sound)) ??
    heard.nearly.find(({ sound }) => flat.includes(sound))
  return found?.word ?? ''
}

/** Some syllables have no tone of their own in a word, as that of 子 in 肚子, and 一 changes its tone. */
const isHeardAs = (char: Sound, of: Sound, sign: string) =>
  toneless(char) === toneless(of) && (char.tone === of.tone || of.tone === 0 || sign === '一')

let laughedAt: { word: string; sounds: Sound[] }[] | undefined

/**
 * The word that a whole name is when it is called, tones too, or "". Somebody bears that name already: a part of it that
 * sounds like a word is nothing to tell him.
 */
export function jokeOf(chars: readonly Sound[]): string {
  laughedAt ??= [...worst, ...jokes].map((word) => ({ word, sounds: soundsOf(word, { isGiven: true }) }))
  const found = laughedAt.find(
    ({ word, sounds }) =>
      sounds.length === chars.length && chars.every((char, at) => isHeardAs(char, sounds[at]!, word[at]!)),
  )
  return found?.word ?? ''
}

/** Nobody calls a name good that people laugh at. */
export const mostForJoke = { sound: 20, total: 55 }
