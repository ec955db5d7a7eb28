import { defineComponent } from 'vue'
import type { JsonRecord } from '@contracts/read'
import type { ChartToShare } from '@contracts/records/shared-chart'
import { useShare } from '@/composables/use-share'
import { feedback } from '@/host/feedback'
import { apiClient } from '@/services/api/cloud-adapter'
import { failureText } from '@/services/charts/failure-text'
import { bindSharedPicture, requestShareToken, saveSharedChart } from '@/services/charts/shared-charts'
import {
  captureFullPageSnapshot,
  hideOwnedLoading,
  removeLocalFile,
  saveImageFileToAlbum,
  showOwnedLoading,
  type PageRenderer,
} from '@/utils/sharing/native-snapshot'
import { captureSession, isSessionCurrent, type SessionToken } from '@/utils/storage/safe-storage'
import { logWithSource } from '@/utils/logger'
import { describeChart } from '@/utils/sharing/share-content'
import { buildShareData, type ShareData } from '@/utils/sharing/share-link'
import { privateState } from './private-state'

/** One chart that is being shared. Another chart on the page, or another account, makes a new one. */
interface ChartShare {
  chart: ChartToShare | null
  session: SessionToken
  /** What the sheet shows and `useShare` sends. */
  data: ShareData
  picture: SharePicture | null
}

interface SharePicture {
  path: string
  isUploading: boolean
  /** Whoever still needs the file. */
  readers: Promise<unknown>[]
}

const stateOf = privateState(() => ({
  share: null as ChartShare | null,
  /** The page said itself what it shares. */
  isExplicit: false,
  /** JSON of what was last read from the page. */
  described: '',
  loading: null as symbol | null,
  isClosed: false,
}))

/**
 * Shares the chart of a page: keeps it on the server, draws its picture, and offers to send it or to copy a link that
 * opens it. The page holds a `SnapshotRenderer` with the reference "snap" and a `ShareSheet`; its button calls
 * `onOpenShare`. `shareSnapshotTarget` names the element to draw when that isn't ".page-container".
 */
export const shareMixin = defineComponent({
  data: () => ({ showShareSheet: false, shareDataObj: buildShareData() }),
  computed: {
    /** What the page's `ShareSheet` shows and does. */
    shareSheet() {
      return {
        show: this.showShareSheet,
        shareData: this.shareDataObj,
        onFriend: () => void this.deliverShare('shareToFriend'),
        onTimeline: () => void this.deliverShare('shareToTimeline'),
        onCopy: () => void this.deliverShare('copyLink'),
        onClose: () => {
          this.showShareSheet = false
        },
      }
    },
  },
  onUnload() {
    stateOf(this).isClosed = true
    this.resetShare()
  },
  methods: {
    /**
     * For a page that says itself what it shares, instead of having it read from its data. It does so again when its
     * chart or the account changes; without a chart it only begins anew.
     */
    initShareData(chart: ChartToShare | null = null): void {
      stateOf(this).isExplicit = chart !== null
      this.resetShare(chart)
    },
    resetShare(chart: ChartToShare | null = null): ChartShare {
      const state = stateOf(this)
      endLoading(state)
      dropPicture(state.share)
      this.showShareSheet = false
      this.shareDataObj = { ...buildShareData(chart?.typeName), isChart: chart !== null }
      return (state.share = { chart, session: captureSession(), data: this.shareDataObj, picture: null })
    },
    /**
     * What anybody with the link may see: each page names it, field by field, and its readings as `interpretations` (see
     * `readingsToShare`). What isn't named stays with the user, who keeps notes and other people's births on his pages.
     */
    shareState(): JsonRecord {
      return {}
    },
    /** Null after the account changed: the chart on the page is somebody else's then. */
    currentShare(): ChartShare | null {
      const state = stateOf(this)
      if (state.share && !isSessionCurrent(state.share.session)) return null
      if (state.share && state.isExplicit) return state.share
      const chart = describeChart(namedOnly(this.shareState()))
      const described = JSON.stringify(chart)
      if (state.share && described === state.described) return state.share
      state.described = described
      return this.resetShare(chart)
    },
    isCurrentShare(share: ChartShare): boolean {
      const state = stateOf(this)
      return !state.isClosed && state.share === share && isSessionCurrent(share.session)
    },

    async onOpenShare(): Promise<void> {
      const state = stateOf(this)
      const share = state.loading ? null : this.currentShare()
      if (!share) return
      const loading = (state.loading = showOwnedLoading('准备分享...'))
      const drawn = this.drawSharePicture(share)
      // Whatever fails here, the sheet opens: a picture can be sent without a link, and a link without a picture.
      const failure = await keepChart(share).catch((error) => failureText(error))
      await drawn
      if (state.loading === loading) endLoading(state)
      if (!this.isCurrentShare(share)) return
      if (failure) feedback.toast(failure)
      this.showShareSheet = true
      uploadPicture(share)
    },
    /** Anew each time: the user may have opened or closed parts of the page. */
    async drawSharePicture(share: ChartShare): Promise<void> {
      dropPicture(share)
      Object.assign(share.data, { imageFile: '', imageUrl: '' })
      const path = await captureFullPageSnapshot({
        renderer: this.$refs.snap as PageRenderer | undefined,
        target: Reflect.get(this, 'shareSnapshotTarget') as string | undefined,
        typeName: share.chart?.typeName,
        isCurrent: () => this.isCurrentShare(share),
      })
      if (!path) return
      share.picture = { path, isUploading: false, readers: [saveImageFileToAlbum(path)] }
      share.data.imageFile = path
    },

    async deliverShare(way: keyof ReturnType<typeof useShare>): Promise<void> {
      const { share } = stateOf(this)
      if (!share || !this.isCurrentShare(share)) return
      uploadPicture(share)
      const delivery = useShare()[way](share.data)
      share.picture?.readers.push(delivery)
      this.showShareSheet = false
      await delivery
      if (this.isCurrentShare(share) && !this.showShareSheet) dropPicture(share)
    },
  },
})

/** A page that hands over all its data hands over the share's own fields too, and shares nothing. */
function namedOnly(told: JsonRecord): JsonRecord {
  if (!('shareDataObj' in told)) return told
  logWithSource('error', 'mixins/share', '[ShareMixin] shareState 交出了整页数据，已全部留下')
  return {}
}

function endLoading(state: { loading: symbol | null }): void {
  if (state.loading) hideOwnedLoading(state.loading)
  state.loading = null
}

async function keepChart({ chart, data }: ChartShare): Promise<void> {
  if (!chart) return
  data.recordId ||= await saveSharedChart(chart)
  data.shareToken ||= await requestShareToken(data.recordId)
}

/**
 * Puts the picture behind the link, beside whatever the user does. It goes on when he leaves the page: by then a
 * friend may have the link.
 */
function uploadPicture(share: ChartShare): void {
  const { picture, data, session } = share
  if (!picture || picture.isUploading || data.imageUrl) return
  picture.isUploading = true
  const upload = apiClient.uploadImage(picture.path).then((url) => {
    picture.isUploading = false
    if (!url || share.picture !== picture || !isSessionCurrent(session)) return
    data.imageUrl = url
    if (data.recordId) void bindSharedPicture(data.recordId, url)
  })
  picture.readers.push(upload)
}

/** The file goes when nobody needs it any more. */
function dropPicture(share: ChartShare | null): void {
  const picture = share?.picture
  if (picture) void Promise.allSettled(picture.readers).then(() => removeLocalFile(picture.path))
}
