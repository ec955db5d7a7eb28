import type { ToolId } from '../../src/utils/app/tools.ts'
import type { Drawing } from './drawing.ts'
import {
  arc,
  around,
  box,
  circle,
  crescent,
  glint,
  line,
  petals,
  polar,
  rays,
  round,
  star,
  type Point,
} from './shapes.ts'

const centre: Point = [24, 24]

const dots = (radius: number, ...points: Point[]) => points.map(([x, y]) => circle(x, y, radius)).join('')

const fivePlaces = around(5).map((angle) => polar([24, 25], 16, angle))

/** Feathers with their quills, spread from the handle. */
function featherFan(foot: Point): string {
  const angles = [-44, -22, 0, 22, 44]
  const feathers = angles.map((angle, index) => {
    const curve = [polar(foot, 33, angle - 9), polar(foot, 33, angle + 9), polar(foot, 21, angle + 11)]
    const start = index ? '' : line(foot, polar(foot, 21, angle - 11))
    return `${start}C${curve.map(([x, y]) => `${round(x)} ${round(y)}`).join(' ')}`
  })
  return `${feathers.join('')}z${rays(foot, 13, 22, angles)}`
}

/** Every method with a picture of its own, by tool key. */
export const toolIcons: Record<ToolId | 'fortune' | 'sun' | 'moon', Drawing> = {
  // A sheet and a writing brush.
  notes: {
    line: 'M27 6.5H12a4 4 0 0 0-4 4v27a4 4 0 0 0 4 4h20a4 4 0 0 0 4-4V27M15 31h12M15 23h6M42 6 30.5 17.5',
    accent: 'M31.6 14.2l3 3c1.2 4.2-3.6 8.6-9.8 8.8 1-5.6 1.8-10.6 6.8-11.8z',
  },
  // Four pillars of stem and branch; the day pillar is one's own.
  bazi: {
    line: [0, 1, 2, 3].map((at) => box(6 + at * 10, 6.5, 6, 35, 2) + `M${6 + at * 10} 24h6`).join(''),
    accent: box(26, 6.5, 6, 35, 2),
  },
  // Twelve palaces around the emperor's star.
  ziwei: {
    line:
      box(7, 7, 34, 34, 4) +
      box(15.5, 15.5, 17, 17, 0.5) +
      'M15.5 7v8.5M24 7v8.5M32.5 7v8.5M15.5 32.5V41M24 32.5V41M32.5 32.5V41' +
      'M7 15.5h8.5M7 24h8.5M7 32.5h8.5M32.5 15.5H41M32.5 24H41M32.5 32.5H41',
    accent: glint(centre, 8),
  },
  // The luopan: dial and needle.
  qimen: {
    line:
      line(...around(8, 22.5).map((angle) => polar(centre, 20, angle))) +
      'z' +
      circle(24, 24, 10.5) +
      rays(centre, 14.5, 18, around(8)),
    accent: line([24, 16], [27, 24], [24, 32], [21, 24]) + 'z',
  },
  // The nine palaces.
  'qimen-chuantong': {
    line: box(7, 7, 34, 34, 4) + 'M18.3 7v34M29.7 7v34M7 18.3h34M7 29.7h34',
    accent: box(18.3, 18.3, 11.4, 11.4, 0),
  },
  // A hexagram with one moving line.
  liuyao: {
    line: 'M8 7.5h11.5M28.5 7.5H40M8 14.1h32M8 20.7h11.5M28.5 20.7H40M8 33.9h11.5M28.5 33.9H40M8 40.5h32',
    accentLine: 'M8 27.3h32',
  },
  meihua: {
    line: petals([24, 25], 10.5, 8.6, 5) + rays([24, 25], 6, 9, around(5)),
    accent: circle(24, 25, 3.4),
  },
  // The diviner's board: round heaven with the Dipper on square earth.
  liuren: {
    line: box(7, 7, 34, 34, 4) + circle(24, 24, 13.5),
    accentLine: line(
      [15.5, 20],
      [19.5, 18.5],
      [23, 20.5],
      [26, 23.5],
      [26, 29.5],
      [32, 30],
      [33, 23.5],
      [26, 23.5],
    ),
  },
  // A bell with a wooden tongue, the old sense of a golden mouth.
  jinkue: {
    line: 'M20.5 13V9.5a3.5 3.5 0 0 1 7 0V13M17 13h14l5.5 24c-8-4.5-17-4.5-25 0zM14.6 24h18.8',
    accent: circle(24, 39, 3.6),
  },
  // The abacus of the iron-plate school.
  tieban: {
    line: box(5.5, 8, 37, 32, 4) + 'M5.5 19h37M14.5 8v32M24 8v32M33.5 8v32',
    solid: [14.5, 33.5]
      .map(
        (x) =>
          box(x - 3.8, 11.2, 7.6, 4.6, 2) + box(x - 3.8, 28.4, 7.6, 4.6, 2) + box(x - 3.8, 33.8, 7.6, 4.6, 2),
      )
      .join(''),
    accent: box(20.2, 11.2, 7.6, 4.6, 2) + box(20.2, 22.4, 7.6, 4.6, 2) + box(20.2, 27.8, 7.6, 4.6, 2),
  },
  // A bronze tripod, the image of what is settled.
  dadingshu: {
    line: 'M6.5 15h35M10 15c0 11.5 3.5 17 14 17s14-5.5 14-17M11.5 15V8.5h6V15M30.5 15V8.5h6V15M13.3 28c.2 5-1.3 8.5-2.3 14h5.5c.3-4 1-7 2.3-10.7M34.7 28c-.2 5 1.3 8.5 2.3 14h-5.5c-.3-4-1-7-2.3-10.7M24 32v7.5',
    accent: box(14.5, 18.7, 19, 5.2, 2.6),
  },
  // The zodiac wheel with a trine.
  astrology: {
    line: circle(24, 24, 18.5) + circle(24, 24, 12.5) + rays(centre, 12.5, 18.5, around(12, 15)),
    accent: line(...around(3).map((angle) => polar(centre, 9, angle))) + 'z',
  },
  mbti: {
    line: 'M8 15h8.5c-2-5 .5-8.5 4.5-8.5s6.5 3.5 4.5 8.5H34v8.5c5-2 8.500.5 8.5 4.5s-3.5 6.5-8.5 4.5V41H8v-8.5c4 1.5 7-.5 7-4.5s-3-6-7-4.5z',
    accent: dots(2.4, [21.5, 24.5], [28.5, 24.5], [21.5, 31.5], [28.5, 31.5]),
  },
  // Sun and moon united, the five planets in a row.
  qizheng: {
    line: 'M29.5 26.5A12 12 0 1 1 22 6.5a10 10 0 0 0 7.5 20z',
    accent: circle(32, 15, 6),
    solid: dots(2, [7, 34], [15, 38], [24, 39.5], [33, 38], [41, 34]),
  },
  // The moon among its mansions.
  sukuyo: {
    line: crescent([17, 25], 12, 10, 5, 130) + 'M29.5 7.5l8 6.5M40.5 33.5l-9 7.5',
    solid: dots(2.4, [29.5, 7.5], [37.5, 14], [40.5, 33.5], [31.5, 41]),
    accent: glint([35, 23.5], 6.5),
  },
  // A coin marked by a cord.
  yuzhishu: {
    line: circle(24, 19, 13) + box(19.5, 14.5, 9, 9, 0.5),
    accent: circle(24, 34.5, 3.2) + 'M21.8 37.7h4.4l2.3 6.8h-9z',
    accentLine: 'M24 4.8V4',
  },
  // A pavilion.
  tuting: {
    line: 'M24 5.5V9M5.5 20.5C14 19.5 20.5 15.5 24 9c3.5 6.5 10 10.5 18.5 11.5zM12.5 20.5V38M35.5 20.5V38M7.5 41.5h33M7.5 41.5 9 38h30l1.5 3.5',
    accent: circle(24, 28.5, 4),
  },
  // An ingot.
  yicuojin: {
    line: 'M5.5 17c0 13 5 23 12.5 23h12c7.5 0 12.5-10 12.5-23-4 .5-7 2.5-9.5 6.5-5 3.5-13 3.5-18 0C12.5 19.5 9.5 17.5 5.5 17zM15 23.5C15.5 14.5 19 10 24 10s8.5 4.5 9 13.5',
    accent: 'M15 23.5C15.5 14.5 19 10 24 10s8.5 4.5 9 13.5c-5 3.5-13 3.5-18 0z',
  },
  // A feather fan.
  qiaolian: {
    line: featherFan([24, 34.5]),
    accent: circle(24, 39, 3.6),
    accentLine: 'M24 39v4.5',
  },
  xuanguan: {
    line: box(8, 21, 32, 20.5, 4) + 'M14.5 21v-4.5a9.5 9.5 0 0 1 19 0V21',
    accent: 'M22 30.6a3.5 3.5 0 1 1 4 0l1 5.9h-6z',
  },
  // A grotto with a book in it.
  yudong: {
    line: 'M24 26c-4-3-9-4-18-3.5v16c9-.5 14 .5 18 3.5 4-3 9-4 18-3.5v-16c-9-.5-14 .5-18 3.5zM24 26v16',
    accent: circle(24, 12, 7.5) + circle(24, 12, 2.6),
  },
  // A junk under sail.
  chuxing: {
    line: 'M6 31.5h36c-2 6.5-5.5 9.5-10 9.5H16c-4.5 0-8-3-10-9.5zM22 31.5V6.5M22 7.5c9 2 15 8.5 17 18H22M22 16.5h12',
    accent: 'M18 13v12.5H8.5C10 20 13 16 18 13z',
  },
  // The rabbit of the twelve animals.
  shenshu: {
    line: 'M8.5 25c0-5 3.5-8.5 8-9-2-6-1-10 1.5-10.5 3 2 4 6.5 3 11 1.5-5.5 4.5-9 8-9 1 4.5-1 9-4.5 11.5 1.5 1.5 3.5 3 5.5 3 7 .5 11.5 6 11.5 12 0 4.5-2 7.5-5.5 7.5H14c-1-3.5 2.5-4 2-6.5l-.5-4c-4.5 0-7-2.5-7-6zM27.5 41.5c-2-7 2-11.5 7.5-11',
    solid: circle(15.5, 23, 1.8),
    accent: circle(41.5, 33, 0),
  },
  // A keypad telephone.
  haoma: {
    line: box(12, 5, 24, 38, 4.5) + 'M21.5 10h5',
    accent: circle(24, 36.5, 3.4),
    solid: dots(1.8, ...[16.5, 22.5, 28.5].flatMap((y) => [18, 24, 30].map((x): Point => [x, y]))),
  },
  // A name seal and its print.
  quming: {
    line: 'M20 22.5c0-4.5-3.5-5.5-3.5-9.5a7.5 7.5 0 0 1 15 0c0 4-3.5 5-3.5 9.5' + box(10, 22.5, 28, 11, 3),
    accentLine: 'M10 41h28',
  },
  // A month with one good day.
  zeri: {
    line: box(6.5, 9, 35, 32, 4) + 'M6.5 18h35M15.5 5.5v6.5M32.5 5.5v6.5',
    solid: dots(1.9, [15, 25], [24, 25], [33, 25], [15, 34], [33, 34]),
    accent: circle(24, 33.5, 4.2),
  },
  // Five elements: each feeds its neighbour and holds the next but one.
  wuxing: {
    line:
      fivePlaces
        .slice(1)
        .map(([x, y]) => circle(x, y, 4.6))
        .join('') +
      around(5)
        .map((angle) => arc([24, 25], 16, angle + 23, angle + 49))
        .join(''),
    accent: circle(24, 9, 5.7),
  },
  tarot: {
    line:
      box(18.5, 10, 22, 32, 3.5) + 'M14.5 10.6 8.6 11.8a3.3 3.3 0 0 0-2.5 3.9l5 23.5a3.3 3.3 0 0 0 3.2 2.6',
    accent: star([29.5, 26], 8, 3.8, 8),
  },
  // Two dominoes; the one and the four are red by custom.
  yapai: {
    line: box(6.5, 7, 15, 34, 3.5) + box(26.5, 7, 15, 34, 3.5) + 'M6.5 24h15M26.5 24h15',
    accent: circle(14, 15.5, 3.2),
    solid: dots(
      1.9,
      [11, 29.5],
      [17, 29.5],
      [14, 32.5],
      [11, 35.5],
      [17, 35.5],
      [31, 12.5],
      [37, 18.5],
      [34, 15.5],
      [31, 29.5],
      [37, 35.5],
    ),
  },
  // A hand that counts on its joints.
  qiazhi: {
    line: 'M15 29V13.5a3 3 0 0 1 6 0V23M21 23V9a3 3 0 0 1 6 0v14M27 23V11a3 3 0 0 1 6 0v12M33 23v-6.5a3 3 0 0 1 6 0V30c0 7.5-5 12.5-12 12.5h-2c-5 0-8-2-11-6l-6-8a3 3 0 0 1 4.8-3.6L15 29',
    accent: 'M15 13.5a3 3 0 0 1 6 0V22h-6z',
  },
  // A thread-bound book with its title slip.
  books: {
    line: box(8, 6, 32, 36, 3) + 'M16 6v36M8 13.5h8M8 20.5h8M8 27.5h8M8 34.5h8',
    accent: box(27, 11, 8, 17, 1.5),
  },
  // The leaf of a tear-off almanac.
  wanianli: {
    line: 'M8.5 14v23.5a4 4 0 0 0 4 4H29l10.5-11V14M29 41.5v-7a4 4 0 0 1 4-4h6.5' + box(8.5, 6, 31, 8, 2.5),
    accent: crescent([22, 26], 7, 5.8, 20, 110),
  },
  // Drifting qi.
  wuyun: {
    line: 'M13 40h21.5a8 8 0 0 0 1-15.9 12 12 0 0 0-22.9-1.6A8.8 8.8 0 0 0 13 40zM18 33h9.5a4.5 4.5 0 1 0-4.5-4.5',
    accent: circle(37.5, 12, 5),
  },
  // Lots in their tube.
  fortune: {
    line: 'M12.5 22.5c0-2.5 5.1-4.5 11.5-4.5s11.5 2 11.5 4.5S30.4 27 24 27s-11.5-2-11.5-4.5zM12.5 22.5v15c0 2.5 5.1 4.5 11.5 4.5s11.5-2 11.5-4.5v-15M19 18.5 15.5 6.5M27.5 18l2-11.5M31.5 19l5-9.5',
    accent: box(20.2, 4, 5.2, 19, 2),
  },
  sun: {
    line: rays(centre, 15, 19, around(8)),
    accent: circle(24, 24, 9.5),
  },
  moon: {
    line: crescent([22.5, 25], 16.5, 13.5, 10, 105),
    accent: glint([35, 13], 7.5),
  },
}
