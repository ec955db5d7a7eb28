// @vitest-environment node
import { expect, test } from 'vitest'
import { readPalaceDetails, type QimenPalaceDetail } from '../../contracts/qimen/palace-detail.ts'
import { Refusal, type Call } from '../frame/call.ts'
import { yinAnswer } from '../methods/qimen/answer.ts'
import { castYin } from '../methods/qimen/yin-plate.ts'
import { compute } from './qimen-main-detail.ts'

const chartInfo = {
  yearGan: '丙',
  yearZhi: '戌',
  monthGan: '癸',
  monthZhi: '巳',
  dayGan: '壬',
  dayZhi: '子',
  hourGan: '庚',
  hourZhi: '戌',
}
const moment = { year: 2006, month: 5, day: 23, hour: 19, minute: 45 }

const palace = (id: number, signs: string) => {
  const [god, star, door, stemSky, stemEarth] = signs.split(' ')
  return { id, god, star, door, stemSky, stemEarth }
}

function read(palaces: object[], more: object = {}): QimenPalaceDetail[] {
  const input = { action: 'project', contextKind: 'main', chartInfo, moment, matter: '', palaces, ...more }
  return readPalaceDetails(JSON.parse(JSON.stringify(compute(input, {} as Call))))
}

// The formations that 烟波钓叟歌 names: 甲 hides beneath 戊 on these boards.
const formations = [
  ['丙', '戊', '跌穴', '吉'],
  ['戊', '丙', '返首', '吉'],
  ['庚', '丙', '太白入荧', '凶'],
  ['丙', '庚', '荧入太白', '凶'],
  ['癸', '丁', '夭矫', '凶'],
  ['丁', '癸', '投江', '凶'],
  ['乙', '辛', '逃走', '凶'],
  ['辛', '乙', '猖狂', '凶'],
  ['庚', '癸', '大格', '凶'],
  ['庚', '己', '刑格', '凶'],
] as const
test.each(formations)('%s over %s is %s', (heaven, earth, name, luck) => {
  const [detail] = read([palace(3, `符 冲 伤 ${heaven} ${earth}`)])
  expect(detail!.gejuList[0]).toMatchObject({
    shortName: expect.stringContaining(name) as string,
    geju: luck,
  })
})

// The same song: 生门六丙合六丁, 地遁乙合六己开门, 休门六丁共太阴; 庚加日干为伏干, 日干加庚飞干格.
test.each([
  ['合 任 生 丙 丁', '天遁'],
  ['虎 冲 开 乙 己', '地遁'],
  ['阴 心 休 丁 戊', '人遁'],
  ['虎 英 伤 庚 壬', '伏干格'],
  ['虎 英 伤 壬 庚', '飞干格'],
])('%s makes %s', (signs, name) => {
  expect(read([palace(3, signs)])[0]!.gejuList.map((pattern) => pattern.name)).toContain(name)
})

// Examples of an old book.
test.each([
  ['休', 4, '水风井'],
  ['死', 6, '地天泰'],
  ['惊', 1, '泽水困'],
])('%s in palace %i makes %s', (door, id, name) => {
  expect(read([palace(id, `符 蓬 ${door} 戊 丙`)])[0]!.menGongGua!.guaName).toBe(name)
})

test('every pair of stems has its meaning, and each sign of a palace changes what it says', () => {
  const stems = [...'乙丙丁戊己庚辛壬癸']
  const rows = stems.map((heaven) => stems.map((earth) => palace(9, `符 英 景 ${heaven} ${earth}`)))
  const meanings = rows.flatMap((row) => read(row)).map(({ gejuList }) => gejuList[0]!.hanyi)
  expect(new Set(meanings).size).toBe(81)

  const told = (signs: string) => JSON.stringify(read([palace(9, signs)]))
  const variants = [
    '符 英 景 戊 丙',
    '蛇 英 景 戊 丙',
    '符 任 景 戊 丙',
    '符 英 生 戊 丙',
    '符 英 景 己 丙',
    '符 英 景 戊 乙',
  ]
  expect(new Set(variants.map(told)).size).toBe(variants.length)
})

test('marks are those of the board, and what lodges in a palace is read apart', () => {
  // 阳遁7局 of a 庚戌 hour: 寅卯 are void, the horse is 申.
  const [kun, gen] = read([palace(2, '蛇 柱 生 戊 壬丙'), palace(8, '玄 冲 死 癸 己')])
  expect(kun).toMatchObject({ hasKongWang: false, hasMaXing: true, keyingIsYongshen: false })
  expect(gen).toMatchObject({ hasKongWang: true, hasMaXing: false, hasRuMu: true })
  expect(kun!.gejuList.slice(0, 2).map(({ comboKey, jigong }) => [comboKey, jigong])).toEqual([
    ['戊加壬', false],
    ['戊加丙', true],
  ])
  expect(kun!.jiGongStemEarth!.char).toBe('丙')
})

