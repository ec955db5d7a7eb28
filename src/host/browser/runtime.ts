import type { Runtime } from '../runtime'

const outsideAddress = /^https?:\/\/|^weixin:\/\/$/i

export const mayOpen = (url: string): boolean => outsideAddress.test(url)

export function browserRuntime(): Runtime {
  return {
    isWebPage: () => true,
    systemInfo: () => ({
      platform: 'web',
      system: /\(([^)]*)\)/.exec(navigator.userAgent)?.[1] ?? '',
      model: 'browser',
      shellVersion: '',
    }),
    readDevice() {},
    userAgent: () => navigator.userAgent,
    versionCode: async () => 0,
    platformPrivacyAgreed: () => false,
    quit: () => false,
    restart: () => location.reload(),
    async openExternal(url) {
      if (!mayOpen(url)) return false
      // With "noopener" the answer is always null, so the opener is cut off by hand.
      const opened = window.open(url, '_blank')
      if (opened) opened.opener = null
      return opened !== null
    },
    leaveFor(url) {
      if (!mayOpen(url)) return false
      location.assign(url)
      return true
    },
    onVisibility(listener) {
      const tell = () => listener(!document.hidden)
      document.addEventListener('visibilitychange', tell)
      return () => document.removeEventListener('visibilitychange', tell)
    },
    onOpenedWith: () => () => {},
  }
}
