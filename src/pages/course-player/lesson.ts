import type { CourseDetail, CourseLesson } from '@contracts/community/course'
import { defineComponent } from 'vue'
import { courseUrl } from '@/components/courses/banners'
import { feedback } from '@/host/feedback'
import { http } from '@/host/http'
import { pages, type PageQuery } from '@/host/pages'
import { oneThing } from '@/mixins/one-thing'
import { apiClient } from '@/services/api/cloud-adapter'
import { fetchCourse } from '@/services/community/courses'
import { hasLoginToken } from '@/utils/account/login-gate'
import { standIn, unlessBug } from '@/utils/app/crash-reporter'
import { logWithSource } from '@/utils/logger'
import { lineAt, parseSrt, subtitleUrl, type SubtitleCue } from './subtitles'

const ownModule = 'pages/course-player'

/** The course, and the lesson that plays. */
export const lesson = defineComponent({
  mixins: [oneThing(fetchCourse)],
  data: () => ({
    currentIndex: 0,
    /**
     * What plays. Each answer of the server has other addresses for the same videos: a new one would begin the lesson
     * anew.
     */
    videoUrl: '',
    startAt: 0,
    playedTo: 0,
    subtitles: [] as SubtitleCue[],
    currentSub: '',
    subtitleOn: true,
    subCursor: 0,
  }),
  computed: {
    course(): CourseDetail | null {
      return this.thing
    },
    lessons(): CourseLesson[] {
      return this.course?.lessons ?? []
    },
    currentLesson(): CourseLesson | undefined {
      return this.lessons[this.currentIndex]
    },
  },
  watch: {
    course(course: CourseDetail | null, before: CourseDetail | null) {
      if (!course) this.videoUrl = ''
      else if (!before) this.openFirst()
    },
  },
  onLoad({ id = '', courseId = id, lessonIndex = '' }: PageQuery) {
    this.thingId = courseId
    this.currentIndex = Number.parseInt(lessonIndex, 10) || 0
  },
  methods: {
    isLocked(index: number): boolean {
      return !this.course?.isPurchased && this.lessons[index]?.isFree === false
    },
    openFirst() {
      if (!this.currentLesson) this.currentIndex = 0
      if (this.isLocked(this.currentIndex)) void this.offerCourse()
      else this.playLesson(this.currentIndex)
    },
    onChooseLesson(index: number) {
      if (this.isLocked(index)) return this.offerCourse()
      this.playLesson(index)
      void this.updateProgress()
    },
    async offerCourse() {
      const { confirm } = await feedback.modal({
        title: '提示',
        content: '请先购买课程',
        confirmText: '去购买',
      })
      if (!confirm) return
      const page = pages.of(this)
      const isBelow = pages.below(page)?.route === 'pages/course-detail/course-detail'
      if (isBelow) pages.back()
      else pages.replace(courseUrl(this.thingId))
    },
    playLesson(index: number, startAt = 0) {
      Object.assign(this, { currentIndex: index, startAt, playedTo: startAt })
      this.videoUrl = this.currentLesson?.videoUrl ?? ''
      pages.setTitle(this.currentLesson?.title || '课程播放', pages.of(this))
      void this.loadSubtitles()
    },
    /** Its address may have run out while the phone lay aside, or the network was away. */
    async retryVideo() {
      const { currentIndex, playedTo } = this
      await this.loadThing()
      if (!this.thingError) this.playLesson(currentIndex, playedTo)
      else feedback.toast(unlessBug('加载失败，请检查网络'))
    },
    onVideoError(reason: string) {
      logWithSource('error', ownModule, 'video error:', reason)
      feedback.toast('视频加载失败')
      this.videoUrl = ''
    },
    async onVideoEnded() {
      const next = this.currentIndex + 1
      if (next >= this.lessons.length) return feedback.toast('课程已完成')
      if (this.isLocked(next)) return
      const isWanted = this.expectAnswer('next lesson')
      const { confirm } = await feedback.modal({ title: '当前课时结束', content: '是否播放下一课时？' })
      if (confirm && isWanted()) this.onChooseLesson(next)
    },
    async loadSubtitles() {
      const isWanted = this.expectAnswer('subtitles')
      Object.assign(this, { subtitles: [], currentSub: '', subCursor: 0 })
      const url = subtitleUrl(this.videoUrl)
      if (!url) return
      const answer = await http.request({ url, answerAs: 'text' }).catch(standIn(undefined))
      if (isWanted() && answer?.status === 200 && typeof answer.body === 'string')
        this.subtitles = parseSrt(answer.body)
    },
    onTime(seconds: number) {
      this.playedTo = seconds
      if (!this.subtitleOn || !this.subtitles.length) return
      const { line, cursor } = lineAt(this.subtitles, seconds, this.subCursor)
      Object.assign(this, { currentSub: line, subCursor: cursor })
    },
    toggleSubtitles() {
      this.subtitleOn = !this.subtitleOn
      this.currentSub = ''
    },
    /** Guests may watch what is free, but nobody keeps their place. */
    async updateProgress() {
      if (!hasLoginToken() || !this.currentLesson) return
      const data = {
        courseId: this.thingId,
        lessonId: this.currentLesson.id,
        progress: this.currentIndex + 1,
      }
      const { result } = await apiClient.callFunction({
        name: 'course',
        data: { action: 'updateProgress', data },
      })
      if (!result.success) logWithSource('error', ownModule, 'updateProgress error:', result.msg)
    },
  },
})
