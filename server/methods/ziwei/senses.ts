import type { ZiweiMutagen, ZiweiStar } from '../../../contracts/ziwei/chart.ts'
import type { Line } from '../../classics/listener.ts'

/** What stars and palaces stand for: the words that every Ziwei text is made of. */

export interface StarSense {
  /** 星性 in one sign: 紫微 is 尊. */
  nature: string
  /** What it brings when it stands well. */
  strong: string
  /** What it tends to when it stands badly or with hard stars. */
  weak: string
}

export const mainStars: Record<string, StarSense> = {
  紫微: { nature: '尊', strong: '能统筹，自重而有担当', weak: '孤高，听不进劝' },
  天机: { nature: '善', strong: '善谋划，头脑灵活', weak: '多虑，主意易变' },
  太阳: { nature: '贵', strong: '热心，名声在外', weak: '劳碌，付出多而回报少' },
  武曲: { nature: '财', strong: '果断，善理财', weak: '固执，不留余地' },
  天同: { nature: '福', strong: '温和，懂得知足', weak: '懒散，怕吃苦' },
  廉贞: { nature: '囚', strong: '有才干，讲原则', weak: '急躁，易惹是非' },
  天府: { nature: '库', strong: '稳重，守得住成果', weak: '保守，不肯冒险' },
  太阴: { nature: '富', strong: '细腻，善于积蓄', weak: '敏感，心事重' },
  贪狼: { nature: '欲', strong: '多才，善交际', weak: '贪多，用心不专' },
  巨门: { nature: '暗', strong: '口才好，肯钻研', weak: '多口舌，易生疑' },
  天相: { nature: '印', strong: '公正，善于辅佐', weak: '随人，自己拿不定主意' },
  天梁: { nature: '荫', strong: '慈善，能化解难事', weak: '爱说教，好管闲事' },
  七杀: { nature: '将', strong: '有魄力，能独当一面', weak: '冲动，来去都急' },
  破军: { nature: '耗', strong: '敢开创，不怕重来', weak: '破费，难守旧业' },
}

/** Stars that stand beside the main ones. The first six help, 禄存 and 天马 bring gain and movement, the others harm. */
export const companionStars: Record<string, string> = {
  左辅: '有人扶持',
  右弼: '有人扶持',
  文昌: '得力于学识与文书',
  文曲: '得力于才艺与口才',
  天魁: '有人抬举照应',
  天钺: '得贵人暗助',
  禄存: '稳稳有得',
  天马: '多奔走与变动',
  擎羊: '容易起争执',
  陀罗: '拖延反复',
  火星: '事情来得急',
  铃星: '藏着的忧虑',
  地空: '想法多而落空',
  地劫: '得而复失',
}

export const hardStars = ['擎羊', '陀罗', '火星', '铃星', '地空', '地劫']

