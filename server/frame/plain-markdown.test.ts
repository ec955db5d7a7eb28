// @vitest-environment node
import { expect, test } from 'vitest'
import { plainMarkdown } from './plain-markdown.ts'

test.each([
  [
    'a table',
    '看三个月：\n\n| 月份 | 事业 | 感情 |\n| --- | :---: | --- |\n| 正月 | **稳** | 平 |\n| 二月 | 有变动 |  |\n\n先稳住。',
    '看三个月：\n\n- **正月**：事业：**稳**；感情：平\n- **二月**：事业：有变动\n\n先稳住。',
  ],
  ['a table of two columns', '项目|结论\n--|--\n财|难\n人|来', '- **财**：难\n- **人**：来'],
  [
    'rules between sections',
    '## 结论\n可以。\n\n---\n\n## 依据\n***\n官星得用',
    '## 结论\n可以。\n\n## 依据\n\n官星得用',
  ],
  [
    'numbers in all their forms',
    '1) 甲\n2）乙\n3. 丙\n（4）丁\n5、戊\n⑥ 己',
    '- 甲\n- 乙\n- 丙\n- 丁\n- 戊\n- 己',
  ],
  ['numbers that are none of a list', '2027年有变\n3.5分\n12月见分晓', '2027年有变\n3.5分\n12月见分晓'],
  ['a whole answer in a fence', '```markdown\n## 结论\n- 可以\n```', '## 结论\n- 可以'],
  [
    'marks within a line',
    '> *先* 看 `官星`，[出处](http://a.b)，__要紧__，**不*动**',
    '先 看 官星，出处，**要紧**，**不*动**',
  ],
  [
    'what pages know already',
    '## 结论\n**可以**，但要快。\n\n- 甲\n- **乙**：丙',
    '## 结论\n**可以**，但要快。\n\n- 甲\n- **乙**：丙',
  ],
])('%s', (_what, written, plain) => expect(plainMarkdown(written)).toBe(plain))
