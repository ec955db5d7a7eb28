import { inject } from 'vitest'

/** Says yes to what waits at the review desk, such as a post, by a part of its title; no where a reason is given. */
export async function approve(kind: string, title: string, refusal = ''): Promise<void> {
  const desk = `${inject('standInsUrl')}/review`
  const waiting = (await (await fetch(`${desk}.json`)).json()) as {
    kind: string
    id: number
    title: string
  }[]
  const found = waiting.find((each) => each.kind === kind && each.title.includes(title))!
  await fetch(`${desk}/${kind}/${found.id}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ approve: !refusal, reason: refusal }),
  })
}