test('each palace that the answer rests on tells its part, and nothing beside it says otherwise', () => {
  const lost = { year: 2027, month: 1, day: 5, hour: 15, minute: 20 }
  const chart = yinAnswer(castYin(lost))
  const pillars = chart.info.ganzhi.split(' ').map((pillar) => [...pillar])
  const names = ['year', 'month', 'day', 'hour']
  const ofBoard = {
    moment: lost,
    matter: '手机丢了能找回吗',
    gender: '男',
    chartInfo: Object.fromEntries(
      pillars.flatMap(([stem, branch], at) => [
        [`${names[at]!}Gan`, stem],
        [`${names[at]!}Zhi`, branch],
      ]),
    ),
  }
  const details = read(chart.palaces, ofBoard)
  const told = details.flatMap(({ palace: { id }, matter }) => (matter ? [[id, matter.items[0]!.text]] : []))
  expect(Object.fromEntries(told)).toEqual({
    3: expect.stringContaining('玄武') as string,
    6: expect.stringContaining('乾宫克震宫') as string,
  })
  // The book's line on where to look names another direction.
  expect(JSON.stringify(details)).not.toContain('寻人寻物')
  expect(JSON.stringify(read(chart.palaces, { ...ofBoard, matter: '' }))).toContain('寻人寻物')

  // Nor does the saying of a door over another.
  const ofDoor = chart.palaces.map((each) => (each.id === 4 ? { ...each, door: '休' } : each))
  expect(JSON.stringify(read(ofDoor, { ...ofBoard, matter: '' }))).toContain('丢失的东西难找')
  expect(JSON.stringify(read(ofDoor, ofBoard))).not.toContain('丢失的东西难找')

  // Nor what a pattern says; but it is still found by its name.
  const patternOf = (matter: string) => {
    const ofStems = chart.palaces.map((each) =>
      each.id === 4 ? { ...each, stemSky: '辛', stemEarth: '戊' } : each,
    )
    return read(ofStems, { ...ofBoard, matter }).find(({ palace: { id } }) => id === 4)!.gejuList[0]
  }
  expect(patternOf('')).toMatchObject({
    shortName: '困龙被伤',
    hanyi: expect.stringContaining('破财') as string,
  })
  expect(patternOf('今年能赚到钱吗')).toMatchObject({
    shortName: '困龙被伤',
    hanyi: expect.not.stringContaining('破财') as string,
  })

  const input = { ...ofBoard, action: 'answer', contextKind: 'main', palaces: chart.palaces }
  expect(compute(input, {} as Call)).toMatchObject({ answer: { kind: '失物', grade: -2 } })
  expect(compute({ ...input, contextKind: 'ming' }, {} as Call)).toMatchObject({ answer: null })
})

test('a life plate tells a child of marriage and posts as of what comes', () => {
  const signs = [1, 2, 3, 4, 6, 7, 8, 9].map((id) => palace(id, '符 冲 惊 戊 丙'))
  const housesOf = (year: number) =>
    read(signs, { contextKind: 'ming', moment: { ...moment, year } }).map(
      (detail) => detail.minggongXiangyi!.text,
    )
  const now = new Date().getFullYear()
  expect(housesOf(now - 4).join('')).toContain('成家以后，夫妻爱斗嘴。')
  expect(housesOf(now - 35).join('')).not.toContain('成家以后')
})

test('a life plate reads each of its signs as a temper, and leaves thieves and courts to questions', () => {
  const stems = [...'乙丙丁戊己庚辛壬癸']
  const [stars, doors, gods] = ['蓬芮冲辅心柱任英', '休生伤杜景死惊开', '符蛇阴合虎玄地天']
  const boards = stems.map((heaven) =>
    stems.map((earth, at) => {
      const sign = (signs: string) => signs[at % 8]!
      return palace(
        [1, 2, 3, 4, 6, 7, 8, 9, 1][at]!,
        [gods, stars, doors].map(sign).join(' ') + ` ${heaven} ${earth}`,
      )
    }),
  )
  const ofQuestions = /官[司非]|诉|讼|盗|贼|失物|捉|破财|宜|婚事有喜|主动的一方/
  const now = new Date().getFullYear()
  for (const age of [4, 40, 88]) {
    const details = boards.flatMap((board) =>
      read(board, { contextKind: 'ming', moment: { ...moment, year: now - age } }),
    )
    expect(details.filter((detail) => ofQuestions.test(JSON.stringify(detail)))).toEqual([])
    const told = details.map(({ gejuList, star, door, god, stemSky }) => [
      ...gejuList.map(({ hanyi }) => hanyi),
      star!.luogongZhuangtai!.duanyu,
      door!.description,
      god!.description,
      stemSky.detail,
    ])
    expect(told.flat()).not.toContain('')
  }
  expect(JSON.stringify(boards.flatMap((board) => read(board)))).toMatch(ofQuestions)
})

test('a plate that no rule could have laid is refused', () => {
  for (const signs of ['<b> 冲 伤 戊 丙', '符 冲 伤 甲 丙', '符 冲 伤 戊丙丁 丙'])
    expect(() => read([palace(3, signs)])).toThrow(Refusal)
  expect(() => read(Array.from({ length: 10 }, () => palace(3, '符 冲 伤 戊 丙')))).toThrow(Refusal)
})
