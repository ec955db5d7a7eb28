import { expect, test } from 'vitest'
import { retryLine } from './retry-words'

const lines = [
  ['当前网络不可用，请连接网络后重试', '当前网络不可用，请连接网络'],
  ['排盘请求超时，请稍后重试', '排盘请求超时'],
  ['年份资料加载失败，请重试。', '年份资料加载失败'],
  ['服务器没有回应，请稍后再试', '服务器没有回应，请稍后再试'],
] as const

for (const [words, said] of lines)
  test(`a line to tap says 重试 once after "${words}"`, () => {
    expect(retryLine(words)).toBe(`${said} · 点击重试`)
  })
