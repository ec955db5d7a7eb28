import { defineConfig } from 'vitest/config'
import viteConfig from './vite.config.ts'

const { plugins, resolve } = viteConfig

// The app's people live in China; a test that needs another zone sets it itself.
const env = { TZ: 'Asia/Shanghai' }

export default defineConfig({
  test: {
    reporters: ['default', './scripts/closing-line.ts'],
    projects: [
      {
        plugins,
        resolve,
        test: {
          name: 'modules',
          environment: 'happy-dom',
          include: ['{src,contracts,server,scripts}/**/*.test.ts'],
          server: { deps: { inline: ['vant'] } },
          setupFiles: ['./tests/support/patience.ts', './tests/support/last-timers.ts'],
          // Some go through two centuries of days, and a busy machine takes a minute for them.
          testTimeout: 120_000,
          // A busy machine takes its time to load the whole server.
          hookTimeout: 60_000,
          env,
        },
      },
      {
        resolve,
        test: {
          name: 'phone',
          environment: 'node',
          include: ['tests/**/*.test.ts'],
          globalSetup: ['./tests/support/global-setup.ts'],
          // Each file keeps several of the browser's processes busy.
          maxWorkers: 3,
          sequence: { groupOrder: 1 },
          // On a busy machine a test of ten seconds takes a minute.
          testTimeout: 120_000,
          hookTimeout: 60_000,
          // Pages close a moment after their last word; the machine may be busy.
          expect: { poll: { timeout: 10_000 } },
          env,
        },
      },
    ],
  },
})
