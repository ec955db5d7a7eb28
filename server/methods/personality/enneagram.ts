import type { EnneagramResult } from '../../../contracts/personality.ts'
import { inTurns, lettersOf, readAnswers, versionOf, type Answers } from './sheet.ts'

/** Twelve statements for each type, written from what it wants and what it fears. */
interface EnneagramType {
  /** `weaknesses` are shown as the way to grow. */
  told: EnneagramResult['primaryType']
  statements: string[]
}

const types: EnneagramType[] = [
  {
    told: {
      color: '#4f6d7a',
      emoji: '⚖️',
      name: '完美型',
      en: 'Perfection',
      brief: '你心里有一把尺，总想让事情成为它该有的样子。别人看见你挑错，很少看见你先挑过自己多少遍。',
      strengths: ['认真', '守信', '一碗水端平', '精益求精'],
      weaknesses: ['允许八十分', '有火当天说', '先玩再收拾'],
      careers: ['质量管理', '法务', '校对编辑', '检验', '财务审核'],
    },
    statements: [
      '看见挂歪的画，我会伸手扶正。',
      '做错一件小事，我会在心里说自己好几遍。',
      '听到“差不多就行”，我心里不太同意。',
      '我常觉得，事情有一种应该有的样子。',
      '有毛病的东西，我宁可重做也不交出去。',
      '有人不守规矩，就算不关我的事，我也不舒服。',
      '事情没做完，我很难安心去玩。',
      '我常把火气忍住，因为觉得发火不对。',
      '要讲公平，对自己人也一样。',
      '我脑子里有个声音，老在检查我做得对不对。',
      '东西摆整齐了，我才静得下来。',
      '被人指出错处，我会难受很久。',
    ],
  },
  {
    told: {
      color: '#b0526b',
      emoji: '🤗',
      name: '助人型',
      en: 'Care',
      brief: '你总能先看见谁需要一把椅子。有人惦记，是你悄悄想要的回礼。',
      strengths: ['体贴', '热心', '会照顾人', '记得住喜好'],
      weaknesses: ['先问要不要帮', '练习开口求人', '留一晚给自己'],
      careers: ['护理', '客户关怀', '幼教', '社会工作', '接待统筹'],
    },
    statements: [
      '别人还没开口，我就看出他需要什么。',
      '一句“多亏有你”，能让我高兴一整天。',
      '很多人的喜好和难处，我都记得。',
      '回绝别人的请求，我会内疚。',
      '我帮过的人若是忘了我，我会失落。',
      '照顾起别人来，我常忘了自己也累。',
      '我喜欢做朋友有事时最先想到的那个人。',
      '开口求人，对我来说比帮人难得多。',
      '我看重的人今天冷淡，我会想是不是自己不好。',
      '送礼物时，我花很多心思猜对方喜欢什么。',
      '我希望身边的人离不开我。',
      '有人难过，我没法当作没看见。',
    ],
  },
  {
    told: {
      color: '#9a6212',
      emoji: '🏆',
      name: '成就型',
      en: 'Success',
      brief: '给你一座山，你先看登顶的纪录。你很会把事做成，只是偶尔忘了问，这座山是不是自己想爬的。',
      strengths: ['有冲劲', '效率高', '会展示', '适应快'],
      weaknesses: ['休息不算落后', '讲讲失败的事', '问问自己想要吗'],
      careers: ['销售管理', '品牌推广', '创业', '项目管理', '商业顾问'],
    },
    statements: [
      '我习惯给自己定目标，达到了再定一个。',
      '没有进展的一天，我会觉得白过了。',
      '我在意别人觉得我是不是出色。',
      '换个场合，我很快就能换上合适的样子。',
      '看得见名次和成绩的事，我更有劲。',
      '失败过的事，我不太愿意提。',
      '夸我能干，比夸我善良更让我高兴。',
      '忙起来，我会先把感受放到一边。',
      '我会留意同龄人都走到了哪一步。',
      '介绍自己时，我先想到做成过什么。',
      '有更快的办法到终点，我不会绕远。',
      '闲着没事做，我浑身不自在。',
    ],
  },
  {
    told: {
      color: '#7b5ea7',
      emoji: '🎭',
      name: '自我型',
      en: 'Self',
      brief: '你宁可真实地难过，也不愿热闹地敷衍。普通的日子里，你总在找只有自己才认得出的那一笔颜色。',
      strengths: ['真诚', '有品味', '感受细', '有创造力'],
      weaknesses: ['平常也有滋味', '先做再等心情', '数数已有的'],
      careers: ['写作', '视觉设计', '音乐', '摄影', '艺术教育'],
    },
    statements: [
      '我常觉得自己和周围的人不太一样。',
      '伤感的歌比欢快的歌更打动我。',
      '我不愿和别人穿得一样。',
      '过去的某个片段，我会反复回味。',
      '别人的生活里，好像总有我缺的那一样。',
      '我不想为了气氛假装高兴。',
      '我的心情有很多层，常常说不清。',
      '平平淡淡的日子过久了，我会闷得慌。',
      '我需要靠写、画或唱来表达自己。',
      '我常想，有没有人真正懂我。',
      '一段关系若不特别，我就提不起劲。',
      '我会为一个小小的美的细节停很久。',
    ],
  },
  {
    told: {
      color: '#2f5f8f',
      emoji: '🔭',
      name: '观察型',
      en: 'Insight',
      brief: '你看明白了才参加。时间和精力，你都算得很紧。',
      strengths: ['冷静', '钻得深', '客观', '不求人'],
      weaknesses: ['没想全也开口', '早点下楼', '让人知道近况'],
      careers: ['研究', '数据分析', '软件开发', '档案与图书', '技术写作'],
    },
    statements: [
      '我喜欢先看一阵，再决定要不要加入。',
      '和人相处久了，我像被抽空了一样。',
      '一个题目吸引了我，我会一直查到底。',
      '我不喜欢有人突然上门。',
      '我的时间和精力得省着用。',
      '没弄懂以前，我不愿意开口。',
      '问到私事，我会答得很短。',
      '知道得越多，我心里越踏实。',
      '我只要很少的东西就能过日子。',
      '场面激动起来，我想先退出来看看。',
      '我需要一个谁也不进来的房间。',
      '事后一个人回想，我才知道当时是什么感受。',
    ],
  },
  {
    told: {
      color: '#3f6b4f',
      emoji: '🛡️',
      name: '忠诚型',
      en: 'Loyalty',
      brief: '你到哪里都先留意安全。信一个人要很久，信了以后，风大雨大你都在。',
      strengths: ['可靠', '有准备', '重情义', '看得见风险'],
      weaknesses: ['也想想最好的情况', '信一次自己', '问清楚再担心'],
      careers: ['风险控制', '安全管理', '行政', '供应链', '公共服务'],
    },
    statements: [
      '做决定以前，我会先想最坏的情况。',
      '大事上，我喜欢有人一起拿主意。',
      '新认识的人，我要看一阵才信。',
      '出远门，我会多带几样以防万一的东西。',
      '自己人有难，我一定站在他那边。',
      '有人太热情，我会想他是不是另有打算。',
      '事情太顺利，我反而有点不安。',
      '规矩清楚的地方让我放心。',
      '我常反复问自己：这样真的行吗？',
      '一旦答应跟着谁干，我不会轻易走。',
      '到了陌生的地方，我会留意出口在哪儿。',
      '别人许过的话，我会看他做没做到。',
    ],
  },
  {
    told: {
      color: '#b3571d',
      emoji: '🎡',
      name: '活跃型',
      en: 'Joy',
      brief:
        '你手里总攥着三张票：一张在看，一张待会儿看，一张怕错过。找乐子是你的本事，难过的时候，它也是你溜走的后门。',
      strengths: ['乐观', '点子多', '适应快', '带动气氛'],
      weaknesses: ['留到最后一天', '难过也坐一会儿', '三样里挑一样'],
      careers: ['旅行策划', '产品创意', '媒体', '活动执行', '餐饮创业'],
    },
    statements: [
      '我手上总有好几个想去的地方。',
      '不开心的时候，我会马上找点好玩的。',
      '选了一样，我会惦记没选的那些。',
      '日程被排满，我就想溜。',
      '再糟的事，我也能讲出有意思的一面。',
      '同一件事做久了，我就想换。',
      '计划一次旅行，和旅行一样让我高兴。',
      '话题沉重起来，我会想办法岔开。',
      '朋友聚会没叫我，我会觉得错过了什么。',
      '点菜时，我爱多点几样，每样尝一口。',
      '别人说我有用不完的精力。',
      '我相信前面还有更好玩的。',
    ],
  },
  {
    told: {
      color: '#a33b2e',
      emoji: '🦬',
      name: '领袖型',
      en: 'Strength',
      brief: '你习惯站在风口，把身后的人挡住。硬气是给外人看的，自己人都知道你护短。',
      strengths: ['果敢', '有担当', '直来直去', '护得住人'],
      weaknesses: ['音量降一格', '说一次我也怕', '让别人也赢'],
      careers: ['企业经营', '工程总包', '谈判', '应急指挥', '律师'],
    },
    statements: [
      '有人想管着我，我会马上顶回去。',
      '没人做主的时候，我会站出来。',
      '有话我就直说，不喜欢绕。',
      '看见有人受欺负，我忍不住要出头。',
      '我不愿让人看见自己软弱。',
      '谈条件时，我不会先退。',
      '我宁可让人怕，也不愿被人小看。',
      '要么不做，做就用上全部力气。',
      '别人吞吞吐吐，我会不耐烦。',
      '我护着的人，谁也别想动。',
      '吵一架，对我来说反而痛快。',
      '我的事，得由我自己说了算。',
    ],
  },
  {
    told: {
      color: '#5b7040',
      emoji: '🍃',
      name: '和平型',
      en: 'Peace',
      brief: '跟你相处很舒服。两边的话你都听得进，只是自己的意见常常没说。',
      strengths: ['温和', '包容', '会调停', '让人放松'],
      weaknesses: ['先说自己想吃的', '要紧的排第一', '不同意就摇头'],
      careers: ['调解', '人事', '园艺', '心理支持', '客户服务'],
    },
    statements: [
      '只要大家不吵，我怎样都行。',
      '问我想吃什么，我常说随便。',
      '两边的道理，我都能听进去。',
      '该表态的时候，我常拖一拖。',
      '过惯了的日子，我不想改。',
      '心里不同意，我也会点头。',
      '要紧的事放着，我先去做不要紧的。',
      '别人说和我在一起很放松。',
      '有人催我，我嘴上答应，手上更慢。',
      '我很少发火，发了火自己也吓一跳。',
      '我容易跟着别人的打算走。',
      '有人要吵起来，我想找个地方躲开。',
    ],
  },
]

