import { asRecord, list, text } from '../../contracts/read.ts'
import type { OutsideServices } from './outside.ts'

export interface LanguageModelSettings {
  /** Of a service with the usual chat interface, up to and with "/v1": on the internet or on this machine. */
  url: string
  model: string
  key?: string
}

/** Long texts take a model minutes. */
const timeoutMs = 5 * 60_000

/** A long text is cut off where the service's limit is. So often the model is asked to go on. */
const mostContinuations = 2

const goOn = '你的话在这里断了。从断开的那个字接着写完，不要重复，也不要说明。'
const cutOffNote = '（这段话没有写完，到这里断了）'

interface Message {
  role: 'system' | 'user' | 'assistant'
  content: string
}

export function languageModel(settings: LanguageModelSettings): OutsideServices['writeText'] {
  return async ({ instructions, request }) => {
    const messages: Message[] = [
      { role: 'system', content: instructions },
      { role: 'user', content: request },
    ]
    let { written, isWhole } = await answerTo(settings, messages)
    if (!written.trim()) throw new Error('the model wrote nothing')
    for (let more = 0; !isWhole && more < mostContinuations; more += 1) {
      const asked: Message[] = [
        ...messages,
        { role: 'assistant', content: written },
        { role: 'user', content: goOn },
      ]
      // What is there already is worth more than an error.
      const next = await answerTo(settings, asked).catch(() => undefined)
      if (!next?.written.trim()) break
      written += next.written
      isWhole = next.isWhole
    }
    return isWhole ? written.trim() : `${written.trim()}\n\n${cutOffNote}`
  }
}

async function answerTo({ url, model, key }: LanguageModelSettings, messages: Message[]) {
  const answer = await fetch(`${url.replace(/\/$/, '')}/chat/completions`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', ...(key && { Authorization: `Bearer ${key}` }) },
    body: JSON.stringify({ model, messages }),
    signal: AbortSignal.timeout(timeoutMs),
  })
  if (!answer.ok) throw new Error(`the model answered ${answer.status}`)
  const choice = asRecord(list(asRecord(await answer.json()), 'choices')[0])
  return {
    written: withoutThinking(text(asRecord(choice.message), 'content')),
    isWhole: choice.finish_reason !== 'length',
  }
}

/** Models on somebody's own machine may write down first what they think. */
const withoutThinking = (written: string): string =>
  written.replace(/^[\s\S]*<\/think>/, '').replace(/<think>[\s\S]*$/, '')
