/**
 * What it means that 天罡 falls on a branch. The senses are those of 六壬兵占, written for armies on the march; the words
 * for today's matters are ours.
 */
export interface Verdict {
  title: string
  /** Two short lines. */
  poem: string
  going: string
  staying: string
  meeting: string
  asking: string
}

export const verdicts: Record<string, Verdict> = {
  子: {
    title: '路窄',
    poem: '前头路窄，走到一半就歇。\n先站稳，再打听。',
    going: '走半程就停一停。',
    staying: '守在原处较稳。',
    meeting: '谈一部分，留一部分下次再说。',
    asking: '先求小的，大的暂缓。',
  },
  丑: {
    title: '开一小口',
    poem: '路只开了一点，\n慢慢走能过去。',
    going: '可以去，分段走，中途休息。',
    staying: '歇够了再动身。',
    meeting: '先见中间人，再见正主。',
    asking: '一次求一件，能成。',
  },
  寅: {
    title: '一面通',
    poem: '四面有一面是开的，\n认准那边去。',
    going: '可以去，认准一个方向。',
    staying: '在家也安稳。',
    meeting: '见得着，谈得成。',
    asking: '开口就有回音。',
  },
  卯: {
    title: '门已闭',
    poem: '眼下不通，\n过几天再办。',
    going: '今天不动身。',
    staying: '少露面，少说话。',
    meeting: '改天再约。',
    asking: '求不到，先不提。',
  },
  辰: {
    title: '关门自守',
    poem: '四门都关，不宜往外闯。\n看好手里有的。',
    going: '不宜出远门。',
    staying: '守住家门和钱物。',
    meeting: '不用特意去见。',
    asking: '已经谈着的能成，新的放一放。',
  },
  巳: {
    title: '天地都开',
    poem: '上下都敞开，\n想做的事都去得。',
    going: '放心去，远近都好。',
    staying: '坐着可惜。',
    meeting: '见谁都合适。',
    asking: '大方去求，多半应允。',
  },
  午: {
    title: '宽敞',
    poem: '地方宽，心也宽。\n坐着不动，样样都好。',
    going: '不必特意出门。',
    staying: '安坐最好。',
    meeting: '请人到自己这里来。',
    asking: '不用催，自会送来。',
  },
  未: {
    title: '小门开',
    poem: '路不宽，能过去。\n要去就去。',
    going: '可以动身，轻装最好。',
    staying: '不必久等。',
    meeting: '去得见，话要短。',
    asking: '小事能成。',
  },
  申: {
    title: '受迫',
    poem: '两边都紧，\n不宜和人争。',
    going: '非去不可时，让人先走。',
    staying: '关门避开争执。',
    meeting: '容易说僵，改用书信。',
    asking: '对方正为难，先不求。',
  },
  酉: {
    title: '有拦阻',
    poem: '路上有阻拦，\n今天不出发。',
    going: '不要动身。',
    staying: '留在原处，把准备做足。',
    meeting: '会扑空，先打电话。',
    asking: '有人从中阻拦。',
  },
  戌: {
    title: '翻转',
    poem: '事情会反过来，\n自己人意见也不一。',
    going: '同行的人意见不一，商量好了动身。',
    staying: '家里少争对错。',
    meeting: '话容易听反，当面说清。',
    asking: '答应的事会变，要个凭据。',
  },
  亥: {
    title: '狭处有惊',
    poem: '容易受惊，\n慢一步，看仔细。',
    going: '不走小路和夜路。',
    staying: '有虚惊，查一遍门窗水电。',
    meeting: '时间地点再核对一次。',
    asking: '慢慢提，急了会吓退人。',
  },
}

interface Matter {
  type: string
  /** For 孟, 仲 and 季, parted by "/". Nothing where the books are silent. */
  says: string
}

/** By the group of the branch, after 六壬翠雨歌, 六壬心镜 and 六壬兵占. */
export const matterSections: { title: string; items: Matter[] }[] = [
  {
    title: '消息与人',
    items: [
      { type: '听到坏消息', says: '不实//是真的' },
      { type: '等信、等答复', says: '还没发出/刚发出/没有下文' },
      { type: '上门找人', says: '人在家//' },
      { type: '不想见的客人', says: '不会来/还在犹豫/很快就到' },
      { type: '问人走了没有', says: '还没动身/在路上/已经走远' },
      { type: '被留住的人', says: '还不能脱身/十天之内/三天之内' },
    ],
  },
  {
    title: '出门与路上',
    items: [
      { type: '会不会派我去', says: '//会去' },
      { type: '三岔路口', says: '走左边/走中间/走右边' },
      { type: '走险路', says: '不走最前/不走中间/不走最后' },
      { type: '车船有毛病', says: '在前部/在中部/在后部' },
    ],
  },
  {
    title: '办事',
    items: [
      { type: '争执、比赛', says: '不宜先动/两败俱伤/赢面大' },
      { type: '交接职务', says: '//顺利' },
      { type: '提亲', says: '//能成' },
      { type: '钓鱼', says: '//有收获' },
      { type: '盼天晴', says: '//会晴' },
    ],
  },
]
