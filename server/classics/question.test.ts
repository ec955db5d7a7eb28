// @vitest-environment node
import { expect, test } from 'vitest'
import { readQuestion } from './question.ts'
import { verdictOf } from './verdicts.ts'

/** Questions as people type them, by what they are about. */
const asked = `
求财: 今年能赚到钱吗 年终奖能拿多少 这次彩票会中吗 工资什么时候发 下半年财运怎么样 我什么时候能发财 这个月奖金能发下来吗 买的彩票能中吗 租客会按时交房租吗
生意: 想开个奶茶店能赚钱吗 这支股票能不能买 投资朋友的项目会亏吗 店里生意什么时候好起来 股市还能进吗 要不要投钱给朋友开火锅店 直播带货能做起来吗 新开的店生意会好吗
讨债: 朋友欠我的钱能要回来吗 工程款年前能结到吗 押金能退吗 前老板拖欠工资能要回来吗 借给同学的两万块他会还吗 房东会退我押金吗
借钱: 银行贷款能批下来吗 找表哥借五万他肯借吗 信用卡能批吗 想找银行借三十万行不行
买卖: 我的房子今年能卖掉吗 二手车能卖出去吗 老家的宅基地能转让出去吗 闲置的车位什么时候能卖
买房: 这套房子可以买吗 看中一套二手房要不要下手 要不要买学区房 这套二手房值得买吗
住宅: 现在租的房子住得好吗 搬家到新小区好不好 租的这间屋子风水怎么样 下个月搬家顺利吗
工作: 面试能过吗 今年能升职吗 什么时候能找到工作 考察期过了能提拔吗 领导会提拔我吗 调岗能成吗 试用期能转正吗
其他: 这份offer要不要接 这件事能成吗 要不要答应他 这个决定对不对 该不该相信他 这件事要不要告诉爸妈 能不能换个手机
离职: 要不要辞职 公司裁员会轮到我吗 该不该跳槽 单位会不会裁掉我 想辞掉工作去创业好不好 换工作好不好
考试: 考研能上岸吗 孩子中考能考上重点吗 驾照科目二能过吗 公务员能考上吗 女儿高考能上985吗 教师资格证面试能过吗 考驾照科目三能过吗
文书: 美国签证能过吗 护照什么时候能办下来 公司的营业执照能批吗 孩子落户能办下来吗 公司的商标能注册下来吗 居住证什么时候办好 出国签证能批吗
感情: 我和他能结婚吗 他心里还有我吗 前女友会回头吗 今年能遇到对象吗 我跟男朋友会分手吗 什么时候能脱单 相亲对象靠谱吗 要不要跟他离婚
外遇: 老公是不是外面有人 他有没有出轨 老婆最近总加班，是不是有别人了 她手机总背着我，是不是有小三
合作: 跟老王合伙可靠吗 这个合同能签下来吗 跟表弟合伙开厂行吗 甲方会签这个合同吗
疾病: 妈妈的病什么时候好 手术会顺利吗 我最近老失眠能好吗 爸爸的手术能成功吗 孩子发烧什么时候退 奶奶的腿疼能治好吗
孕育: 今年能怀上吗 胎儿健康吗 什么时候能怀孕 预产期会提前吗
官司: 官司能打赢吗 他起诉我我会输吗 该不该报警 交通事故的官司能赢吗 劳动仲裁我能赢吗
失物: 手机丢了能找回吗 我的钥匙还找得回来吗 钥匙放哪儿了 身份证丢哪了 项链不见了还能找到吗 车钥匙掉哪里了
走失: 家里的猫跑丢了 儿子离家出走去哪了 我家狗狗走丢三天了能找到吗 爷爷走丢了往哪找
行人: 老公今晚回家吗 爸爸什么时候到家 老公几点到家 儿子过年回来吗
出行: 下周出差顺利吗 五一去旅游好不好 明天坐飞机顺利吗 国庆自驾去西藏行吗
见人: 明天去见客户能见到吗 想约领导吃饭他会来吗 周五去拜访王总能见到人吗 想见前同事，他在家吗
消息: 面试结果什么时候有消息 他会不会回我信息 快递今天能到吗 面试通知什么时候来 他怎么还不回我微信 包裹今天能送到吗 投了简历会有回音吗
天气: 周末会下雨吗 明天会下雪吗 婚礼那天会下雨吗
比赛: 今晚球赛主队能赢吗 今晚决赛哪队赢 儿子比赛能拿奖吗
家人: 儿子最近怎么样 爸妈在老家平安吗 妈妈这几天好吗 哥哥在外地过得怎么样
运势: 今年运势如何 今天顺不顺 明年运气怎么样 下个月顺利吗
`

const rows = asked
  .trim()
  .split('\n')
  .flatMap((row) => {
    const [kind, questions = ''] = row.split(': ')
    return questions.split(' ').map((question) => [kind, question] as const)
  })

test.each(rows)('%s: %s', (kind, question) => expect(readQuestion(question)?.kind).toBe(kind))

test('a child that is due', () => {
  expect(readQuestion('老婆哪天生')).toMatchObject({ kind: '孕育', isBirth: true, namesTime: true })
  expect(readQuestion('今年能怀上吗')).toMatchObject({ kind: '孕育', isBirth: false })
  expect(readQuestion('什么时候生意好起来')?.kind).toBe('生意')
})

test('nothing asked is no question', () => expect(readQuestion('  ')).toBeUndefined())

test.each([
  ['儿子离家出走去哪了', 2, '先报警，别等。找得到。'],
  ['家里的猫跑丢了', -2, '一时难找，多托些人。'],
  ['周末会下雨吗', 1, '天晴。'],
  ['这次会不会输给他们', 0, '成败各半，不急着定。'],
])('the verdict on %s at %i', (question, grade, verdict) =>
  expect(verdictOf(readQuestion(question)!, grade)).toBe(verdict),
)

test.each([
  ['老公在外面有人吗', '偶', true, false],
  ['她还会回来吗', '日', false, false],
  ['妈妈的病能好吗', '母', undefined, false],
  ['他起诉我我会输吗', '日', true, true],
])('who is meant in %s', (question, person, isWoman, isSecond) =>
  expect(readQuestion(question)).toMatchObject({ person, isWoman, isSecond }),
)
