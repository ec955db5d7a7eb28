import type { TiebanHexagram, TiebanResult } from '../../../contracts/tieban.ts'

const hexagramLines = (label: string, { name, inner, outer, yuantang }: TiebanHexagram) => [
  `${label}：${name}（内卦${inner} · 外卦${outer} · 元堂${yuantang!.name}）`,
  yuantang!.quote,
  yuantang!.plain,
]

/** The chart as a text to take away. It tells the same as the page. */
export function tiebanReport(chart: TiebanResult, dstAdjusted: boolean): string {
  const { subject, gender, age, birth, input, tianDiShu, xiantian, houtian, dayun, disclaimer } = chart
  const { sky, skyGua, earth, earthGua } = tianDiShu
  return [
    '铁板神数命书',
    '',
    `命主：${subject || '—'}`,
    `性别：${gender}`,
    `虚岁：${age ?? '—'}`,
    `出生：${birth.solarText}（${birth.lunarText}）${dstAdjusted ? ' 夏令时-1h' : ''}`,
    `四柱：${input.yearGZ} ${input.monthGZ} ${input.dayGZ} ${input.hourGZ}`,
    `天地数：天 ${sky}（${skyGua}） · 地 ${earth}（${earthGua}）`,
    '',
    ...hexagramLines('先天卦 · 命运卦', xiantian!),
    '',
    ...hexagramLines('后天卦', houtian!),
    '',
    '大运',
    ...dayun.map(
      ({ hourZhi, yinyang, years, ageStart, ageEnd }) =>
        `${hourZhi || '—'} · ${yinyang}（${years}年） · ${ageStart}–${ageEnd} 岁`,
    ),
    '',
    disclaimer,
  ].join('\n')
}
