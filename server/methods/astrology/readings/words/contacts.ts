import { lineOf, wordingFor, type Listener } from '../../../../classics/listener.ts'

/**
 * What two planets make of each other in one person: together, on good terms, and at odds. Where the sky never lets
 * them come to that, the line is a dash. The slow ones among themselves stand the same for a whole year's births
 * and are left out.
 */
const table = `
Sun Moon
想要的和需要的一致，做决定快，做事专心，只是少有人提醒你看另一面。
理智和情绪少有冲突，别人觉得你表里一致。
想往前，心里又不踏实，停下来又不甘心；两头不能都顾的时候，看这次哪一头更急。
Sun Mercury
有主见，话里就是你的立场；别人反对你的看法，你容易当成反对你这个人。
-
-
Sun Venus
待人和气，懂分寸，在意别人喜不喜欢你，做选择时容易顺着别人。
-
-
Sun Mars
有冲劲也有脾气，适合自己带头，不适合等人安排。
知道什么时候该出力，争取东西时不慌不忙，体力也好。
受阻时想硬碰，容易和上司、长辈较劲；只争最要紧的一件，会顺得多。
Sun Jupiter
相信自己有办法，这份信心常带来机会，也让你一次答应太多。
遇到难处常有人帮忙，你也大方，愿意分好处给别人。
目标常定得超过手里的时间和钱，留三成余量正好。 | 想做的事常常比时间多，一次做一样正好。
Sun Saturn
对自己要求严，听不进夸奖，做成的事却很扎实，越到后来越顺。
有耐心，守规矩，年长的人愿意信任你。
常觉得自己不够格，多半是小时候被要求太多；看看已经做成的事，会安心些。 | 常觉得自己做得不够好，多听几句夸奖就安心。
Sun Uranus
从小就和周围的人不太一样，越自由越有创造力，转变来得突然。
善于用新办法，环境变了也适应得快。
受不了被管，计划常中途改变；工作里有一块能自己做主，人就安定。
Sun Neptune
想象力丰富，体会得到别人的心情，也容易忘了自己要什么。
善良而不张扬，想象力用得到正事上，别人在你身边觉得被理解。
有时看不清自己的目标，或者照别人的期望在活。
Sun Pluto
意志很强，做事要做到底，别人感觉得到你的分量。
变动越大站得越稳，该结束的能结束，不怕重来。
对控制很敏感，不肯被人管，也会不自觉地管别人。
Moon Mercury
说得出自己的感受，也听得出别人的心情，想法会跟着情绪变。
心里话说得出来，适合安慰人、讲故事，写作也能解闷。
情绪和道理常不一致，越急越说不明白；等情绪过去，话就顺了。
Moon Venus
让人觉得舒服，吃穿住用都讲究，孤单时容易花钱哄自己。 | 让人觉得舒服，吃穿都有讲究，孤单时要人抱一抱。
会照顾人，也接受得了照顾，亲近的人在你身边很放松。
想要安心，又想讨人喜欢，常为后一样委屈自己。
Moon Mars
情绪一来就要行动，护着家人很勇敢，发火时不看场合。
有不满就直接说，说完不记仇，心烦时运动一下就过去。
容易为小事发火，受伤的多是最亲近的人；离开房间几分钟，能省很多后悔。
Moon Jupiter
心胸宽，愿意照顾很多人，高兴时花钱和吃喝容易过头。 | 心宽，愿意照顾别人，高兴时容易吃多、玩过头。
乐观，低落不了太久，家里人常给你支持。
情绪容易放大，好就特别好，坏就特别坏，过两天看才准。
Moon Saturn
从小懂事，难过时自己忍着，别人以为你不需要照顾。 | 难过时自己忍着，大人要多问一句。
感情稳定，答应的事记得住，别人有难处时你很可靠。
想亲近，又怕给人添麻烦，总说“没事”；有一两个能说实话的人，你会轻松很多。
Moon Uranus
情绪变化快，需要宽松的相处，太黏会想躲开。
接受得了变化，也能给亲近的人自由。
越亲近越想留空间，对方会觉得你忽冷忽热；想独处时说一声，误会就少。
Moon Neptune
很容易受别人情绪的影响，音乐和水边能让你平静。
有同情心，看破不说破，对人的直觉常常很准。
分不出难过是自己的还是别人的，也容易想得太多。
Moon Pluto
感情很深，一旦信任就很难分开。
能陪人渡过最难的时候，自己受过的伤也会变成力量。 | 别人难过时，你愿意一直陪着。
越在乎越想抓住，其实是怕失去；说出担心，比试探有用。
Mercury Venus
说话好听，文字有味道，不愉快的事也能谈得体面。
懂得用合适的语气说话，和美有关的东西学得快。
-
Mercury Mars
反应快，嘴也快，擅长辩论，也常因为说得太急而道歉。
想明白就去做，说话干脆又不伤人，适合谈判和处理急事。
说话带刺而不自知，等发现时别人已经不高兴；急事写成文字更稳妥。 | 着急时话说得冲，慢一点说，大家更愿意听。
Mercury Jupiter
爱学、爱讲，能把复杂的事讲得让人有信心，细节要请人核对。 | 爱学、爱讲，新鲜事都要说给人听。
大方向和细节都照顾得到，学习、出版、教学都顺。
想法多，话容易说大，事后兑现不了。 | 想法多，话说得大，听的人笑一笑就好。
Mercury Saturn
想得慢而严谨，没把握就不说，别人最后都来问你的意见。
善于整理复杂的事，学一样会一样，文字经得起推敲。
总怕说错，话到嘴边又收回去，也容易往坏处想；有准备就敢开口。
Mercury Uranus
灵感来得快，比别人早看到几步，没耐心解释过程。
新东西一学就会，善于替老问题找新办法。
念头太快，话题跳得别人跟不上，也容易睡不好。
Mercury Neptune
用画面思考，适合写作、音乐和讲故事，合同和数字要多看一遍。
听得出言外之意，能把抽象的感受说得人人都懂。
容易误会别人的意思，也容易被误会；重要的事用文字确认。
Mercury Pluto
问问题直接，喜欢追根究底，别人也愿意告诉你秘密。
看得透也守得住，适合研究、谈判和心理方面的工作。
一个念头会想很久，争论时一定要说服对方，容易伤感情。
Venus Mars
喜欢谁就直接表示，有魅力，也容易一头热。
会示好，也会争取，和伙伴、和恋人都合得来。
吸引你的和适合你的常不是同一种人，相处时容易较劲。
Venus Jupiter
对人对己都大方，会享受，朋友多，钱也花得快。 | 大方，爱分享，朋友多。
人缘是你的资产，合作、应酬、送礼都恰到好处。
喜欢的东西总嫌不够，买完才看账单。
Venus Saturn
对感情认真，不轻易开始，也不轻易离开，话少，做得多。
爱得稳定，适合长久的关系，审美也经得起时间。
常觉得自己不值得被喜欢，于是先挑毛病或者退开；对方的好意多半是真的。
Venus Uranus
一见就喜欢，闷了就想走，适合各有空间的关系。
能给长久的感情带来新鲜感，喜欢的人多少有点特别。
想要自由，又想要人陪，感情开始得快，结束得也快。
Venus Neptune
浪漫，对美很敏感，有时爱上的是自己想象的人。
温柔又有想象力，适合艺术和公益。
为爱让步太多，也容易替对方找理由；相处几个月以后再看，会准得多。
Venus Pluto
爱得投入，感情会让你有很大改变。
能接受一个人的全部，感情经得起考验。
越喜欢越不安，容易用冷淡或吃醋来试探对方；直接问更省力。
Mars Jupiter
胆子大，运气也好，喜欢做大事，退路要提前准备。
出手的时机常常对，在外地更有发展。
冲得太快，准备跟不上，输赢都会放大；一次只做一件，胜算更高。
Mars Saturn
能做别人嫌苦的事，只是做做停停，进度不匀。
能按计划出力，有耐力，难事也做得完。
想做时受阻，能做时又怕错，容易生闷气；分成小步就动得起来。
Mars Uranus
行动突然，敢走没人走的路，着急时要防磕碰。
善于随机应变，遇到突发情况很冷静。
受不了限制，急起来会做出自己也意外的决定，隔一夜再定更好。
Mars Neptune
为理想才有力气，目标不明就提不起劲，适合舞台、艺术和助人的工作。
能把想象做出来，做事低调，别人事后才知道是你。
常不知道力气该用在哪里，或者替别人出了头。
Mars Pluto
压力越大越镇定，力量很足，用在小事上可惜。
能集中力量，收拾残局、重新开始是你的长处。
一较劲就停不下来，赢了也累。
Jupiter Saturn
又想扩大，又想稳妥，节奏对了，能用很多年做成一件大事。
有胆量也谨慎，冒的险都算过。
想往前时担心，守着时又觉得错过；小份地试最合适。
`

/** By "Sun-Moon": the three lines that a table has below a pair. */
export function wordsByPair(table: string): ReadonlyMap<string, string[]> {
  const lines = table.trim().split('\n')
  return new Map(
    Array.from({ length: lines.length / 4 }, (_, at) => {
      const [pair, ...told] = lines.slice(4 * at, 4 * at + 4) as [string, ...string[]]
      return [pair.replace(' ', '-'), told]
    }),
  )
}

const contactWords = wordsByPair(table)

export type Manner = 'joined' | 'easy' | 'hard'
export const manners: Manner[] = ['joined', 'easy', 'hard']

export const mannerOf = (angle: number): Manner =>
  angle === 0 ? 'joined' : angle === 60 || angle === 120 ? 'easy' : 'hard'

/** The planets in the order of the sky's list; undefined for those that say nothing about one person. */
export function contactText(
  listener: Listener,
  first: string,
  second: string,
  angle: number,
): string | undefined {
  const told = contactWords.get(`${first}-${second}`)?.[manners.indexOf(mannerOf(angle))]
  return told === undefined || told === '-' ? undefined : wordingFor(listener, lineOf(told))
}
