import type { SukuyoTone } from '../../../contracts/sukuyo.ts'
import type { Line } from '../../classics/listener.ts'
import type { Family, Role } from './three-nines.ts'

/** What a day is for somebody, by where its lodge stands for him. */
export const dayOf: Readonly<Record<Role, Line>> = {
  命: '月亮走到本命宿。不开新头，理一理手上的事，早点休息。',
  荣: {
    text: '递材料、见上级、谈买卖、穿新衣都可以，想让人看见的事放在今天。',
    child: '表演、比赛、穿新衣都可以，想让人看见的事放在今天。',
    late: '出门走动、见老朋友、穿新衣都可以，想让人看见的事放在今天。',
  },
  衰: '力气偏低。只安排看病、休养和改掉坏习惯。',
  安: '搬家、远行、修房、换床都稳当，把自己住的地方弄舒服。',
  危: {
    text: '适合聚会、交友、谈婚事。出远门、搬迁和买卖先放一放。',
    child: '适合聚会、认识新伙伴。出远门先放一放。',
    late: '适合聚会、会老朋友。出远门、搬迁和买卖先放一放。',
  },
  成: {
    text: '适合读书、考试、配药，把一件开了头的事做完。',
    child: '适合听故事、学新本事，把一件开了头的事做完。',
    youth: '适合读书、考试，把一件开了头的事做完。',
    late: '适合读书、配药，把一件开了头的事做完。',
  },
  坏: {
    text: '只做清理和了断：扔旧物、退订、推掉不想去的事。出行、搬迁、买卖和婚事都避开。',
    child: '只做清理：收拾抽屉、送走旧东西。出远门改天。',
    late: '只做清理和了断：扔旧物、退订、推掉不想去的事。出行、搬迁和买卖都避开。',
  },
  友: {
    text: '约朋友、见新人、定亲都好，饭桌上谈得成事。',
    child: '约朋友、认识新伙伴都好。',
    late: '约老朋友、见新朋友都好，饭桌上话最多。',
  },
  亲: {
    text: '陪亲近的人，也适合把一段关系说定。',
    child: '适合陪亲近的人。',
    late: '陪亲近的人，心里的话也适合今天说。',
  },
  业: '经中两处说法不同，一处说诸事顺利，一处说做了也不成。照常过，不加码。',
  胎: '还在酝酿，适合想一想、写下来，不急着动手。',
}

interface FamilyTexts {
  verdict: string
  /** Beside the lodges of the family, on everybody's chart. */
  guide: string
  /** Of two people. */
  pair: Line
}

export const familyTexts: Readonly<Record<Family, FamilyTexts>> = {
  荣亲: {
    verdict: '互相成就',
    guide: '两边都得益。落在荣位的人带来机会，落在亲位的人带来温情。',
    pair: {
      text: '六种关系里最顺的一种：一个给机会，一个给温情，两边都不吃亏。日子久了容易当成平常，道谢仍然要说出口。',
      child: '六种关系里最顺的一种：一个领着往前，一个给温情，待在一处就高兴。',
    },
  },
  友衰: {
    verdict: '投缘费神',
    guide: '相处愉快，落在衰位的人会让自己多花力气。',
    pair: {
      text: '坐下来就有话说，只是一方总要多出些力气。一起玩很好；牵涉钱和期限的事要分工明确。',
      child: '待在一起就开心，只是一方总要多出些力气。一起玩很好；收拾的事轮着来。',
    },
  },
  危成: {
    verdict: '互补有距',
    guide: '性情相反，合作时互补，平常要留些距离。',
    pair: '看同一件事，两个人从两头看起，合起来才看得全。各留一块自己的地方，磕碰就少。',
  },
  安坏: {
    verdict: '牵得太紧',
    guide: '彼此牵得很紧，一方压着，一方让着，日子久了要调一调。',
    pair: {
      text: '彼此牵得很紧，一方渐渐做主，另一方渐渐不说话。大事由让步的那位先开口，关系才走得长。',
      child: '彼此牵得很紧，一方渐渐做主，另一方渐渐不说话。让步的那位先开口，相处才轻松。',
    },
  },
  业胎: {
    verdict: '天生默契',
    guide: '像早就认识。业在前面走，胎在后面扶。',
    pair: '配合不用教：一个往前走，一个在后面扶。隔一阵换换位置，后面的人才不会累。',
  },
  命: {
    verdict: '同宿相照',
    guide: '与自己同一宿的人，像照镜子。',
    pair: {
      text: '同一宿的两个人，懂得快，烦得也快：看不惯对方的，多半也是自己的毛病。各有自己的空间会更好。',
      child: '同一宿的两个人，懂得快，急起来也一个样。先静下来的那位把话接过去，气就消了。',
    },
  },
}

/** How somebody sees the other, by where that one stands for him. */
interface Standing {
  /** True between people who live together as between people who do business. */
  text: string
  /** Where the other is of an older or a younger generation, and the lodge has it the other way round. */
  ofElder?: string
  ofYounger?: string
}

