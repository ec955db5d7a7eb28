import { sampleGoods } from '../contracts/shop/sample-goods.ts'
import { addSamples } from '../server/community/samples.ts'
import { openStore } from '../server/frame/store.ts'
import { insertOrder } from '../server/orders/making.ts'
import { keptCasts, matter } from './filled-pages.ts'

/** What an account has bought, asked and kept, so that its lists can be seen with something in them. */

const address = {
  name: '欧阳慕云',
  phone: '13812345678',
  province: '广东省',
  city: '深圳市',
  district: '南山区',
  detail: '科技园南区高新南七道数字技术园B2栋五楼东侧前台',
}

export async function fillAccount(dataDir: string, userId: number): Promise<void> {
  const db = openStore(dataDir)
  await addSamples(db)
  const now = Date.now()
  const statuses = ['completed', 'cancelled', 'shipped', 'paid', 'pending']
  for (const [at, status] of statuses.entries()) {
    const { id, title, cover, cents } = sampleGoods[at % sampleGoods.length]!
    const quantity = at + 1
    const order = insertOrder(
      db,
      {
        userId,
        type: 'product',
        itemId: String(id),
        address,
        remark: '请用纸箱包装，周末送到',
        wish: { quantity },
        quote: { title, coverUrl: cover, cents: cents * quantity },
      },
      now,
    )
    db.prepare('UPDATE orders SET status = ? WHERE id = ?').run(status, order)
  }
  db.prepare(
    `INSERT INTO ai_readings (user_id, pan_type, question, pan_data, status, response, created_at)
     VALUES (?, 'liuyao', ?, ?, 'success', ?, ?)`,
  ).run(userId, matter, JSON.stringify({ typeName: '六爻', benGuaName: '火水未济' }), reading, now)
  db.close()
}

const reading = `## 结论
**可以去，等到年后。** 用神得月令生扶，世爻持财，这件事站得住。

## 要留意的
- 家里人还没点头，先把账算给他们看
- 合伙的份额写进合同`

const castAt = (day: number) => ({
  id: Date.parse(`2026-12-${day}T09:07+08:00`),
  createTime: `2026/12/${day} 9:07`,
})

/** By the keys under which a phone keeps them. */
export const deviceLists = {
  ...keptCasts,
  qimenHistory: [{ ...castAt(31), matter, dateStr: '2026年12月31日 9时7分' }],
  liuyao_history: [
    { ...castAt(30), occupy: matter, benGuaName: '火水未济', bianGuaName: '水火既济' },
    { ...castAt(29), occupy: '问财', benGuaName: '乾为天', bianGuaName: '天风姤' },
  ],
  baziHistory: [{ ...castAt(28), name: '欧阳慕云', birthTime: '1990年5月6日 08:30', gender: 1 }],
  liuyaoCaseList: [
    {
      ...castAt(31),
      matter,
      dateStr: '2026年12月31日 9时7分',
      benGuaName: '火水未济',
      judgment: '用神得地，世爻持财逢月建生扶，年后可成。',
      feedback: '三月初八已经签了合同。',
    },
    { ...castAt(30), matter: '问财', dateStr: '2026年12月30日 9时7分', judgment: '' },
  ],
  cart: sampleGoods.map(({ id, title: name, cover, cents }, at) => ({
    id: String(id),
    name,
    cover,
    price: cents / 100,
    quantity: at ? 99 : 2,
  })),
}
