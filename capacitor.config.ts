import type { CapacitorConfig } from '@capacitor/cli'

/**
 * The phone shell. `npm run build && npx cap sync` (on Node 22 or newer) puts the app and its plugins into android/ and
 * ios/, which Android Studio and Xcode then build. Push messages also want a push service's settings there, and
 * VITE_PUSH=on at the build.
 */
export default {
  appId: 'com.quelvan.paipan',
  appName: 'Quelvan排盘',
  webDir: 'dist',
  // The app lies under the phone's bars and keeps clear of them by itself.
  plugins: { SystemBars: { insetsHandling: 'native', initialViewportFitValueHint: 'cover' } },
} satisfies CapacitorConfig