const edition = 1

export const keys = types.map((_type, place) => String(place + 1))

const statements = inTurns(
  types.map(({ statements: own }, place) => own.map((q) => ({ q, letter: keys[place]! }))),
  4,
)

export const version = versionOf(
  edition,
  statements.map(({ letter }) => letter),
)
export const questions = statements.map(({ q }) => ({ q }))

/** How many of a type's statements were agreed with. */
export type EnneagramScores = Record<string, number>

export function score(answers: Answers, answered: unknown): EnneagramScores {
  const letters = lettersOf(answered, keys)
  const read = readAnswers(answers, letters.length, [0, 1])
  return Object.fromEntries(
    keys.map((key) => [key, letters.filter((letter, place) => letter === key && read[place]).length]),
  )
}

export function report(scores: EnneagramScores) {
  const highest = Math.max(...keys.map((key) => scores[key]!))
  const [first, ...level] = keys.filter((key) => scores[key] === highest)
  const { told } = types[Number(first) - 1]!
  const alsoFirst =
    level.length > 2
      ? '好几型得分相同，这次看不出明显的偏向。'
      : level.length
        ? `${level.map((key) => `${key} 号${types[Number(key) - 1]!.told.name}`).join('、')}与它同分，也可以读一读。`
        : ''
  const enneagramResult: EnneagramResult = {
    primaryNum: Number(first),
    primaryType: { ...told, brief: told.brief + alsoFirst },
    allScores: types.map(({ told: { emoji, name, color }, statements: own }, place) => {
      const count = scores[keys[place]!]!
      const total = own.length
      return {
        num: place + 1,
        emoji,
        name,
        color,
        score: count,
        total,
        pct: Math.round((count / total) * 100),
      }
    }),
  }
  return { mbtiType: first!, typeName: told.name, enneagramResult }
}
