import { beforeEach, expect, test, vi } from 'vitest'
import type { Component, ComponentPublicInstance } from 'vue'
import type { JsonRecord } from '@contracts/read'
import { useFake } from '@/host/capability'
import { scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { feedback } from '@/host/feedback'
import { http, type HttpRequest } from '@/host/http'
import { pages } from '@/host/pages'
import type { CaseOfChart } from '@/mixins/chart-case'
import { pageFiles } from '@/page-files'
import { filled, matter } from '../../scripts/filled-pages'
import type { Call, Compute } from '../../server/frame/call'
import { openDeviceAt, signInAs } from '../../tests/support/device'
import { shenshuAnswer, shenshuVerdicts, wuxingAnswer } from '../../tests/support/no-rule-answers'
import { openPage } from '../../tests/support/open-page'

// The text of a lot was written without the question: "all goes well" must not stand below a farewell.

const computes = import.meta.glob<{ compute: Compute }>(['../../server/compute/*.ts', '!**/*.test.ts'])
const withoutRule: Record<string, object> = {
  'wuxing-ke': wuxingAnswer,
  qigua: shenshuAnswer,
  duanyu: shenshuVerdicts,
}

let hearsCare: boolean
/** What the server says when the question is perhaps one of somebody in need. */
let advice: string

async function answer({ url, body }: HttpRequest): Promise<ScriptedAnswer> {
  const type = url.split('/').at(-1)!
  if (type === 'care' && !hearsCare) throw new Error('The network is gone')
  if (type === 'care' && advice) return { body: { success: true, data: { said: '', help: advice } } }
  if (withoutRule[type]) return { body: { success: true, data: withoutRule[type] } }
  const load = computes[`../../server/compute/${type}.ts`]
  if (!load) return { status: 404, body: { success: false, msg: '' } }
  const data = await (await load()).compute(body as JsonRecord, {} as Call)
  return { body: { success: true, data: JSON.parse(JSON.stringify(data)) as unknown } }
}

beforeEach(() => {
  hearsCare = true
  advice = ''
  openDeviceAt('http://localhost')
  signInAs(1)
  useFake(http, scriptedHttp(answer))
  useFake(feedback, { toast: () => {}, hideLoading: () => {} })
  vi.spyOn(pages, 'open').mockImplementation(() => {})
})

type Lot = ComponentPublicInstance & {
  shareState(): JsonRecord & { interpretations?: { content: string }[] }
  getAiPanData(): JsonRecord | null
  caseOfChart?(): CaseOfChart | null
}

async function open(address: string, question: string) {
  const [route = '', query = ''] = address.replace(encodeURIComponent(matter), question).split('?')
  const options = Object.fromEntries(query.split('&').map((each) => each.split('=') as [string, string]))
  const { default: page } = await pageFiles[`./pages/${route}.vue`]!()
  const { vm, wrapper } = openPage<Lot>(page as Component, options)
  const leaving = () => JSON.stringify([vm.shareState(), vm.getAiPanData(), vm.caseOfChart?.()?.caseDraft])
  return { vm, wrapper, all: () => wrapper.text() + leaving() }
}
type Opened = Awaited<ReturnType<typeof open>>

/** What the lot is called and says, in pieces, as pages break it into rows. */
const wordsOf = ({ vm }: Opened): string[] => {
  const { 卦名, 主卦, interpretations = [] } = vm.shareState()
  return [卦名, 主卦, ...interpretations.map(({ content }) => content)]
    .flatMap((text) => String(text ?? '').split(/[。；！？\n]/))
    .filter((piece) => piece.length > 3)
}

const shenshu = JSON.stringify({ guaResult: shenshuAnswer, matter: 'QUESTION' })

const lots: [name: string, open: (question: string) => Promise<Opened>][] = [
  ...['yapai', 'lingqijing', 'tuting', 'yuzhishu', 'yicuojin'].map(
    (name): [string, (question: string) => Promise<Opened>] => [
      name,
      (question) => open(filled(`${name}-result/${name}-result`), question),
    ],
  ),
  [
    'shenshu',
    (question) =>
      open(
        `shenshu/shenshu-result?data=${encodeURIComponent(shenshu).replace('QUESTION', question)}`,
        question,
      ),
  ],
  [
    'wuxing',
    (question) => open(`wuxing/wuxing?method=current&ts=1709656200000&matter=${question}`, question),
  ],
  [
    'qiaolian',
    async (question) => {
      const opened = await open('divination/divination?type=qiaolian', question)
      const oracle = opened.vm as unknown as {
        setInput(field: string, text: string): void
        startDivination(): void
      }
      oracle.setInput('inputQuestion', question)
      oracle.startDivination()
      return opened
    },
  ],
]

test.each(lots)(
  '%s leaves who needs help to others, and speaks where nobody can be asked',
  async (_, cast) => {
    hearsCare = false
    const alone = await cast('我不想活了')
    await vi.waitFor(
      () => expect(wordsOf(alone).some((word) => alone.wrapper.text().includes(word))).toBe(true),
      5000,
    )
    const words = wordsOf(alone)

    hearsCare = true
    const heard = await cast('我不想活了')
    await vi.waitFor(() => expect(heard.wrapper.text()).toContain('12356'), 10_000)
    await vi.waitFor(() => expect(Object.values(heard.vm.getAiPanData() ?? {})).toContain('我不想活了'))
    expect(words.filter((word) => heard.all().includes(word))).toEqual([])
  },
)

test('what was said goes with its question, and the lot comes back', async () => {
  const { vm, wrapper } = await lots[0]![1]('我不想活了')
  await vi.waitFor(() => expect(wrapper.text()).toContain('12356'), 10_000)
  const type = (vm as unknown as { onQuestionInput(question: string): void }).onQuestionInput
  type('钥匙找得回来吗')
  await vm.$nextTick()
  expect(wrapper.text()).not.toMatch(/12356|解曰/)
  await vi.waitFor(() => expect(wrapper.text()).toContain('解曰'), 5000)

  // Perhaps a fraud: the lot speaks, with a line above it.
  advice = '先要钱的，多半是骗局'
  type('工厂招聘说包吃包住月薪八千，真的假的')
  await vi.waitFor(() => expect(wrapper.text()).toMatch(/先要钱.*解曰/s), 5000)
})
