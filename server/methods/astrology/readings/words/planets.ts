import type { AstrologyAngle, AstrologyPointKey } from '../../../../../contracts/astrology.ts'
import { lineOf, type Line } from '../../../../classics/listener.ts'

/** What somebody is like in whose chart a planet leads. */
export const leadingWords: Partial<Record<AstrologyPointKey, Line>> = {
  Sun: lineOf(
    '你需要有一件事是自己说了算的，目标明确时很有精神，目标不明时做什么都提不起劲。 | 有一件事归你自己说了算，就特别有精神。',
  ),
  Moon: lineOf('你受环境和身边人的影响很快，也因此特别会照顾气氛。 | 身边的人怎么样，你马上感到，也爱哄人。'),
  Mercury: lineOf(
    '你靠想、说、写过日子，消息和主意都从你这里经过，脑子停下来反而不习惯。 | 爱想、爱说、爱问，闲下来反而不习惯。',
  ),
  Venus: lineOf(
    '你很清楚什么好看、什么让人舒服，人缘常替你开路，难的是说出会让人失望的话。 | 什么好看、什么舒服，一下就挑得出来，大家也喜欢你。',
  ),
  Mars: lineOf(
    '你身上有一股推着事情走的力，遇到阻碍先想怎么过去；闲着不动就容易发火。 | 你有一股往前冲的劲，闲着不动就容易发脾气。',
  ),
  Jupiter: lineOf(
    '你把事情往大处看，也愿意相信会好起来，别人在你这里得到鼓励；要留心的是答应得太多。 | 你爱笑，也相信什么都会好起来；答应得太多，要大人帮着记。',
  ),
  Saturn: lineOf(
    '你很早就学会担事，做什么都给自己定一条线；别人觉得你稳，你自己知道那是一点点练出来的。 | 你懂事早，做什么都想做对；做错了不要紧，这句话要常听到。',
  ),
  Uranus: lineOf(
    '你很难照着现成的样子活，越是大家都说该如此，你越要自己想一遍，改变之后常有起色。 | 大家都这样，你偏要自己想一遍，常想出新玩法。',
  ),
  Neptune: lineOf(
    '你的感受力很细，容易进入别人的处境，也容易被一个梦想带走；有个固定的落脚处，这份天分才用得上。 | 你感觉细，爱做梦，容易跟着故事走；每天有固定的钟点，心就稳。',
  ),
  Pluto: lineOf(
    '你对表面的说法没有兴趣，遇事要看到底；几次大改变之后，你每次都换了一种活法。 | 你遇事要看到底，哄是哄不过去的，讲真话才信。',
  ),
}

/** When a planet leads from a sign that doesn't suit it: seen by others, and still hard to use. */
export const hinderedWords: Partial<Record<AstrologyPointKey, Line>> = {
  Sun: lineOf(
    '不爱抢光：你有分量，却习惯先看别人的意思，不必让得太快 | 不爱抢在前面：总先看别人的意思，想要就说出来',
  ),
  Moon: lineOf(
    '不容易软下来：你感受很深，却先自己扛，难过时可以不讲道理 | 不容易软下来：难过也忍着，哭一哭没关系',
  ),
  Mercury: lineOf(
    '看得宽、抓不细：你的话有人听，数目和日期却要再查一遍 | 看得宽、抓不细：爱说大事，小事要大人帮着记',
  ),
  Venus: lineOf(
    '不会客套：你的喜欢很浓，人情上的弯转得慢，真话可以说得软一些 | 不会客套：喜欢就是喜欢，不喜欢也写在脸上',
  ),
  Mars: lineOf(
    '不能直冲：你有劲，却常要绕着用，想明白为什么出力，才使得上 | 不能直冲：有劲也要等一等，告诉你为什么，你就肯做',
  ),
  Jupiter: lineOf(
    '常被琐事缠住：机会不少，信心却打折，一次一件最好 | 常被小事缠住：想做的多，一次做一样最好',
  ),
  Saturn: lineOf(
    '站得不稳：你担得起事，却常怀疑自己够不够格，做成的事就是证明 | 站得不稳：总怕自己做不好，做成一样就夸一样',
  ),
}

/** Where in life a planet next to an angle is met. */
export const angleWords: Record<AstrologyAngle, Line> = {
  ascendant: '它贴着上升，别人一见面就感觉得到。',
  midheaven: {
    text: '它贴着天顶，用在众人看得见的地方，你的职业和名声绕不开它。',
    child: '它贴着天顶，站到大家面前时最看得出来。',
    youth: '它贴着天顶，用在众人看得见的地方，将来的本事和名声绕不开它。',
    late: '它贴着天顶，用在众人看得见的地方，你的名声绕不开它。',
  },
  descendant: {
    text: '它贴着下降，在伴侣和对手身上最明显，其实你也有这一面。',
    child: '它贴着下降，和要好的伙伴在一起时最看得出来。',
    youth: '它贴着下降，在要好的朋友和对手身上最明显，其实你也有这一面。',
    late: '它贴着下降，在最亲近的人身上最明显，其实你也有这一面。',
  },
  imumCoeli: lineOf(
    '它贴着天底，和家庭、童年有关，外人不大看得见。 | 它贴着天底，在家里最看得出来，外人不大看得见。',
  ),
}

