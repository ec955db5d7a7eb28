import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { useFake } from '@/host/capability'
import { scriptedHttp, type ScriptedAnswer } from '@/host/fakes'
import { http } from '@/host/http'
import AiFeedbackCard from './ai-feedback-card.vue'

const kept = (verdict: string, content: string): ScriptedAnswer => ({
  body: { code: 0, msg: '', data: { verdict, content, updatedAt: '2027-01-01T08:00:00Z' } },
})

test('what the server has kept doesn’t replace what is being typed', async () => {
  let answer = (_: ScriptedAnswer) => {}
  useFake(
    http,
    scriptedHttp(() => new Promise((done) => (answer = done))),
  )
  const card = mount(AiFeedbackCard, { props: { recordId: 7 } })
  await card.get('textarea').setValue('八月谈成了')
  answer(kept('pending', '还没有消息'))
  await flushPromises()
  expect(card.get('textarea').element.value).toBe('八月谈成了')
})

test('a note that was never saved is there again, until it is', async () => {
  useFake(http, scriptedHttp(kept('accurate', '八月谈成了')))
  const open = () => mount(AiFeedbackCard, { props: { recordId: 9, compact: true } })
  const card = open()
  await card.get('button').trigger('click')
  await card.get('textarea').setValue('八月谈成了')
  card.unmount()
  const again = open()
  expect(again.get('textarea').element.value).toBe('八月谈成了')
  await again
    .findAll('button')
    .find((button) => button.text() === '应验')!
    .trigger('click')
  await again.findAll('button').at(-1)!.trigger('click')
  await flushPromises()
  expect(open().find('textarea').exists()).toBe(false)
})

test('a card that shows another reading forgets the first one', async () => {
  const answers: ((answer: ScriptedAnswer) => void)[] = []
  useFake(
    http,
    scriptedHttp(() => new Promise((done) => void answers.push(done))),
  )
  const card = mount(AiFeedbackCard, { props: { recordId: 7 } })
  await flushPromises()
  await card.setProps({ recordId: 8 })
  await flushPromises()
  answers[1]!(kept('accurate', '乙的结果'))
  answers[0]!(kept('inaccurate', '甲的结果'))
  await flushPromises()
  expect(card.get('textarea').element.value).toBe('乙的结果')
  expect(card.get('[aria-pressed="true"]').text()).toBe('应验')
})