/** What 禄, 权, 科 and 忌 bring to each palace, by the names of `shortPalaceName`. */
export const mutagensInPalace: Record<string, Record<ZiweiMutagen, string>> = {
  命: {
    禄: '人缘好，容易得到机会',
    权: '好强，凡事要自己掌握',
    科: '待人有礼，名声好，遇事有人帮',
    忌: '对自己要求苛刻，容易钻牛角尖',
  },
  兄弟: {
    禄: '手足与合伙人带来好处，手头宽松',
    权: '手足强势，合伙先要分清由谁做主',
    科: '手足讲情理，能互相成全',
    忌: '为手足操心，合伙的账容易不清',
  },
  夫妻: {
    禄: '伴侣带来福气，感情甜',
    权: '伴侣能干，也爱做主',
    科: '相处文雅，有争执也能好好说',
    忌: '对感情执着，付出与回应难相称',
  },
  子女: {
    禄: '与子女缘厚，晚辈带来喜事',
    权: '子女能干好强',
    科: '子女有教养，利学业',
    忌: '为子女操心，花在晚辈身上的多',
  },
  财帛: {
    禄: '进财顺，越做越有',
    权: '赚钱有企图心，敢争取',
    科: '收入平稳清楚，量入为出',
    忌: '把钱看得重，赚得辛苦又难存',
  },
  疾厄: {
    禄: '身心放松，也容易发胖',
    权: '体力好，却常透支',
    科: '生病能遇到好医生',
    忌: '忙碌难得闲，身体要多保养',
  },
  迁移: {
    禄: '出外有机会，到处受欢迎',
    权: '在外有影响力，也常与人竞争',
    科: '在外名声好，有人引荐',
    忌: '在外奔波多阻，重要的事要留后手',
  },
  交友: {
    禄: '朋友多，客户带来收益',
    权: '朋友强势，竞争也多',
    科: '朋友有修养，来往清淡而长久',
    忌: '为朋友付出多，借贷作保要谨慎',
  },
  官禄: {
    禄: '工作顺手，也乐在其中',
    权: '事业心强，能担要职',
    科: '工作有口碑，利考试与专业',
    忌: '工作压力大，换岗位要慎重',
  },
  田宅: {
    禄: '家里宽裕，利置产',
    权: '家中事由你做主，置产有魄力',
    科: '家风好，居处雅致',
    忌: '为家与房产操劳，买卖要看清手续',
  },
  福德: {
    禄: '心宽有福，会享受',
    权: '主意强，享受也讲究',
    科: '心境平和，有雅兴',
    忌: '心里放不下，常花钱买心安',
  },
  父母: {
    禄: '得长辈照顾，文书顺利',
    权: '长辈要求严，文书上也较真',
    科: '得长辈教导，文书与考试顺利',
    忌: '与长辈有隔阂，合同文件要细看',
  },
}

/** By the names of `shortPalaceName`: nobody of ninety has superiors, and a child has no customers. */
export const palaceSenses: Record<string, Line> = {
  命: { text: '性情与打算', child: '性情与习惯', late: '心情与打算' },
  兄弟: { text: '手足、合伙人与手头现金', child: '兄弟姐妹与同伴', late: '兄弟姐妹与老友' },
  夫妻: { text: '感情与配偶', child: '与同伴的相处', late: '家中相处' },
  子女: { text: '子女与晚辈', child: '兴趣与动手', youth: '爱好与创作', late: '晚辈' },
  财帛: { text: '求财的方式与收入', child: '吃穿与用度', late: '家用与积蓄' },
  疾厄: { text: '身体与工作环境', child: '身体与作息', late: '身体与作息' },
  迁移: { text: '在外的际遇', child: '出门与见识', late: '出门与走动' },
  交友: { text: '朋友、部属与客户', child: '小伙伴', youth: '同学与朋友', late: '老友与邻里' },
  官禄: { text: '工作与事业', child: '学本事', youth: '学业与本事', late: '爱好与日常安排' },
  田宅: { text: '家庭与产业', child: '家里的环境', late: '家里与住处' },
  福德: { text: '心境与享受', child: '心情与爱好', late: '心境与享受' },
  父母: { text: '长辈、上司与文书', child: '父母与长辈', youth: '父母与老师', late: '家里的旧事与证件' },
}

/** What a running 四化 does to such a palace at either end of life. */
export const mutagensAtEnds: Record<ZiweiMutagen, { child: string; late: string }> = {
  禄: { child: '顺心，也容易满足', late: '顺心，有人照应' },
  权: { child: '有主意，也好强', late: '有主见，自己拿主意' },
  科: { child: '和气，有人肯帮', late: '平和，有人帮衬' },
  忌: { child: '要多留心', late: '容易操心，慢慢来' },
}

/** The signs in full, as sentences have them. */
export const brightnessNames: Record<string, string> = {
  庙: '入庙',
  旺: '旺',
  得: '得地',
  利: '利益',
  平: '平和',
  不: '不得地',
  陷: '落陷',
}

/** 庙 and 旺 are strong, 陷 and 不 weak; 得, 利 and 平 lie between, and stars without a brightness too. */
export const strengthOf = ({ brightness }: Pick<ZiweiStar, 'brightness'>): 'strong' | 'middle' | 'weak' =>
  '庙旺'.includes(brightness || '无') ? 'strong' : '陷不'.includes(brightness || '无') ? 'weak' : 'middle'
