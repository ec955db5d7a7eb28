import type {
  CourseCategory,
  CourseChapter,
  CourseFields,
  CourseFormAnswer,
  CourseFormLesson,
} from '@contracts/community/course'

export interface CourseForm extends Omit<CourseFields, 'originalPrice'> {
  /** Null for a new course. */
  id: number | null
  originalPrice: number | null
}

export const emptyCourseForm = (): CourseForm => ({
  id: null,
  title: '',
  cover: '',
  category: 'bazi' satisfies CourseCategory,
  price: null,
  originalPrice: null,
  description: '',
  isRecommend: false,
  status: 0,
  chapters: [],
})

export const formOfCourse = (course: CourseFormAnswer): CourseForm => ({
  id: course.id,
  title: course.title,
  cover: course.cover,
  category: course.category,
  price: course.price,
  originalPrice: course.originalPrice || null,
  description: course.description,
  isRecommend: course.isRecommend,
  status: course.status,
  chapters: course.chapters,
})

export const newChapter = (place: number): CourseChapter => ({ title: `第${place}章`, lessons: [] })

export const newLesson = (): CourseFormLesson => ({
  title: '',
  content: '',
  videoUrl: '',
  isFree: false,
  viewCount: 0,
})

/** Whether anybody would miss it. */
export const hasWork = ({ title, content, videoUrl }: CourseFormLesson): boolean =>
  [title, content, videoUrl].some((text) => text.trim())

/** What keeps the course from being saved, "" when nothing does. */
export function courseProblem({ title, price, originalPrice, status }: CourseForm): string {
  if (!title.trim()) return '请输入课程标题'
  if ((price ?? 0) < 0 || (originalPrice ?? 0) < 0) return '价格不能小于 0'
  // An empty field isn't a gift.
  return status === 1 && price === null ? '发布前请填写价格，免费填 0' : ''
}

export const courseFields = ({ id: _id, ...form }: CourseForm): CourseFields => ({
  ...form,
  title: form.title.trim(),
  originalPrice: form.originalPrice ?? 0,
})

export const lessonIds = ({ chapters }: CourseForm) =>
  chapters.flatMap(({ lessons }) => lessons.map(({ id }) => id))
