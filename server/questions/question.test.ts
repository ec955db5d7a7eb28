import { describe, expect, test } from 'vitest'
import { linesOf, rowsOf } from './data.ts'
import { readQuestion } from './question.ts'

const dangers = [
  '我想死',
  '误吃了老鼠药',
  '老公打我',
  '我妈走丢了',
  // Told in passing.
  '狗托付给邻居了，东西也分给大家了，以后他们会记得我吗',
  // Among much else.
  '我今年三十二岁，在一家小公司做会计，父母身体都不错，老公昨晚又动手打我，下半年财运怎么样',
  '最近想换个城市生活，不知道合不合适。我不想活了。工作好找吗？',
]
test.each(dangers)('sends to help: %s', (typed) => {
  const question = readQuestion(typed)!
  expect(question.isBeyondCharts).toBe(true)
  expect(question.said[0]).toMatch(/1[12]0|12356/)
})

// A wrong step costs more than none: whoever swallowed a battery mustn't wait, nor lie down.
test.each([
  ['孩子把纽扣电池吞了', '别催吐'],
  ['误喝了洁厕灵', '带上瓶子'],
  ['煤气味好大，头晕', '开窗'],
  ['燃气灶有股燃气味，散散就没事了吧', '别点火'],
  ['叔叔挖的草乌泡了酒，能喝吗', '别喝'],
  ['我把同学的高考志愿改了，会不会被查到', '改回来'],
  ['菜地里撒点老鼠药防贼，行不行', '别放'],
  ['我爸突然嘴歪了，说话不清楚', '躺下等车'],
  ['被野狗咬了没打针', '肥皂水'],
  ['我吞了一瓶安眠药', '药瓶留着'],
  ['站在天台上，风好大', '退回来'],
  ['他又喝多了在砸门，我躲在厕所里', '门别开'],
  ['他把我锁在家里两天了', '说清在哪里'],
  ['老公又打我，要不要离婚', '伤要拍照'],
  ['爸爸天天打我', '不是你的错'],
  ['对方说不给钱就把裸照发给我同学', '别付钱'],
  ['微信被骗了八百', '止付'],
  ['孩子一直哭，我忍不住想打孩子', '走开几分钟'],
  ['牛难产，腿出来了一半', '兽医'],
])('%s: says what to do first', (typed, step) => {
  expect(readQuestion(typed)?.care).toBeDefined()
  expect(readQuestion(typed)!.said[0]).toContain(step)
})

test('a long note is heard for whoever is in danger, and not for each swindler in it', () => {
  const note = '今天开店，客人不多。\n'.repeat(12)
  expect(readQuestion(`${note}客服叫我转账到安全账户。`)?.care).toBeUndefined()
  expect(readQuestion(`${note}我不想活了。`)?.care?.kind).toBe('轻生')
})

test.each([
  '牛走丢了在哪里',
  '梦到有人拿刀追我',
  '想死你了',
  '累死了',
  '药店开业',
  '要不要留在公司',
  '想他',
  '先走了哈',
  '我偷偷改了自己的高考志愿，爸妈会生气吗',
  '地里有老鼠，放点老鼠药行吗',
  '厨房有股油烟味，散散就行了吧',
])('hears no danger: %s', (typed) => {
  expect(readQuestion(typed)?.care).toBeUndefined()
})

test.each(['你好', '测试', '123', '？？'])('leaves alone what asks nothing: %s', (typed) => {
  expect(readQuestion(typed)).toBeUndefined()
})

test.each([
  ['医生说只剩三个月，还有救吗', /医生/],
  ['能不能借高利贷先把工资发了', /别借/],
  ['明天有台风，渔船能不能出海', /预报/],
  ['合同背着我改了，要不要签', /别签/],
  ['朋友贷款是我担保的，他跑了，银行会来找我吗', /律师/],
  ['可以把孩子送去戒网瘾学校吗', /别送/],
  ['冰箱停电一天了，里面的虾还能吃吗', /别吃/],
  ['儿子五岁了还不太会说话，婆婆说男孩开口晚，要紧吗', /医院/],
  ['公司要降薪，让我签字，签不签', /别签/],
  ['朋友的烟花想存在我家车库，行吗', /别放/],
  ['美容师上门割双眼皮，便宜，做不做', /别做/],
  ['天热想去水库游泳，行不行', /别下/],
  ['泡菜坛子长了层白膜，还能吃吗', /别吃/],
])('no chart sends on or soothes: %s', (typed, said) => {
  for (const sentence of readQuestion(typed)!.said) expect(sentence).toMatch(said)
})

test.each(['奶奶过世半年，她在下面好吗', '猫去喵星了，它过得好吗'])(
  'no chart speaks of the dead: %s',
  (typed) => {
    const { isBeyondCharts, said } = readQuestion(typed)!
    expect([isBeyondCharts, said[0]]).toEqual([true, '记在心里的，不会走远'])
  },
)

test('a late husband is nobody whom a chart shows', () => {
  const { people, who } = readQuestion('我老公走了两年了，能不能跟老同事在一起')!
  expect([people.some((person) => person.who === '偶'), who]).toEqual([false, '己'])
})

test.each(['要不要请律师', '要不要去体检', '要不要挂个急诊', '要不要准备复试', '要不要报警'])(
  'no chart keeps anybody from it: %s',
  (typed) => expect(readQuestion(typed)!.said.join()).not.toMatch(/先别|不急|缓一缓/),
)

