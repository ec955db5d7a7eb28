import { branchOfIndex, palaceAt, type ZiweiBoard } from './ring.ts'
import { hardStars } from './senses.ts'
import { findPatterns } from './patterns.ts'
import { birthMutagens, listed } from './telling.ts'

/** Lines of the old books that say plainly when they hold, each with its sense for readers of today. */

export interface QuotedLine {
  book: string
  line: string
  /** Index of the palace that it speaks of. */
  palace: number
  /** The line with its book. */
  quote: string
  /** What in the chart it rests on. */
  basis: string
  means: string
  /** `means` says itself that it speaks of a whole life. */
  ofWholeLife?: boolean
}

interface OldLine {
  book: '太微赋' | '发微论' | '形性赋'
  line: string
  /** "化忌" stands for whatever star has it. */
  any?: string[]
  all?: string[]
  /** So many of `any`. */
  least?: number
  /** Branches that the palace has to have. */
  branches?: string
  means: string
}

const lines: Record<string, OldLine[]> = {
  命: [
    {
      book: '太微赋',
      line: '太阳居午，谓之日丽中天',
      all: ['太阳'],
      branches: '午',
      means: '才能显在明处，适合面向大众的事',
    },
    {
      book: '太微赋',
      line: '太阴居子，号曰水澄桂萼',
      all: ['太阴'],
      branches: '子',
      means: '清雅聪慧，适合文职与参谋',
    },
    {
      book: '太微赋',
      line: '贪居亥子，名为泛水桃花',
      all: ['贪狼'],
      branches: '亥子',
      means: '人缘好，重感情',
    },
  ],
  兄弟: [{ book: '发微论', line: '巨到二宫，必是兄弟无义', all: ['巨门'], means: '手足口舌多，说开了就好' }],
  夫妻: [
    {
      book: '太微赋',
      line: '太阴合文曲于妻宫，翰林清异',
      all: ['太阴', '文曲'],
      means: '伴侣有文才，能助你的名声',
    },
  ],
  财帛: [
    {
      book: '发微论',
      line: '诸凶照财帛，聚散无常',
      any: hardStars,
      least: 2,
      means: '钱财进出不定，先存后花',
    },
    { book: '太微赋', line: '禄存守于田财，堆金积玉', all: ['禄存'], means: '一点一点积成厚底' },
  ],
  疾厄: [
    { book: '太微赋', line: '疾厄逢忌，定有尪羸', any: ['化忌'], means: '体力偏弱，越养越好' },
    { book: '发微论', line: '羊陀临疾厄，眼目昏暗', any: ['擎羊', '陀罗'], means: '眼睛容易累' },
  ],
  迁移: [
    {
      book: '太微赋',
      line: '财荫居迁移，为高商豪客',
      any: ['武曲', '天梁'],
      means: '出外经营有利',
    },
    {
      book: '发微论',
      line: '火铃到迁移，长途寂寞',
      any: ['火星', '铃星'],
      means: '出门在外多靠自己',
    },
  ],
  交友: [
    { book: '发微论', line: '尊星列贱位，主人多劳', all: ['紫微'], means: '常替朋友与部属操劳' },
    {
      book: '太微赋',
      line: '禄居奴仆，纵有官也奔驰',
      any: ['禄存', '化禄'],
      means: '好处多在与人来往里得，也因此奔忙',
    },
  ],
  官禄: [
    { book: '发微论', line: '官禄遇紫府，富而且贵', any: ['紫微', '天府'], means: '工作上能得位置与待遇' },
    {
      book: '太微赋',
      line: '太阳会文昌于官禄，金殿传胪',
      all: ['太阳', '文昌'],
      means: '利考试、公职与专业名声',
    },
    {
      book: '太微赋',
      line: '福星居于官宫，却成无用',
      all: ['天同'],
      means: '工作里求安逸，不爱冲在前面',
    },
  ],
  田宅: [
    { book: '发微论', line: '田宅遇破军，先破后成', all: ['破军'], means: '旧业守不住，自己再置' },
    { book: '太微赋', line: '禄存守于田财，堆金积玉', all: ['禄存'], means: '家底越积越厚' },
  ],
  福德: [
    { book: '太微赋', line: '官星居于福地，近贵荣财', all: ['紫微'], means: '与有分量的人来往而得益' },
    {
      book: '发微论',
      line: '福德遇劫空，奔走无力',
      any: ['地空', '地劫'],
      means: '心思用得多，得闲处要养神',
    },
  ],
  父母: [
    {
      book: '太微赋',
      line: '相貌逢凶，必带破相',
      any: hardStars,
      means: '头面容易磕碰，与长辈难得说到一处',
    },
  ],
}

const retold = (book: string, line: string, basis: string, means: string) => ({
  book,
  line,
  quote: `《${book}》：“${line}。”`,
  basis,
  means,
})

/** Those that speak of one palace. */
export function linesOfPalaces(board: ZiweiBoard): QuotedLine[] {
  return Object.entries(lines).flatMap(([name, told]) => {
    const index = palaceAt(board.soul, name)
    const { majorStars, minorStars } = board.palaces[index]!
    const stars = [...majorStars, ...minorStars]
    const standing = (wanted: readonly string[]) =>
      wanted.flatMap((star) =>
        stars
          .filter((each) => each.name === star || (each.mutagen && `化${each.mutagen}` === star))
          .map((each) => (each.name === star ? star : each.name + star)),
      )
    return told.flatMap(({ book, line, any = [], all = [], least = 1, branches, means }) => {
      const found = standing([...all, ...any])
      const isThere =
        (!branches || branches.includes(branchOfIndex(index))) &&
        (all.length ? found.length >= all.length : found.length >= least)
      const basis = `${listed(found)}在${name}宫`
      return isThere ? [{ palace: index, ...retold(book, line, basis, means) }] : []
    })
  })
}

/** Those that speak of the whole chart: on its patterns, and on the two kinds of 禄 in 财帛 and 田宅. */
export function linesOfChart(board: ZiweiBoard): QuotedLine[] {
  const onPatterns = findPatterns(board).flatMap(({ line, evidence, meaning, ofWholeLife }) =>
    line ? [{ palace: board.soul, ofWholeLife, ...retold(...line, evidence, meaning) }] : [],
  )
  const gain = birthMutagens(board).find(({ tag }) => tag === '禄')
  const places = ['财帛', '田宅'].map((name) => palaceAt(board.soul, name))
  const steady = board.starAt.get('禄存') ?? -1
  if (!gain || !places.includes(gain.index) || !places.includes(steady)) return onPatterns
  const [book, line] = ['太微赋', '禄合守田财，为烂谷堆金']
  const basis = `禄存与${gain.star}化禄同守财帛、田宅`
  return [...onPatterns, { palace: steady, ...retold(book, line, basis, '善于积蓄，家底厚') }]
}
