import { capability } from './capability'
import { browserRuntime } from './browser/runtime'
import { shellRuntime } from './shell/runtime'

export interface SystemInfo {
  platform: 'android' | 'ios' | 'web'
  /** Such as "Android 14". */
  system: string
  model: string
  /** The app shell's version, "" in a browser. */
  shellVersion: string
}

export interface Runtime {
  /** The one answer to "does the app run as a web page": a browser, not the phone shell. */
  isWebPage(): boolean
  systemInfo(): SystemInfo
  /** Asks the phone for its system and model, and with them its name: only once its owner has agreed. */
  readDevice(): void
  userAgent(): string
  /** The shell's version code, 0 when unknown. */
  versionCode(): Promise<number>
  /** Whether the platform's own privacy prompt was agreed to. We have none, so consent is always asked in the app. */
  platformPrivacyAgreed(): boolean
  /** False where the app can't quit itself. */
  quit(): boolean
  restart(): void
  /** Opens http, https and exactly "weixin://"; anything else, and any failure, answers false. */
  openExternal(url: string): Promise<boolean>
  /** Puts such an address in the place of the page, which browsers allow long after a tap too. */
  leaveFor(url: string): boolean
  /** Hands a downloaded installer to the system. Absent where only the phone's browser can fetch and start one. */
  installPackage?(filePath: string): Promise<boolean>
  /** The app comes to the front or leaves it (browser: the tab). Answers how to stop listening. */
  onVisibility(listener: (visible: boolean) => void): () => void
  /** Addresses with which the app was opened, such as quelvan://share?id=… */
  onOpenedWith(listener: (url: string) => void): () => void
}

export const runtime: Runtime = capability({ browser: browserRuntime, shell: shellRuntime })
