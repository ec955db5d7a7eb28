import { feedback } from '@/host/feedback'

/** Whether somebody really wants to take his consent to the legal texts back. */
export async function isSureToRevoke(): Promise<boolean> {
  const { confirm } = await feedback.modal({
    title: '撤回隐私授权',
    content: '撤回后应用将停止服务，直至你再次同意隐私政策和用户协议。确定撤回吗？',
    confirmText: '撤回',
    confirmColor: 'var(--color-danger)',
  })
  return confirm
}