export const standingOf: Readonly<Record<Role, Standing>> = {
  命: { text: '彼此高兴和难过的样子，一看就认得。' },
  荣: { text: '有对方在，自己更容易被人看见。受了夸，也想想对方的功劳。' },
  衰: { text: '乐意为对方花力气，常常花得太多，累了也不说。隔一阵歇一歇。' },
  安: { text: '有对方在，自己就定得下来。自己的话在对方心里分量很重，语气要轻。' },
  危: { text: '对方的做法常让自己捏一把汗，也让自己看见漏掉的那一面。' },
  成: { text: '跟对方一起动手，事情做得成，话也多起来。' },
  坏: { text: '对方一句话就能让自己改主意，说重了会难受很久。' },
  友: { text: '在一起轻松，对方也愿意为自己多跑一趟。这份心意值得道一声谢。' },
  亲: { text: '见到对方就放松，有话愿意先跟对方说。' },
  业: {
    text: '对方走在前面，像替自己先试过路。可以问，不必样样照做。',
    ofYounger: '对方常有一句话，让自己一下子想通。',
  },
  胎: {
    text: '看着对方，会想起自己从前的样子，忍不住要扶一把。该对方做的，仍由对方做。',
    ofElder: '心里总惦记着对方，想让对方省些力气。要帮忙，先问一句要不要。',
  },
}

export const distanceTexts = {
  近: '两宿隔不到五步：影响来得快，好话和重话当天就见效。',
  中: '两宿隔五到八步：来往多就热络，各忙一阵就淡。',
  远: '两宿隔十步以上：平日影响不大，到了大事上才显出分量。',
} as const

/** Said to one of the two. */
interface SeniorTexts {
  /** To a superior or a teacher. */
  text: string
  /** To the elder of a family, where that differs. */
  elder?: string
  client: string
}

/** For the elder, the superior or the client, by where the other one stands for him. */
export const seniorTexts: Readonly<Record<Role, SeniorTexts>> = {
  命: {
    text: '看得太懂，容易拿当年的自己去要求对方。先问一句，现在和那时有什么不同。',
    client: '对方想到的和自己一样，漏掉的也一样。验收时另请一个人看。',
  },
  荣: {
    text: '对方做得好，自己脸上也有光。当众夸，私下教。',
    client: '对方做得好，自己跟着有面子。满意了，就说给同行听。',
  },
  衰: {
    text: '会不知不觉替对方做完。留下一半，让对方自己收尾。',
    client: '容易连怎么做都替对方想好。只说要什么，别的交给对方。',
  },
  安: {
    text: '说一句顶十句。先听对方讲完，再给意见。',
    client: '一句话就能让对方全部重做。想定了再说。',
  },
  危: {
    text: '对方的路子跟自己相反。定好底线和日期，中间怎么走由对方决定。',
    elder: '对方的路子跟自己相反。守住要紧的一两条，别的由对方决定。',
    client: '对方的做法跟自己想的不一样。看过样品，再下结论。',
  },
  成: {
    text: '交代清楚，对方就做得成。给一件完整的事，不要给零碎的活。',
    elder: '跟对方一起做件事，比坐着讲道理亲近。',
    client: '要求一次说全，对方就做得成。',
  },
  坏: {
    text: '对方的态度最容易惹动自己。要紧的话写下来，隔天再说。',
    elder: '对方的态度最容易惹动自己。气头上的话，隔天再说。',
    client: '价钱和日期容易被对方说动。当场不答应，隔天再回话。',
  },
  友: {
    text: '没有架子是好事，规矩仍要讲一次，讲清楚。',
    client: '谈得来，条款也要写全。',
  },
  亲: {
    text: '处得亲近，批评就说不出口。好的当场夸，错的当天讲。',
    elder: '疼爱不用藏着，对方哪一点好，说给对方听。',
    client: '信得过就不必常换人，日子也给得宽一点。',
  },
  业: {
    text: '对方有些地方其实走在前面。承认这一点，反而更得敬重。',
    client: '这一行对方比自己懂。先听一遍建议，再提要求。',
  },
  胎: {
    text: '总把对方当成新手。每隔半年，多交一件事出去。',
    elder: '总把对方当成小孩子。每隔半年，多放手一件事。',
    client: '总觉得对方没有经验，样样都要过问。约好几个日子查看，别的时候放手。',
  },
}

/** 经中: whoever stands well himself may use a bad day. The same holds the other way round. */
export function specialDayNote(name: string, tone: SukuyoTone): string {
  const isCareful = tone === 'careful'
  if (name === '罗刹日')
    return tone === 'good' ? '虽逢罗刹日，自己的位置好，可以照用。' : '又逢罗刹日，新事改天再起。'
  if (name === '金刚峰日')
    return isCareful ? '虽逢金刚峰日，硬仗改天再打。' : '又逢金刚峰日，难事可以攻一攻。'
  return isCareful ? '虽逢甘露日，仍先顾自己的位置。' : '又逢甘露日，宜学新东西。'
}
