import { reportBug } from '@/utils/app/crash-reporter'
import { logWithSource } from '@/utils/logger'

/** Runs one step of the launch. When it fails, the log says so and the next one runs all the same. */
export async function step(failure: string, run: () => unknown): Promise<void> {
  try {
    await run()
  } catch (error) {
    if (reportBug(error)) return
    logWithSource('warn', 'launch/steps', `[App] ${failure}:`, error instanceof Error ? error.message : error)
  }
}
