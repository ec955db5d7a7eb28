// @vitest-environment node
import { expect, test } from 'vitest'
import { isAboutParting, matterOf } from './matters.ts'

test.each([
  ['财运', '今年财运如何'],
  ['财运', '生意能不能做起来'],
  ['失物', '老婆的戒指丢了，能找回吗'],
  ['工作', '丢了工作以后能找到新的吗'],
  ['工作', '现在找不到工作怎么办'],
  ['婚姻', '婚姻'],
  ['婚姻', '和女朋友能复合吗'],
  ['婚姻', '这段关系接下来会怎样发展？'],
  ['疾病', '父亲的病什么时候能好'],
  ['出行', '下周出行顺利吗'],
  ['考试', '孩子考试能考上吗'],
  ['行人', '行人何时到家'],
  ['行人', '他还会回来吗'],
  ['行人', '老公今晚回来吗'],
  ['行人', '孩子回不回来'],
  ['比赛', '明天的比赛谁赢'],
  ['天气', '后天天气怎样，会下雨吗'],
  ['官非', '这场官司能赢吗'],
  // Money, parcels and love come back too.
  ['财运', '借出去的钱还能回来吗'],
  ['财运', '贷款什么时候到账'],
  ['财运', '股票什么时候回本'],
  ['财运', '房租能收回来吗'],
  ['婚姻', '前男友还会回来找我吗'],
  [undefined, '快递什么时候到'],
  // What was never had can't be lost.
  ['工作', '一直找不到好工作'],
  ['婚姻', '一直找不到女朋友'],
  ['失物', '结婚戒指找不到了'],
  ['失物', '钥匙在哪里'],
  ['失物', '猫走丢了能回来吗'],
  ['行人', '孩子走丢了在哪里'],
  // A partner is named, and something else is asked.
  ['工作', '老公的工作能调动吗'],
  ['财运', '老婆投资会亏吗'],
  ['婚姻', '老公在外面有人吗'],
  ['婚姻', '我和他有没有可能'],
  ['合作', '我和他合伙开店好吗'],
  ['疾病', '妈妈的癌症能治好吗'],
  ['疾病', '孩子发烧要紧吗'],
  ['疾病', '近期身体如何'],
  ['考试', '科目二能考过吗'],
  // Words in which another one hides.
  [undefined, '轮胎要不要换'],
  ['疾病', '目前女朋友的病能好吗'],
  [undefined, '可以考虑这个计划吗'],
  [undefined, '告诉他实话好吗'],
  [undefined, '此事如何'],
  [undefined, ''],
])('%s: %s', (kind, question) => expect(matterOf(question)).toBe(kind))

test.each([
  [true, '该不该离婚'],
  [true, '会不会被裁员'],
  [false, '分手以后还能复合吗'],
  [false, '被裁员了，什么时候能找到工作'],
  [false, '什么时候能结婚'],
])('to part, %s: %s', (isIt, question) => expect(isAboutParting(question)).toBe(isIt))
