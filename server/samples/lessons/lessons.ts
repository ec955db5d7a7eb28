/** The lessons of the sample courses. `npm run art lessons` films them into this folder. */

type Element = '木' | '火' | '土' | '金' | '水'

export interface Lesson {
  title: string
  /** Five stand in a ring, more of them in two rows. */
  signs: { sign: string; element: Element }[]
  steps: { words: string; element: Element; lit: number[]; arrow?: [from: number, to: number] }[]
}

export const secondsOfStep = 2.4

const signsOf = (signs: string, elements: string) =>
  [...signs].map((sign, at) => ({ sign, element: elements[at] as Element }))

const ring = signsOf('木火土金水', '木火土金水')

const arrowStep = (from: number, to: number, words: string) => ({
  words,
  element: ring[from]!.element,
  lit: [from, to],
  arrow: [from, to] as [number, number],
})

export const lessons: Record<string, Lesson> = {
  stems: {
    title: '十天干',
    signs: signsOf('甲乙丙丁戊己庚辛壬癸', '木木火火土土金金水水'),
    steps: [
      { words: '甲乙属木，甲为阳木，乙为阴木', element: '木', lit: [0, 1] },
      { words: '丙丁属火，丙为阳火，丁为阴火', element: '火', lit: [2, 3] },
      { words: '戊己属土，戊为阳土，己为阴土', element: '土', lit: [4, 5] },
      { words: '庚辛属金，庚为阳金，辛为阴金', element: '金', lit: [6, 7] },
      { words: '壬癸属水，壬为阳水，癸为阴水', element: '水', lit: [8, 9] },
    ],
  },
  branches: {
    title: '十二地支',
    signs: signsOf('子丑寅卯辰巳午未申酉戌亥', '水土木木土火火土金金土水'),
    steps: [
      { words: '寅卯属木，生肖为虎、兔', element: '木', lit: [2, 3] },
      { words: '巳午属火，生肖为蛇、马', element: '火', lit: [5, 6] },
      { words: '申酉属金，生肖为猴、鸡', element: '金', lit: [8, 9] },
      { words: '亥子属水，生肖为猪、鼠', element: '水', lit: [11, 0] },
      { words: '辰戌丑未属土，生肖为龙、狗、牛、羊', element: '土', lit: [4, 10, 1, 7] },
    ],
  },
  begetting: {
    title: '五行相生',
    signs: ring,
    steps: [
      arrowStep(0, 1, '木生火：木头点燃成火'),
      arrowStep(1, 2, '火生土：火烧尽化为灰土'),
      arrowStep(2, 3, '土生金：金属藏在土石之中'),
      arrowStep(3, 4, '金生水：金凉而凝露成水'),
      arrowStep(4, 0, '水生木：水滋养草木'),
    ],
  },
  curbing: {
    title: '五行相克',
    signs: ring,
    steps: [
      arrowStep(0, 2, '木克土：树根破开泥土'),
      arrowStep(2, 4, '土克水：堤坝挡住流水'),
      arrowStep(4, 1, '水克火：水能灭火'),
      arrowStep(1, 3, '火克金：烈火熔化金属'),
      arrowStep(3, 0, '金克木：刀斧砍伐树木'),
    ],
  },
}

const timeText = (seconds: number) => `00:00:${seconds.toFixed(3).padStart(6, '0').replace('.', ',')}`

export const subtitlesOf = ({ steps }: Lesson): string =>
  steps
    .map(
      ({ words }, at) =>
        `${at + 1}\n${timeText(at * secondsOfStep)} --> ${timeText((at + 1) * secondsOfStep - 0.05)}\n${words}\n`,
    )
    .join('\n')
