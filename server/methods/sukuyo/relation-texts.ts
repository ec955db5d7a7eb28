import type { SukuyoTone } from '../../../contracts/sukuyo.ts'
import type { Family, Role } from './three-nines.ts'

/** What a day is for somebody, by where its lodge stands for him. */
export const dayOf: Readonly<Record<Role, string>> = {
  命: '月亮走到本命宿。不开新头，理一理手上的事，早点休息。',
  荣: '递材料、见上级、谈买卖、穿新衣都可以，想让人看见的事放在今天。',
  衰: '力气偏低。只安排看病、休养和改掉坏习惯。',
  安: '搬家、远行、修房、换床都稳当，把自己住的地方弄舒服。',
  危: '适合聚会、交友、谈婚事。出远门、搬迁和买卖先放一放。',
  成: '适合读书、考试、配药，把一件开了头的事做完。',
  坏: '只做清理和了断：扔旧物、退订、推掉不想去的事。出行、搬迁、买卖和婚事都避开。',
  友: '约朋友、见新人、定亲都好，饭桌上谈得成事。',
  亲: '陪亲近的人，也适合把一段关系说定。',
  业: '经中两处说法不同，一处说诸事顺利，一处说做了也不成。照常过，不加码。',
  胎: '还在酝酿，适合想一想、写下来，不急着动手。',
}

interface FamilyTexts {
  verdict: string
  /** Beside the lodges of the family, on everybody's chart. */
  guide: string
  /** Of two people. */
  pair: string
}

export const familyTexts: Readonly<Record<Family, FamilyTexts>> = {
  荣亲: {
    verdict: '互相成就',
    guide: '两边都得益。落在荣位的人带来机会，落在亲位的人带来温情。',
    pair: '六种关系里最顺的一种：一个给机会，一个给温情，两边都不吃亏。日子久了容易当成平常，道谢仍然要说出口。',
  },
  友衰: {
    verdict: '投缘费神',
    guide: '相处愉快，落在衰位的人会让自己多花力气。',
    pair: '坐下来就有话说，只是一方总要多出些力气。一起玩很好；牵涉钱和期限的事要分工明确。',
  },
  危成: {
    verdict: '互补有距',
    guide: '性情相反，合作时互补，平常要留些距离。',
    pair: '看同一件事，两个人从两头看起。分头做、再合起来，成绩比各做各的好；天天挤在一处，反而容易磕碰。',
  },
  安坏: {
    verdict: '牵得太紧',
    guide: '吸引力很强，一方压着，一方让着，日子久了要调一调。',
    pair: '吸引力很强，一方渐渐做主，另一方渐渐不说话。大事由让步的那位先开口，关系才走得长。',
  },
  业胎: {
    verdict: '一见如故',
    guide: '像早就认识。业在前面走，胎在后面扶。',
    pair: '初见就像老相识。一个往前走，一个在后面扶，配合不用教。隔一阵换换位置，后面的人才不会累。',
  },
  命: {
    verdict: '同宿相照',
    guide: '与自己同一宿的人，像照镜子。',
    pair: '同一宿的两个人，懂得快，烦得也快：看不惯对方的，多半也是自己的毛病。各有自己的空间会更好。',
  },
}

/** How one of two sees the other, by where the other stands for him. */
export const standingOf: Readonly<Record<Role, string>> = {
  命: '与自己同宿，高兴和难过的样子都认得。',
  荣: '对方站的位置，正好让自己发光。有了机会先告诉对方，有了成绩也先道谢。',
  衰: '乐意为对方花力气，常常花得太多。每次帮忙之前，先想好帮到哪里为止。',
  安: '有对方在，自己就定得下来。自己的话在对方心里分量很重，语气要轻。',
  危: '对方的做法总让自己捏一把汗，也补上了漏掉的那一面。听完再下结论。',
  成: '跟对方一起做事，做得成。约见面，不如约一件事。',
  坏: '对方一句话就能改变自己的决定。答应之前，先走开想一想。',
  友: '在一起轻松，对方也愿意为自己多跑一趟。这份愿意值得道谢。',
  亲: '累的时候，最先想到的就是对方。那就去找，不必等有事。',
  业: '对方走在前面，像替自己先试过路。可以问，不必样样照做。',
  胎: '看着对方，会想起自己刚开始的样子，忍不住要扶一把。该他做的仍由他做。',
}

export const distanceTexts = {
  近: '两宿隔不到五步：影响来得快，好话和重话当天就见效。',
  中: '两宿隔五到八步：常来常往就热，几个月不见就淡，靠约定来维持。',
  远: '两宿隔十步以上：平日各忙各的，到了大事上才显出分量。',
} as const

/** For the elder or the superior, by where the other one stands for him. */
export const seniorTexts: Readonly<Record<Role, string>> = {
  命: '看得太懂，容易拿当年的自己去要求对方。先问一句，现在和那时有什么不同。',
  荣: '对方做得好，自己脸上也有光。当众夸，私下教。',
  衰: '会不知不觉替对方做完。留下一半，让对方自己收尾。',
  安: '说一句顶十句。先听对方讲完，再给意见。',
  危: '对方的路子跟自己相反。定好底线和日期，中间怎么走由对方决定。',
  成: '交代清楚，对方就做得成。给一件完整的事，不要给零碎的活。',
  坏: '对方的态度最容易惹动自己。要紧的话写下来，隔天再说。',
  友: '没有架子是好事，规矩仍要讲一次，讲清楚。',
  亲: '疼爱之外，也要说出疼爱的理由。',
  业: '对方有些地方其实走在前面。承认这一点，反而更得敬重。',
  胎: '总把对方当成新手。每隔半年，多交一件事出去。',
}

/** 经中: whoever stands well himself may use a bad day. The same holds the other way round. */
export function specialDayNote(name: string, tone: SukuyoTone): string {
  const isCareful = tone === 'careful'
  if (name === '罗刹日')
    return tone === 'good' ? '虽逢罗刹日，自己的位置好，可以照用。' : '又逢罗刹日，新事改天再起。'
  if (name === '金刚峰日')
    return isCareful ? '虽逢金刚峰日，硬仗改天再打。' : '又逢金刚峰日，难事可以攻一攻。'
  return isCareful ? '虽逢甘露日，仍先顾自己的位置。' : '又逢甘露日，宜求学立业。'
}
