import { expect, test } from 'vitest'
import { blocksIn, elementsOf, htmlOfBlocks, postBlocks } from './post-blocks'

const server = 'https://example.org'
const own = '/api/uploads/0a.png'

const articles = [
  [
    'paragraphs and an empty line',
    '<p>甲</p><p><br></p><p>乙</p>',
    [{ text: '甲' }, { text: '' }, { text: '乙' }],
  ],
  [
    'a picture in the middle of a line',
    `<p>甲<img src="${own}">乙</p>`,
    [{ text: '甲' }, { picture: own }, { text: '乙' }],
  ],
  ['a picture with the address of the server', `<img src="${server}${own}">`, [{ picture: server + own }]],
  ['marks that mean something in HTML', '<p>a &lt;b&gt; &amp;amp;</p>', [{ text: 'a <b> &amp;' }]],
  [
    'foreign code and pictures',
    '<p onclick="run()">甲<script>run()</script></p><svg onload="run()"></svg><img src="https://spy.example/api/uploads/0a.png" onerror="run()">',
    [{ text: '甲' }],
  ],
] as const

for (const [name, html, blocks] of articles)
  test(`an article with ${name}`, () => expect(postBlocks(html, server)).toEqual(blocks))

test('what an editor shows is read again as it was', () => {
  const blocks = [{ text: '甲 <b>' }, { text: '' }, { picture: own }, { text: '"乙"' }]
  const field = document.createElement('div')
  field.append(...elementsOf(blocks))
  expect(blocksIn(field, server)).toEqual(blocks)
  expect(postBlocks(htmlOfBlocks(blocks), server)).toEqual(blocks)
})
