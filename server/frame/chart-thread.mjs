// Where a chart thread begins. Threads don't inherit what reads TypeScript in the server's own.
import { register } from 'tsx/esm/api'

register()
await import('./chart-thread.ts')
