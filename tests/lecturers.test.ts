import { fileURLToPath } from 'node:url'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openApp, waitForNextTap } from './support/phone'
import { approve } from './support/review-desk'
import { signIn } from './support/sign-in'

const film = fileURLToPath(new URL('../server/samples/lessons/stems.mp4', import.meta.url))

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

test('a member becomes a lecturer and publishes a lesson, which a guest watches', async () => {
  const page = await openApp()
  const { id } = await signIn(page, 'pages/teacher-apply/teacher-apply')
  const name = `沈知远${id}`
  const fields = {
    请输入您的真实姓名: name,
    请输入联系电话: '13800000002',
    '请介绍您的术数研究经历、专业领域等': '十二年',
    '如：四柱八字、奇门遁甲、紫微斗数等': '八字',
    '请简述您计划上传的课程内容、特色等': '十二讲',
  }
  for (const [placeholder, text] of Object.entries(fields))
    await page.getByPlaceholder(placeholder).fill(text)
  await page.getByRole('checkbox').click()
  await button(page, '提交申请').click()
  await page.getByText('您的申请正在审核中').waitFor()
  await approve('teacher-applications', name)
  await page.reload()
  await button(page, '上传课程').click()

  const title = `干支十讲 ${id}`
  await page.getByRole('tab', { name: '添加课程' }).click()
  await page.getByPlaceholder('请输入课程标题').fill(title)
  await page.getByPlaceholder('填 0 为免费课程').fill('0')
  await page.getByRole('radio', { name: '发布' }).click()
  await button(page, '+ 添加章节').click()
  await button(page, '+ 添加课时').click()
  await page.getByPlaceholder('课时标题').fill('十天干')
  // The address of a page about a video isn't one of a video.
  await button(page, '上传视频').click()
  await page.getByText('输入视频链接').click()
  await page.getByPlaceholder('请输入视频 URL').fill(new URL('/', page.url()).href)
  await button(page, '确定').click()
  await page.getByText('这个链接放不出视频').waitFor()
  await waitForNextTap(page)
  page.on('filechooser', (chooser) => chooser.setFiles(film))
  await button(page, '上传视频').click()
  await page.getByText('从相册选择视频').click()
  await page.getByText('已上传视频').waitFor()
  await waitForNextTap(page)
  await button(page, '创建课程').click()
  await page.getByText('1课时 · 0人购买').waitFor()

  const guest = await openApp('pages/courses/courses')
  await guest.getByText(title).first().click()
  await guest.getByText('十天干').click()
  const video = guest.locator('video')
  await expect
    .poll(() => video.evaluate((each: HTMLVideoElement) => Math.round(each.duration)))
    .toBeGreaterThan(5)
})
