import type { QimenPalace, QimenStemMark } from '@/utils/methods/qimen-chart'
import { relationsOf, type Relations } from './relations'

/** The board has room for one character of each. */
const gods: Record<string, string> = {
  符: '值符',
  蛇: '腾蛇',
  阴: '太阴',
  合: '六合',
  虎: '白虎',
  玄: '玄武',
  地: '九地',
  天: '九天',
  勾: '勾陈',
  常: '太常',
  朱: '朱雀',
}

/**
 * What a palace holds, for people who hear the board: "巽四宫，值符，天盘丁，天蓬星，地盘戊，休门，空亡". `labels`: words that
 * stand in its head, such as whose it is.
 */
export function spokenPalace(
  palace: QimenPalace,
  relations: Relations | null = null,
  labels: readonly (string | undefined)[] = [],
): string {
  const stems = (plate: string, marks: readonly QimenStemMark[]) =>
    marks.length
      ? plate + marks.map(({ char }) => char + relationsOf(relations, char).join('')).join('、')
      : ''
  const { name, god, star, door, stemSkyList, stemEarthList, showKongWang, problems } = palace
  return [
    name,
    ...labels,
    gods[god] ?? god,
    stems('天盘', stemSkyList),
    [...star].map((each) => `天${each}星`).join('、'),
    stems('地盘', stemEarthList),
    door && `${door}门`,
    showKongWang ? '空亡' : '',
    problems?.menpo ? '门迫' : '',
    problems?.rumu ? '入墓' : '',
    problems?.jixing ? '击刑' : '',
  ]
    .filter(Boolean)
    .join('，')
}
