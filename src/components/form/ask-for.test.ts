import { expect, test, vi } from 'vitest'
import { useFake } from '@/host/capability'
import { feedback } from '@/host/feedback'
import { pages } from '@/host/pages'
import { askFor } from './ask-for'

const row = (name: string) => `<div class="form-row"><span class="form-row-label">${name}</span><input></div>`

const places = [
  ['a row of the page', '运单号', '.page .form-row'],
  ['a row of the sheet that lies over it, before one of that name below', '姓名', '.overlay-panel .form-row'],
  ['a card without rows', '择日事项', '.app-card'],
  ['a row that shows no name', '所问', '[data-name]'],
  ['one choice of several in a card', '时辰', '.choice-grid'],
] as const

for (const [what, label, selector] of places)
  test(`asks for ${what}, and marks it until it is touched`, () => {
    document.body.innerHTML = `<div class="page-stack">
      <div class="page" data-page-scroll>${row('运单号')}${row('姓名')}
        <section class="app-card"><h2 class="section-title-text">择日事项</h2>
          <div class="form-row" data-name="所问"><input></div>
          <div class="choice-grid" aria-label="时辰"></div></section></div>
      <div class="overlay-panel"><div class="sheet-body">${row('姓名')}</div></div></div>`
    const root = document.querySelector<HTMLElement>('.page')!
    vi.spyOn(pages, 'of').mockReturnValue({ root } as ReturnType<typeof pages.of>)
    useFake(feedback, { toast: () => {} })
    askFor({ $parent: null }, label, '还没有填')
    const marked = document.querySelectorAll<HTMLElement>('[data-missing]')
    expect([...marked]).toEqual([document.querySelector(selector)])
    marked[0]!.dispatchEvent(new Event('pointerdown'))
    expect(document.querySelector('[data-missing]')).toBeNull()
  })