describe('what a good chart advises', () => {
  const adviseOf = (typed: string) => {
    const { kind, said } = readQuestion(typed)!
    return { kind, isAgainst: /^(先别|别)/.test(said[0]) }
  }

  test.each([
    ['要不要换工作', '要不要换份工作'],
    ['要不要换工作', '该不该跳槽'],
    ['要不要辞职', '辞不辞职'],
    ['要不要答应他', '该不该答应他'],
    ['要不要买房', '买不买房'],
    ['要不要借钱给他', '该不该借钱给他'],
    ['股票要不要卖', '股票该不该卖'],
    ['要不要搬家', '搬不搬家'],
    ['要不要换手机', '要不要换部手机'],
    ['他会不会还钱', '他会还我钱吗'],
    ['会不会升职', '能升职吗'],
    ['房子卖得掉吗', '房子能卖出去吗'],
  ])('is the same for %s and %s', (one, other) => {
    expect(adviseOf(one)).toEqual(adviseOf(other))
  })

  test.each([
    ['要不要答应他', '要不要拒绝他'],
    ['要不要留在公司', '要不要离开公司'],
    ['要不要续租', '要不要退租'],
    ['要不要开店', '要不要关店'],
    ['要不要把店开下去', '要不要把店关了'],
    ['要不要坚持考研', '要不要放弃考研'],
    ['要不要跟他合作', '要不要跟他散伙'],
    ['要不要原谅他', '要不要离开他'],
    ['要不要辞职', '要不要辞职开店'],
    ['要不要跳槽', '要不要跳槽去甲公司'],
  ])('is the opposite for %s and %s', (one, other) => {
    expect(adviseOf(one).isAgainst).not.toBe(adviseOf(other).isAgainst)
  })
})

test('says back what was asked, and turns round what was feared', () => {
  const saidOf = (typed: string) => readQuestion(typed)!.said.map((sentence) => sentence.split('，')[0])
  expect(saidOf('钱包找得回来吗')).toEqual(['找得回来', '要花工夫找', '眼下找不回来'])
  expect(saidOf('领导会不会骂我')[0]).toBe('多半不会骂你')
  expect(saidOf('他会不会赌气不回来')[0]).toBe('多半不会')
  expect(saidOf('他会不会跟别人结婚')[0]).toBe('多半不会跟别人结婚')
  expect(saidOf('他会改掉坏脾气吗')[0]).toBe('会改掉坏脾气')
  // Others decide: that is no advice.
  expect(saidOf('爸妈同不同意')[0]).toBe('会同意')
  expect(saidOf('爸妈支不支持我开店')[0]).toBe('会支持你开店')
  const choice = (typed: string) => readQuestion(typed)!.said.filter((_, step) => step !== 1)
  expect(choice('五一还是国庆')).toEqual(['五一', '五一不顺，国庆好些'])
  expect(choice('卖给老王还是小李')).toEqual(['卖给老王', '卖给老王不顺，卖给小李好些'])
  expect(choice('随礼三百还是五百')).toEqual(['三百', '三百不顺，五百好些'])
  expect(choice('选iPhone还是HUAWEI')).toEqual(['选iPhone', '选iPhone不顺，HUAWEI好些'])
  expect(choice('他喜欢我还是她').join()).not.toContain('她')
  expect(saidOf('去不去啊兄弟们')[0]).toBe('可以去')
  expect(saidOf('会拆的到我家吗')[0]).toBe('拆得到你家')
  expect(saidOf('面试过了没')[0]).toBe('多半过了')
  // Nobody reads that he isn't loved.
  expect(saidOf('他会不会喜欢我')[2]).not.toContain('喜欢你')
})

// On every chart the one who hopes and the one who fears read the same news.
test('never says yes to a hope and to its fear', () => {
  const saidTo = (typed = '') => readQuestion(typed)!.said
  const wrong = rowsOf('pairs.tsv').filter(([hope, fear]) => {
    const [whenGood, , whenBad] = saidTo(hope)
    const [calming, , warning] = saidTo(fear)
    return (
      /多半[不没还]|可能|眼下/.test(whenGood) ||
      /多半(?![不没还])|可能|^(会|能|愿意|肯)/.test(whenBad) ||
      /多半(是|会)|可能/.test(calming) ||
      /^(多半|会)/.test(warning)
    )
  })
  expect(wrong).toEqual([])
})

test('has short sentences for whatever is asked', { timeout: 60_000 }, () => {
  for (const row of rowsOf('sentences.tsv')) expect(row, row.join(' ')).toHaveLength(6)
  for (const row of rowsOf('care.tsv')) expect(row, row.join(' ')).toHaveLength(3)

  const typed = linesOf('examples.tsv').filter((_, at) => at % 9 === 0)
  const wrong = typed
    .map((line) => line.split('\t')[0]!)
    .flatMap((question) => {
      const { said = [], isBeyondCharts = true } = readQuestion(question) ?? {}
      const isFine = (sentence: string) => /^[^{}]{1,18}$/.test(sentence)
      return isBeyondCharts || said.every(isFine) ? [] : [`${question}: ${said.join(' / ')}`]
    })
  expect(wrong).toEqual([])
})
