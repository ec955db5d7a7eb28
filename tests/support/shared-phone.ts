import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import type { ProvidedContext } from 'vitest'
import { findFreePort } from '../../scripts/free-port.ts'
import { startServer } from '../../server/start.ts'
import { refuseUnreadFields } from './unread-fields.ts'

/**
 * The pages behind the address bar, which nobody sees here, would take as long as the app in each new window. This list
 * replaces the one by which Playwright keeps Chromium quiet, so that stands here too.
 */
const unwantedFeatures = [
  ...['WebUIOmniboxPopup', 'WebUIOmniboxAimPopup', 'AimEnabled', 'LensOverlay', 'OptimizationHints'],
  ...['AvoidUnnecessaryBeforeUnloadCheckSync', 'DestroyProfileOnBrowserClose', 'HttpsUpgrades'],
  ...[
    'HttpsFirstBalancedModeAutoEnable',
    'MediaRouter',
    'PaintHolding',
    'SuppressFullscreenFromUnfocusedView',
  ],
  ...['ThirdPartyStoragePartitioning', 'AvoidCorsURLLoaderRestartOnRedirect', 'NetworkTimeServiceQuerying'],
  'PreconnectToSearch',
]

/** One server with a fresh store and one browser, until the process that started this one lets go. */
const dataDir = mkdtempSync(join(tmpdir(), 'quelvan-test-'))
await refuseUnreadFields()
const server = await startServer({
  port: await findFreePort(),
  host: '127.0.0.1',
  dataDir,
  standIns: true,
  dev: false,
  quiet: true,
})
const browser = await chromium.launchServer({
  executablePath: process.env.CHROMIUM,
  headless: true,
  args: [`--disable-features=${unwantedFeatures.join()}`],
})

process.on('disconnect', async () => {
  await browser.close()
  await server.close()
  rmSync(dataDir, { recursive: true, force: true })
  process.exit()
})
process.send!({
  appUrl: server.url,
  standInsUrl: server.standInsUrl,
  browserUrl: browser.wsEndpoint(),
  dataDir,
} satisfies ProvidedContext)
