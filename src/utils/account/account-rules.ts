/** What phone numbers, passwords and invite codes look like. */

export { isNewPassword, isPhone, maskPhone } from '@contracts/account/account'

/** Below the fields for one's own name, since many write their real one there. */
export const publicNameHint = '发帖、评论和弹幕都显示这个名字'

/** Keeps the digits of a number that is typed or pasted, as "+86 138-0013-8000" perhaps. */
export const cleanPhone = (typed: string): string =>
  typed
    .replace(/\D/g, '')
    .replace(/^86(?=1\d{10})/, '')
    .slice(0, 11)

export const normaliseInviteCode = (value: string): string =>
  value
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .slice(0, 12)

/** Tells the seconds that are left: all of them at once, then one less each second down to 0. Answers how to stop. */
export function startCountdown(seconds: number, tell: (left: number) => void): () => void {
  const end = Date.now() + seconds * 1000
  const timer = setInterval(() => {
    // By the clock: timers stand still while the phone sleeps.
    const left = Math.max(0, Math.round((end - Date.now()) / 1000))
    tell(left)
    if (!left) clearInterval(timer)
  }, 1000)
  tell(seconds)
  return () => clearInterval(timer)
}
