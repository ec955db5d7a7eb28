// @vitest-environment node
import { expect, test } from 'vitest'
import {
  mbtiTypeNames,
  readMbtiGroup,
  readMbtiPair,
  readMbtiQuestions,
  readMbtiReport,
  readMbtiScore,
} from '../../contracts/mbti'
import type { Call } from '../frame/call'
import { typeTexts } from '../methods/mbti/type-texts'
import { compute } from './mbti'

const ask = (input: object) => compute(input as Record<string, unknown>, {} as Call)

const questions = () => readMbtiQuestions(ask({ action: 'questions' }))
const score = (answers: unknown[], version = questions().version) =>
  readMbtiScore(ask({ action: 'score', answers, version }))
const report = (mbtiType: string, counts?: unknown) =>
  readMbtiReport(ask({ action: 'profile', mbtiType, counts }))
const person = (type: string, name = type, role = '') => ({ name, role, type })
const match = (a: object, b: object) => readMbtiPair(ask({ action: 'match', a, b }))
const group = (...types: string[]) =>
  readMbtiGroup(ask({ action: 'group', members: types.map((type) => person(type)) }))

const codes = Object.keys(mbtiTypeNames)

test('answers to an older set of questions are scored by that set, and a tie goes to the right pole', () => {
  const older = score([0, 0, 1, 1, 0, 1, 1, 0], '0.EINSTFPJ')
  expect(older.counts).toEqual({ E: 1, I: 1, S: 1, N: 1, T: 2, F: 0, J: 2, P: 0 })
  expect([older.mbtiType, older.profile.name]).toEqual(['INTJ', '战略家'])
})

test('whoever always taps A or always B gets as good as no leaning', () => {
  for (const answer of [0, 1]) {
    const { counts } = score(questions().questions.map(() => answer))
    const points = Object.values(counts as object)
    expect(points.reduce((sum, count) => sum + count, 0)).toBe(93)
    expect(points.every((count) => count === 11 || count === 12)).toBe(true)
  }
})

test.each([
  ...['热闹 E', '沉思 I', '事实 S', '想象 N', '公道 T', '体贴 F', '有序 J', '逗号 P'],
  ...['回家自己待着 I', '车票住处早早订好 J', '直接说漏洞在哪儿 T', '买没试过的那一种 N'],
])('an answer counts for its own letter: %s', (chosen) => {
  const [text, letter] = chosen.split(' ')
  const { questions: all } = questions()
  const place = all.findIndex(({ a, b }) => a === text || b === text)
  const pointsWith = (answer: number) =>
    (score(all.map((_question, index) => (index === place ? answer : 0))).counts as Record<string, number>)[
      letter!
    ]!
  const own = all[place]!.a === text ? 0 : 1
  expect(pointsWith(own) - pointsWith(1 - own)).toBe(1)
})

test.each([
  ['an open question', [0, 0, -1, 0], '0.ESTJ', '第 3 题还没选'],
  ['an answer too few', [0, 0, 1], '0.ESTJ', '第 4 题还没选'],
  ['an answer too many', [0, 0, 1, 1, 1], '0.ESTJ', '答案的数目与题目不符'],
  ['a version that nobody wrote', [0, 0, 1, 1], '2024', '题目版本无法识别，请重新打开测试'],
])('no type is made up from %s', (_name, answers, version, message) =>
  expect(() => score(answers, version)).toThrow(message),
)

// As the literature prints them.
test.each([
  ['INTJ', 'Ni Te Fi Se'],
  ['ENFP', 'Ne Fi Te Si'],
  ['ISFJ', 'Si Fe Ti Ne'],
  ['ESTP', 'Se Ti Fe Ni'],
])('the functions of %s are %s', (type, functions) =>
  expect(
    report(type)
      .profile.functions.map(({ key }) => key)
      .join(' '),
  ).toBe(functions),
)

