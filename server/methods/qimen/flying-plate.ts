import { pillarPosition } from '../../calendar/ganzhi.ts'
import { boardOrder, byNumber, palaceOf } from './palaces.ts'
import { hidingStem, layStems, stemOnBoard, type Plate, type PlateSettings } from './rotating-plate.ts'

/** 飞盘: stars, doors and gods fly through the nine palaces by number. Nothing lodges, the centre has its own. */

export interface FlyingSettings extends PlateSettings {
  /** 阴阳皆顺: the gods fly upwards in 阴遁 too. Stars and doors come out the same either way. */
  godsUpwards?: boolean
}

export interface FlyingPlate extends Plate {
  /** The gods of the earth plate, by palace. */
  earthGods: Record<number, string>
}

const gods = { yang: [...'符蛇阴合勾常朱地天'], yin: [...'符蛇阴合虎常玄地天'] }

/** The stems of a decade's hours after 甲. */
const hourStems = '乙丙丁戊己庚辛壬癸'

/** The centre has a door of its own here, which the rotating plate lacks. */
const doorAtHome = (id: number) => palaceOf(id).door || '中'

export function castFlying(settings: FlyingSettings): FlyingPlate {
  const { isYang, ju, pillar, godsUpwards = false, hiddenFrom = 'zhishi' } = settings
  const { lodging = 'kun' } = settings
  const direction = isYang ? 1 : -1
  const lodge = lodging === 'yangGenYinKun' && isYang ? 8 : 2
  const earth = layStems(ju, '戊', isYang)
  const palaceWith = (stem: string) => boardOrder.find((id) => earth[id] === stem)!
  const hiddenStem = hidingStem(pillar)
  const home = palaceWith(hiddenStem)
  const starAt = palaceWith(stemOnBoard(pillar))
  const doorAt = byNumber(home, direction * (pillarPosition(pillar) % 10))

  const laid = (signs: Iterable<string>, from: number, step: number): Record<number, string> =>
    Object.fromEntries([...signs].map((sign, place) => [byNumber(from, step * place), sign]))
  const names = isYang ? gods.yang : gods.yin
  const godStep = godsUpwards ? 1 : direction
  const godAt = laid(names, starAt, godStep)
  const hidden = laid(hourStems, byNumber(home, direction), direction)

  return {
    palaces: boardOrder.map((id) => {
      const starHome = byNumber(id, home - starAt)
      const doorHome = byNumber(id, home - doorAt)
      return {
        id,
        star: palaceOf(starHome).star,
        door: doorAtHome(doorHome),
        god: godAt[id]!,
        heaven: earth[starHome]!,
        earth: earth[id]!,
        hidden: hiddenFrom === 'dipan' ? earth[doorHome]! : hidden[id]!,
      }
    }),
    earthGods: laid(names, home, godStep),
    hiddenStem,
    home,
    starAt,
    doorAt,
    lodge,
    star: palaceOf(home).star,
    // Texts exist for eight doors only: 中 is named after the palace in which the centre lodges.
    door: palaceOf(home === 5 ? lodge : home).door,
  }
}
