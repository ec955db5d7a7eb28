/** What the palm says of a moment, in our own words: one short sentence for each star and matter. */

export interface StarText {
  /** What comes up. */
  matter: string
  /** Near or far. */
  reach: string
  trouble: string
  lostThing: string
  marriage: string
}

/** By star, after its nature in 一掌经. */
export const starTexts: Record<string, StarText> = {
  天贵: {
    matter: '有长辈或上级过问，宜正式登门、递文书。',
    reach: '近处就有能帮忙的人。',
    trouble: '没有大碍，只怕摆架子误事。',
    lostThing: '有人收着，问管事的人。',
    marriage: '对方看重名声，见家长要周到。',
  },
  天厄: {
    matter: '起步慢，手续多，旧账要理清。',
    reach: '远处的事先放一放，近处也要多跑一趟。',
    trouble: '容易累着、绊着，不走夜路。',
    lostThing: '一时找不到，过几天再找一遍。',
    marriage: '眼下谈不拢，不必勉强。',
  },
  天权: {
    matter: '能自己做主，当面谈、当场定。',
    reach: '事在近处，快办快了。',
    trouble: '防说话太硬得罪人。',
    lostThing: '在办公或待客的地方。',
    marriage: '两人都有主见，先说好谁管什么。',
  },
  天破: {
    matter: '有开支、有变动，算清了再动手。',
    reach: '计划容易改，太远的事不好定。',
    trouble: '防破财和弄坏东西。',
    lostThing: '多半已经损坏或散开。',
    marriage: '起落大，钱上要先说明白。',
  },
  天奸: {
    matter: '话里有话，凡事留下凭据。',
    reach: '身边的人知道内情。',
    trouble: '防小人和口舌。',
    lostThing: '有人动过，私下问一问。',
    marriage: '有旁人插话，两人要直接谈。',
  },
  天文: {
    matter: '利读书、考试、写信、签字。',
    reach: '远方会有消息来。',
    trouble: '没有大碍，少熬夜。',
    lostThing: '夹在书本纸张里。',
    marriage: '谈得来，多写几句真心话。',
  },
  天福: {
    matter: '平顺有余，照旧去做就好。',
    reach: '好处就在家里和近处。',
    trouble: '没有灾，只怕懒散。',
    lostThing: '还在家中，放东西的老地方。',
    marriage: '和气，可以谈婚期。',
  },
  天驿: {
    matter: '要走动才有结果，坐等不来。',
    reach: '机会在外地。',
    trouble: '路上防耽搁，证件带齐。',
    lostThing: '落在车上或路上。',
    marriage: '聚少离多，约好见面的日子。',
  },
  天孤: {
    matter: '帮手少，适合一个人静静做完。',
    reach: '远亲近友都难指望。',
    trouble: '心里闷，找人说说话。',
    lostThing: '在少有人去的角落。',
    marriage: '缘分还浅，慢慢来。',
  },
  天刃: {
    matter: '能攻下难关，也容易起冲突。',
    reach: '事在眼前，拖不得也急不得。',
    trouble: '防刀具和磕碰。',
    lostThing: '在工具、金属器物旁边。',
    marriage: '两人都急，先让一步。',
  },
  天艺: {
    matter: '靠手艺和巧思成事，宜拿出作品来。',
    reach: '朋友之间就有门路。',
    trouble: '没有大碍，一次做一件事。',
    lostThing: '在常做手工、做饭的地方。',
    marriage: '有共同爱好，一起做点事。',
  },
  天寿: {
    matter: '不求快，按部就班能成。',
    reach: '近处稳当，远事可以长谈。',
    trouble: '平安，留意作息。',
    lostThing: '没有丢，只是放久忘了。',
    marriage: '能长久，不必催。',
  },
}

export interface BranchText {
  places: string
  body: string
}

/** By branch, after 六壬大全. */
export const branchTexts: Record<string, BranchText> = {
  子: { places: '江河、沟渠', body: '肾、膀胱' },
  丑: { places: '田地、仓库、桥', body: '脾' },
  寅: { places: '机关、庙宇、树林', body: '胆、筋' },
  卯: { places: '门户、竹林、池塘', body: '肠、眼睛' },
  辰: { places: '厅堂、田野、坟地', body: '胸' },
  巳: { places: '灶台、窑', body: '咽喉、牙齿' },
  午: { places: '大门、厅堂、厨房', body: '心、眼睛' },
  未: { places: '院子、水井、客店', body: '背' },
  申: { places: '道路、城墙', body: '肺' },
  酉: { places: '楼阁、小巷、粮仓', body: '口、耳' },
  戌: { places: '围墙、山冈、窑', body: '腿' },
  亥: { places: '亭台、庭院', body: '头、肾' },
}

/** Parts of the body by trigram, after 说卦. */
export const trigramBody: Record<string, string> = {
  乾: '头',
  坤: '腹',
  震: '足',
  巽: '大腿',
  坎: '耳',
  离: '眼睛',
  艮: '手',
  兑: '口',
}

/** How far a matter has come, by the branch's group: first, middle and last month of a season (inferred). */
export const groupTexts: Record<string, string> = {
  四孟: '四孟之位，事情刚起头，还来得及安排。',
  四仲: '四仲之位，事情正在当中，要当机立断。',
  四季: '四季之位，事情近尾声，宜收拾整理。',
}
