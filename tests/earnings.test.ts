import { expect, inject, test } from 'vitest'
import { openApp, topPage, waitForNextTap } from './support/phone'
import { askAsUser, signIn } from './support/sign-in'

/** For whoever sits at the server's machine: pays, or decides at the review desk. */
const atTheMachine = (path: string, body: object) =>
  fetch(inject('standInsUrl') + path, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  })

async function approveAll(kind: string): Promise<void> {
  const waiting: { kind: string; id: number }[] = await (
    await fetch(`${inject('standInsUrl')}/review.json`)
  ).json()
  for (const each of waiting)
    if (each.kind === kind) await atTheMachine(`/review/${kind}/${each.id}`, { approve: true })
}

test('a balance grows by what was paid, and not by a payment that was refused', async () => {
  const page = await openApp()
  await signIn(page, 'pages/wallet/wallet')
  const wallet = topPage(page)
  await wallet.getByRole('checkbox').click()
  await wallet.getByRole('radio', { name: '自定义' }).click()
  await wallet.getByPlaceholder('请输入充值金额').fill('12.5')
  for (const answer of ['拒绝', '付款']) {
    await wallet.getByRole('button', { name: '确认充值（¥12.5）' }).click()
    await page.frameLocator('iframe').getByRole('button', { name: answer }).click()
    await page.locator('iframe').waitFor({ state: 'detached' })
    await waitForNextTap(page)
  }
  await wallet.getByText('+12.50 元').waitFor()
  expect(await wallet.locator('.money-row').count()).toBe(1)
  expect(await wallet.getByText('12.50', { exact: true }).count()).toBe(1)
})

test('what a buyer pays reaches the author, who has it sent to him', async () => {
  const [page, buyer] = await Promise.all([openApp(), openApp()])
  await Promise.all([signIn(page, 'pages/creator-center/creator-center'), signIn(buyer)])
  const content = '日支逢冲而不离，应在子月。'.repeat(20)
  const post = { title: '一例婚姻', content, htmlContent: '', images: [], category: 'bazi', price: 19.9 }
  const { id } = await askAsUser(page, '/community/posts', { ...post, isCase: 1, caseTool: 'bazi' })
  await approveAll('posts')
  const { orderId } = await askAsUser(buyer, '/order', { type: 'post', itemId: String(id) })
  const { payment } = await askAsUser(buyer, `/order/${orderId}/pay`, {})
  await atTheMachine(`/pay/${payment.prepayid}`, { answer: 'allow' })

  await page.reload()
  const centre = topPage(page)
  await centre.getByText('¥13.93').waitFor()
  await page.evaluate(() => (location.hash = '#/pages/account-delete/account-delete'))
  await centre.getByText('没有提现的创作收益不再支付，你还有 ¥13.93').waitFor()
  await centre.getByRole('button', { name: '先去提现' }).click()
  await centre.getByRole('button', { name: '提现', exact: true }).click()
  await page.getByPlaceholder('输入金额').fill('13.93')
  await page.getByRole('button', { name: '确认', exact: true }).click()
  await centre.getByRole('tab', { name: '提现记录' }).click()
  await centre.getByText('处理中').waitFor()
  await approveAll('withdrawals')
  await centre.getByRole('tab', { name: '收益明细' }).click()
  await centre.locator('.money-row', { hasText: '一例婚姻' }).getByText('已提现').waitFor()
  await centre.getByRole('tab', { name: '提现记录' }).click()
  await centre.getByText('已到账').waitFor()
})
