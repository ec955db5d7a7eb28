import type { LiuyaoDisplayRow, LiuyaoJieshuoAnswer } from '@contracts/liuyao'
import type { JsonRecord } from '@contracts/read'

/** What panel and report both say of a reading. */

const sectionTitles = ['选取用神', '吉凶判断', '应期细节']

/** Empty for a reading that isn't written in sections. */
export function sectionsOf({ flow: { siDuan } }: LiuyaoJieshuoAnswer): { title: string; text: string }[] {
  const sections = [siDuan.section1, siDuan.section2, siDuan.section3]
  return siDuan.section1.narrative
    ? sections.flatMap(({ narrative: text }, at) =>
        text ? { title: `${at + 1}．${sectionTitles[at]}：`, text } : [],
      )
    : []
}

/** What a book on sites says of this chart, where a server knows it. */
export function siteWordsOf({
  flow: { zongHe },
}: LiuyaoJieshuoAnswer): { title: string; words: string[] } | null {
  const site = zongHe?.fengshui
  if (!site?.subjects.length) return null
  return {
    title: `风水专断（命中 ${site.totalHits}/${site.totalItems}）`,
    words: site.subjects.flatMap(({ title, items }) =>
      items.filter(({ hit }) => hit).map(({ text }) => `【${title}】${text}`),
    ),
  }
}

/** A line of the board for a language model: "四爻 父母丙戌 发动，化兄弟己酉". */
export function lineText(row: LiuyaoDisplayRow): string {
  const { label, liuQin, tianGan, diZhi, isKong, hasDong, shiYing, fuShen, shenshaLabels } = row
  const { bianLiuQin, bianTianGan, bianDiZhi, bianIsKong } = row
  return [
    ...[label, liuQin + tianGan + diZhi, shiYing],
    // The labels come after the chart, and have the void too.
    ...new Set([isKong && '旬空', ...shenshaLabels]),
    hasDong && `发动，化${bianLiuQin}${bianTianGan}${bianDiZhi}${bianIsKong ? '（旬空）' : ''}`,
    fuShen && `伏${row.fuShenLiuQin}${row.fuShenGanZhi}`,
  ]
    .filter(Boolean)
    .join(' ')
}

/** As much as a language model can weigh at once. */
export function shortReading({ category, theoryCard, flow }: LiuyaoJieshuoAnswer): JsonRecord {
  const { toneLabel, headline, keyReasons } = flow.verdict
  const { section1, section2, section3 } = flow.siDuan
  return {
    category: category.name,
    yongShen: theoryCard.yongShenList.slice(0, 4),
    verdict: `${toneLabel}：${headline}`,
    keyReasons,
    siDuan: [section1, section2, section3].map(({ narrative }) => narrative.slice(0, 500)).filter(Boolean),
  }
}
