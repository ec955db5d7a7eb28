import { expect, test } from 'vitest'
import { marginsForGaps } from './old-gaps'

test.each([
  ['.a,.b i{display:flex;gap:8px}', '.a>*+*,.b i>*+*{margin-left:8px!important}'],
  ['.a{flex-direction:column;gap:2px 8px;display:flex}', '.a>*+*{margin-top:2px!important}'],
  ['.a{flex-wrap:wrap;gap:0 var(--s);display:flex}', '.a>:not(:last-child){margin-right:var(--s)!important}'],
  // What is pushed to the end of its row stays there.
  ['.b{margin:0 0 0 auto}', '.b:not(#_){margin-left:auto!important}'],
  ['@media (width>9px){.a{display:flex;gap:1px}}', '@media (width>9px){.a>*+*{margin-left:1px!important}}'],
  ['.a{display:grid;gap:8px}@keyframes b{0%{display:flex;gap:8px}}.c{margin:8px}', ''],
])('gaps become margins: %s', (css, margins) => expect(marginsForGaps(css)).toBe(margins))