/** What each of the quick planets is about, in two words. */
export const sides: Partial<Record<AstrologyPointKey, string>> = {
  Sun: '做自己',
  Moon: '情绪',
  Mercury: '思考和说话',
  Venus: '感情和喜好',
  Mars: '行动',
}

/** When no other planet stands in an aspect to it. */
export const aloneWords: Partial<Record<AstrologyPointKey, Line>> = {
  Sun: lineOf(
    '你要做什么人，很少受别人左右，也难得有人替你指路；想清楚以后的你，比谁都纯粹。 | 喜欢什么、不喜欢什么，你自己说了算，别人劝不动。 | 你做什么事，一向很少受别人左右，也难得有人替你指路；走过来的路，都是自己的。',
  ),
  Moon: lineOf(
    '你的感受自成一处，别人不容易碰到，你有时也忘了它在；累了要自己留意。 | 你的心情藏得深，累了、饿了自己也说不清，要大人替你留意。',
  ),
  Mercury: lineOf(
    '你的想法自己长出来，不爱随大流，说给别人听时要多补两句前因。 | 你的想法跟别人不一样，说得没头没尾时，慢慢问就清楚了。',
  ),
  Venus: lineOf(
    '你的喜好很纯，不为讨好谁；感情要么全心，要么像忘了这回事。 | 跟谁好就一心一意，不喜欢的，哄也哄不来。',
  ),
  Mars: lineOf(
    '你有干劲时谁都拦不住，没有时谁也推不动；要紧的事定好开始的时间，最管用。 | 想玩时谁都拦不住，不想动时谁也推不动；说好几点开始，最管用。',
  ),
}

/** For those that seldom go backwards: what it adds to their reading. */
export const backwardsWords: Partial<Record<AstrologyPointKey, Line>> = {
  Mercury: lineOf(
    '出生时它在逆行，话会在心里多走一遍，写下来比当场说更准。 | 出生时它在逆行，有话要想一会儿才说，画出来更清楚。',
  ),
  Venus: lineOf(
    '出生时它在逆行，喜欢之前要反复确认，旧人旧事也放得慢。 | 出生时它在逆行，熟了才亲，旧玩具也舍不得丢。',
  ),
  Mars: lineOf(
    '出生时它在逆行，有火气常忍着，平时多运动，就不会一次发作。 | 出生时它在逆行，不高兴常忍着，多跑跑跳跳就好。',
  ),
}

/** What it means to have most of an element, or nothing of it: fire, earth, air, water. */
export const elementWords: {
  name: string
  much: Line
  none: Line
  /** Planets of the same nature, which can stand in for it. */
  kin: AstrologyPointKey[]
}[] = [
  {
    name: '火',
    kin: ['Mars', 'Sun', 'Jupiter'],
    much: lineOf(
      '你靠热情起步，信心能带动一屋子人。火多了容易冲动，重要的事隔一夜再答应。 | 你靠热情带动大家，高兴起来谁都跟着笑。冲得太快时，喊一声停就好。',
    ),
    none: lineOf(
      '你不会凭一时的热劲冲出去，起步要有理由，也最好有人先喊一声。找个爱开头的搭档，比逼自己热血有用。 | 你不爱抢在前面，有人先喊一声，就跟着玩起来了。',
    ),
  },
  {
    name: '土',
    kin: ['Saturn'],
    much: lineOf(
      '你信做得到的事，时间、钱和体力都算得清。土多了容易只看眼前，偶尔玩一玩也值得。 | 你认得自己的东西，吃饭睡觉都有数。换新花样时，多给一点时间。',
    ),
    none: lineOf(
      '想法和感受都不缺，不太会安排日程和钱，数字和期限要靠表格和提醒。 | 点子多，东西常忘了放在哪里，定个地方收好就找得到。',
    ),
  },
  {
    name: '风',
    kin: ['Mercury', 'Uranus'],
    much: lineOf(
      '你用交谈和比较认识世界，站远一点看得最准。风多了容易只在脑子里过，想到七分就先做一小步。 | 你爱说爱问，站在一边看得很清楚。想好了就动手试一试。',
    ),
    none: lineOf(
      '你不爱把事情说来说去，感到了、做了就算数，别人却可能不知道你怎么想。要紧的决定，找人说一遍再定。 | 你不爱多说，感到了就去做。大人多问一句，心里的话才出来。',
    ),
  },
  {
    name: '水',
    kin: ['Moon', 'Neptune'],
    much: lineOf(
      '你凭感受判断人，气氛一变就知道。水多了容易把别人的事背在身上，有些事其实不归你管。 | 谁高兴、谁难过，你马上知道。别人的事不用都放在心上。',
    ),
    none: lineOf(
      '难过时你更想去解决问题，不大肯停下来难过。身边的人有时只要你陪着，不需要办法。 | 难过时你更想去找事做，不大肯哭。有人抱一抱就好。',
    ),
  },
]
