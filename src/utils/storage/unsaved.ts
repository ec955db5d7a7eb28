import { shallowRef } from 'vue'
import { events } from '@/host/events'
import type { Unsaved } from '@/host/storage'

/** What was called saved and waits in memory all the same, as the device told it last. */
export const unsaved = shallowRef<Unsaved>({ keys: [], cause: 'full' })

events.on('storage:unsaved', (latest: Unsaved) => (unsaved.value = latest))
