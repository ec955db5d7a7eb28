import type { JieyouPillars, JieyouQimenPan, JieyouQimenPlateDisplay } from '../../contracts/jieyou.ts'
import type { FourPillars } from '../calendar/pillars.ts'
import { yinAnswer } from '../methods/qimen/answer.ts'
import { markPalace } from '../methods/qimen/palace-marks.ts'
import type { MomentPlate } from '../methods/qimen/yin-plate.ts'

const horseCorners: Record<string, JieyouQimenPlateDisplay['maPosition']> = {
  巳: 'top-left',
  申: 'top-right',
  寅: 'bottom-left',
  亥: 'bottom-right',
}

const black = '#000000'

/** A yin plate in the form of the six-chart board, that of a question as well as that of a birth. */
export function showPlate(cast: MomentPlate): { pan: JieyouQimenPan; display: JieyouQimenPlateDisplay } {
  const { info, palaces, yinGan } = yinAnswer(cast)
  const hidden = (id: number) => yinGan[id] ?? ''
  return {
    pan: { info, yinGan },
    display: {
      palaces: palaces.map(({ id, god, star, door, stemSky, stemEarth }) => {
        const { colors, problems, showKongWang } = markPalace(
          { id, stems: stemSky + stemEarth, door },
          cast.voids,
        )
        const stems = (signs: string) => [...signs].map((char) => ({ char, color: colors[char] ?? black }))
        return {
          id,
          god,
          star,
          door,
          showKongWang,
          menpo: problems.menpo,
          // The chief god has the tomb of earth.
          godRumu: god === '符' && id === 2,
          doorStyle: problems.menpo
            ? { color: 'var(--color-danger)', fontStyle: 'italic' }
            : { color: black, fontStyle: 'normal' },
          stemSkyList: stems(stemSky),
          stemEarthList: stems(stemEarth),
        }
      }),
      maPosition: horseCorners[cast.horse] ?? '',
      outerLabels: {
        top: hidden(9),
        bottom: hidden(1),
        leftArr: [4, 3, 8].map(hidden),
        rightArr: [2, 7, 6].map(hidden),
      },
    },
  }
}

export const signsOf = ({ year, month, day, hour }: FourPillars): JieyouPillars => ({
  yearGan: year[0]!,
  yearZhi: year[1]!,
  monthGan: month[0]!,
  monthZhi: month[1]!,
  dayGan: day[0]!,
  dayZhi: day[1]!,
  hourGan: hour[0]!,
  hourZhi: hour[1]!,
})
