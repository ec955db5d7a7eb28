// Capacitor runs this when it has copied the built app into a phone's project: packed files are for the server alone.
import { readdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'

const { CAPACITOR_ROOT_DIR: root = '.', CAPACITOR_PLATFORM_NAME: platform } = process.env
const folder = join(root, platform === 'ios' ? 'ios/App/App/public' : 'android/app/src/main/assets/public')
for (const name of readdirSync(folder, { recursive: true }))
  if (/\.(br|gz)$/.test(name)) rmSync(join(folder, name))