test('the four scales are told from the counts of a test, and only from readable ones', () => {
  const counts = { E: 5, I: 18, S: 12, N: 11, T: 23, F: 0, J: 12, P: 12 }
  expect(
    report('ISTP', counts).dims.map(({ leftPct, rightPct, winner, clarity }) =>
      [leftPct, rightPct, winner, clarity].join(' '),
    ),
  ).toEqual(['22 78 I 清晰', '52 48 S 轻微', '100 0 T 非常清晰', '50 50 P 轻微'])
  for (const unreadable of [undefined, null, 'E5', { E: 5 }, { ...counts, E: 0, I: 0 }, { ...counts, S: -1 }])
    expect(report('ISTP', unreadable).dims).toEqual([])
})

test('two types have one number and one name, from both sides and on every page', () => {
  for (const one of codes) {
    const { bestMatches, challengeMatches } = report(one).profile
    const listed = new Map([...bestMatches, ...challengeMatches].map(({ code, score }) => [code, score]))
    for (const other of codes) {
      const { score, level, relation } = match(person(one), person(other)).report
      const { score: back, relation: sameRelation } = match(person(other), person(one)).report
      expect([back, sameRelation.name]).toEqual([score, relation.name])
      expect(group(one, other).report.pairs).toEqual([{ i: 0, j: 1, score, level, relation: relation.name }])
      expect(listed.get(other) ?? score).toBe(score)
    }
  }
  expect(match(person('INTJ'), person('ENTJ')).report.score).toBe(98)
  expect(match(person('INTJ'), person('ISFP')).report.score).toBe(67)
})

test('each of the two is told by name what is whose', () => {
  const [mei, an] = [person('ENFP', '小美'), person('ISTJ', '阿安', '丈夫')]
  const { dims } = match(mei, an).report
  expect(dims[0]).toMatchObject({ a: 'E', b: 'I', plus: expect.stringMatching(/^小美.+阿安/) })
  expect(match(an, mei).report.dims.map(({ plus, minus }) => plus + minus)).toEqual(
    dims.map(({ plus, minus }) => plus + minus),
  )
})

test.each([
  ['', '男朋友', '亲密关系'],
  ['', '朋友', '朋友之间'],
  ['', '学姐', '朋友之间'],
  ['', '女儿', '家人之间'],
  ['', '女儿的同学', '朋友之间'],
  ['领导', '下属', '上下级'],
  ['', '合伙人', '一起共事'],
  ['父亲', '母亲', '亲密关系'],
  ['妻子', '儿子', '家人之间'],
  ['', '外孙女', '家人之间'],
  ['', '网友阿飞', undefined],
  ['朋友', '客户', undefined],
])('“%s” and “%s” stand in the scene %s', (role, otherRole, scene) => {
  const { report } = match(person('INTJ', '甲', role), person('ESFJ', '乙', otherRole))
  expect(report.scene?.name).toBe(scene)
  expect(report.dims.every(({ sceneTip }) => !!sceneTip === !!scene)).toBe(true)
})

test('a group hears what it has, what it lacks and how each two get on', () => {
  const { report } = group('INTJ', 'ENTJ', 'INTP')
  // 98 for a different first letter, 90 for a different last one, 92 for both.
  expect(report.pairs.map(({ i, j, score }) => [i, j, score])).toEqual([
    [0, 1, 98],
    [0, 2, 90],
    [1, 2, 92],
  ])
  expect(report.average).toBe(93)
  expect(report.groups).toEqual([{ key: 'NT', name: '分析家', count: 3 }])
  expect(report.letters).toEqual({ E: 1, I: 2, S: 0, N: 3, T: 3, F: 0, J: 2, P: 1 })
  expect(report.gaps.map((gap) => gap.slice(0, 6))).toEqual(['没有人偏实感', '没有人偏情感'])
})

test('somebody without a type is named in the refusal', () =>
  expect(() => match(person('INTJ'), person('intj', '小王'))).toThrow('小王的人格类型不正确'))

test('no text could stand under another type: nothing longer than a phrase occurs twice', () => {
  const firstSeen = new Map<string, string>()
  for (const [code, texts] of Object.entries(typeTexts))
    for (const text of Object.values(texts).flat()) {
      const runs =
        text.length < 8
          ? [text]
          : Array.from({ length: text.length - 7 }, (_none, at) => text.slice(at, at + 8))
      for (const run of runs) {
        expect([run, firstSeen.get(run) ?? code]).toEqual([run, code])
        firstSeen.set(run, code)
      }
    }
})
