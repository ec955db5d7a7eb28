// @vitest-environment node
import { expect, test } from 'vitest'
import { readGeomancyReading, type GeomancyReading } from '@contracts/geomancy'
import { figures } from '../methods/geomancy/figures'
import { compute } from './geomancy'

const ask = async (input: object): Promise<unknown> =>
  JSON.parse(JSON.stringify(await compute({ action: 'reading', ...input } as never, {} as never)))

const cast = async (input: object): Promise<GeomancyReading> => readGeomancyReading(await ask(input))

const names = (figures: { name: string }[]) => figures.map(({ name }) => name).join(', ')

/**
 * Mothers, daughters, nieces; then right and left witness, judge and reconciler. The mothers of the first four are
 * examples printed in articles, with the daughters of the first and the third; the rest was worked with dots on paper.
 */
const charts = `
Acquisitio, Carcer, Puer, Rubeus
Conjunctio, Puella, Populus, Cauda Draconis
Fortuna Minor, Carcer, Puer, Cauda Draconis
Acquisitio, Fortuna Major, Conjunctio, Fortuna Major

Rubeus, Amissio, Caput Draconis, Albus
Rubeus, Amissio, Caput Draconis, Albus
Cauda Draconis, Acquisitio, Cauda Draconis, Acquisitio
Puella, Puella, Populus, Rubeus

Acquisitio, Albus, Fortuna Major, Via
Tristitia, Carcer, Caput Draconis, Puella
Caput Draconis, Fortuna Minor, Laetitia, Fortuna Minor
Puella, Rubeus, Via, Amissio

Laetitia, Laetitia, Conjunctio, Conjunctio
Fortuna Minor, Fortuna Major, Fortuna Major, Populus
Populus, Populus, Via, Fortuna Major
Populus, Fortuna Minor, Fortuna Minor, Rubeus

Tristitia, Fortuna Minor, Puella, Laetitia
Caput Draconis, Rubeus, Albus, Amissio
Puer, Fortuna Major, Fortuna Major, Laetitia
Cauda Draconis, Puella, Acquisitio, Rubeus

Puella, Amissio, Caput Draconis, Laetitia
Puer, Albus, Cauda Draconis, Amissio
Tristitia, Via, Via, Rubeus
Cauda Draconis, Puella, Acquisitio, Cauda Draconis

Puer, Amissio, Albus, Populus
Fortuna Minor, Laetitia, Conjunctio, Laetitia
Caput Draconis, Albus, Rubeus, Cauda Draconis
Acquisitio, Amissio, Via, Albus

Conjunctio, Tristitia, Fortuna Major, Cauda Draconis
Tristitia, Carcer, Puella, Conjunctio
Caput Draconis, Puer, Laetitia, Puer
Amissio, Acquisitio, Via, Carcer

Fortuna Minor, Populus, Puella, Carcer
Puella, Laetitia, Albus, Fortuna Major
Fortuna Minor, Albus, Fortuna Major, Tristitia
Cauda Draconis, Albus, Fortuna Minor, Populus

Via, Rubeus, Albus, Tristitia
Laetitia, Fortuna Minor, Amissio, Carcer
Puella, Fortuna Major, Rubeus, Fortuna Major
Laetitia, Caput Draconis, Via, Populus
`

for (const chart of charts.trim().split('\n\n')) {
  const [mothers = '', daughters, nieces, court] = chart.split('\n')
  test(`${mothers} fill the shield and the twelve houses`, async () => {
    const motherKeys = mothers.split(', ').map((name) => name.toLowerCase().replace(' ', '-'))
    const { shield, houses } = await cast({ method: 'manual', motherKeys })
    const { rightWitness, leftWitness, judge, reconciler } = shield
    expect([
      names(shield.mothers),
      names(shield.daughters),
      names(shield.nieces),
      names([rightWitness, leftWitness, judge, reconciler]),
    ]).toEqual([mothers, daughters, nieces, court])
    expect(names(houses.map(({ figure }) => figure))).toBe([mothers, daughters, nieces].join(', '))
  })
}

