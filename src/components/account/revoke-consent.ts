import { feedback } from '@/host/feedback'
import { usePrivacyStore } from '@/stores/privacy'

/** Takes the consent to the legal texts back, for whoever is sure. */
export async function revokeConsent(): Promise<void> {
  const { confirm } = await feedback.modal({
    title: '撤回隐私授权',
    content: '撤回后应用将停止服务，直至你再次同意隐私政策和用户协议。确定撤回吗？',
    confirmText: '撤回',
    confirmColor: 'var(--color-danger)',
  })
  if (confirm) usePrivacyStore().revokeConsent()
}
