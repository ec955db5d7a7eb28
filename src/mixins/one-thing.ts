import { defineComponent } from 'vue'
import type { PageQuery } from '@/host/pages'
import { ComputeError } from '@/services/api/compute-api'
import { failureText } from '@/services/charts/failure-text'
import { captureSession } from '@/utils/storage/safe-storage'
import { lateAnswers } from './late-answers'

const isGone = (error: unknown): boolean => error instanceof ComputeError && error.statusCode === 404

/**
 * For a page about one thing that the server keeps: "?id=". It is read again on each show, and what stood stays when
 * that fails; only the server can say that there is no such thing. The block `OneThing` shows the rest.
 */
export const oneThing = <Thing>(fetchThing: (id: string) => Promise<Thing>) =>
  defineComponent({
    mixins: [lateAnswers],
    data: () => ({
      thingId: '',
      thing: null as Thing | null,
      /** Whose copy it is: another reader may see less. */
      thingReader: '',
      thingError: '',
      isThingGone: false,
    }),
    onLoad({ id = '' }: PageQuery) {
      this.thingId = id
    },
    onShow() {
      void this.loadThing()
    },
    methods: {
      async loadThing(): Promise<void> {
        const reader = captureSession().account
        if (reader !== this.thingReader) Object.assign(this, { thing: null, thingReader: reader })
        const isWanted = this.expectAnswer('thing')
        try {
          const thing = await fetchThing(this.thingId)
          if (isWanted()) Object.assign(this, { thing, thingError: '', isThingGone: false })
        } catch (error) {
          if (!isWanted()) return
          this.thingError = failureText(error)
          this.isThingGone = isGone(error)
        }
      },
      retryThing(): Promise<void> {
        this.thingError = ''
        return this.loadThing()
      },
    },
  })