// The SHA-256 of "abc" is printed in its standard and begins ba 78: a dot for each set bit, from the first mother's top.
test('a seed gives the same four mothers for ever, whatever the hidden pickers say', async () => {
  const { input } = await cast({ method: 'random', seed: 'abc', motherKeys: ['via', 'via', 'via', 'via'] })
  expect(input.motherKeys).toEqual(['puella', 'amissio', 'caput-draconis', 'laetitia'])
})

/** Witnesses and judge of the first chart above, then of others: what the handbooks make of them. */
const verdicts = [
  ['two good witnesses under a judge without a say', 'acquisitio,carcer,puer,rubeus', 'general', '', '顺'],
  ['a good beginning that ends badly', 'acquisitio,albus,fortuna-major,via', 'general', '', '先顺后疑'],
  ['a poor start that turns', 'puella,amissio,caput-draconis,laetitia', 'general', '', '先难后顺'],
  [
    'an end that is wished for',
    'puella,amissio,caput-draconis,laetitia',
    'general',
    '怎样结束这份合约',
    '顺',
  ],
  ['nobody has a say', 'populus,populus,populus,populus', 'general', '', '未定'],
  ['a journey under the sign of the road', 'via,populus,populus,populus', 'travel', '', '顺'],
] as const
for (const [name, mothers, topicKey, matter, label] of verdicts)
  test(`verdict: ${name}`, async () => {
    const reading = await cast({ method: 'manual', motherKeys: mothers.split(','), topicKey, matter })
    expect(reading.verdict.label).toBe(label)
  })

const chart = { method: 'manual', motherKeys: ['acquisitio', 'carcer', 'puer', 'rubeus'] }

test.each([
  ['考研能考上吗', '', '学业', '考得上'],
  ['老公是不是外面有人', '', '感情', '感情还在'],
  ['考研能考上吗', 'money', '财运', '在两可之间'],
  ['考研能考上吗', 'general', '综合', '考得上'],
  ['', '', '综合', '这件事能成。'],
])('“%s” with the topic “%s” is judged as %s: %s', async (matter, topicKey, label, says) => {
  const { meta, verdict } = await cast({ ...chart, matter, topicKey })
  expect(meta.topic.label).toBe(label)
  expect(verdict.summary).toContain(says)
})

test('no figure says when somebody will die', async () => {
  const { verdict, modernSections } = await cast({ ...chart, matter: '爸爸会不会死' })
  expect(verdict).toMatchObject({ label: '不问盘', summary: expect.not.stringContaining('裁决') as string })
  expect(modernSections).toEqual([])
})

test('whoever asks about somebody ill reads of no loss and no ending', async () => {
  // The judge is 失去.
  const motherKeys = ['conjunctio', 'tristitia', 'fortuna-major', 'cauda-draconis']
  const read = (more: object) => cast({ ...chart, motherKeys, ...more })
  for (const { verdict, modernSections } of [
    await read({ matter: '妈妈的病什么时候好' }),
    await read({ topicKey: 'health' }),
  ]) {
    expect(verdict.summary).not.toContain('裁决')
    expect(modernSections.map(({ key }) => key)).toEqual(['health'])
  }
})

test('every figure has its own words for every place', () => {
  const texts = figures.map(({ summary, start, end, advice, houses }) => [
    summary,
    start,
    end,
    advice,
    ...houses,
  ])
  expect(texts.every((own) => own.length === 16 && own.every(Boolean))).toBe(true)
  expect(new Set(texts.flat()).size).toBe(16 * 16)
})

for (const [name, input, message] of [
  ['three mothers', { method: 'manual', motherKeys: ['via', 'puer', 'albus'] }, '四母'],
  ['a figure that there isn’t', { method: 'manual', motherKeys: ['via', 'puer', 'albus', 'x'] }, '四母'],
  ['a random chart without its seed', { method: 'random', seed: ' ' }, '局种'],
] as const)
  test(`${name} makes no chart`, () => expect(ask(input)).rejects.toThrow(message))
