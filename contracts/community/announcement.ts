import { asRecord, flag, isRecord, list, number } from '../read.ts'
import { figure, many, members, needed, words, yes, type Of } from '../shape.ts'

/** What readers may do with an announcement. */
export interface Interactions {
  comments: boolean
  likes: boolean
  favorites: boolean
}

/** Whatever isn't switched off is on. */
export function readInteractions(value: unknown): Interactions {
  const raw = isRecord(value) ? value : {}
  return {
    comments: flag(raw, 'comments', true),
    likes: flag(raw, 'likes', true),
    favorites: flag(raw, 'favorites', true),
  }
}

const form = {
  title: words,
  content: words,
  images: many(words),
  /** "" without one. */
  videoUrl: words,
  interactions: readInteractions,
  pinned: yes,
}

const readAnnouncement = members({
  ...form,
  id: needed(number),
  createdAt: words,
  liked: yes,
  favorited: yes,
  likes: figure,
  comments: figure,
})

export type Announcement = Of<typeof readAnnouncement>
/** What its writers decide about an announcement. It has pictures or a video, not both. */
export type AnnouncementForm = Pick<Announcement, keyof typeof form>

const readComment = members({
  id: needed(number),
  author: members({ name: words }),
  content: words,
  createdAt: words,
  canDelete: yes,
})

export type AnnouncementComment = Of<typeof readComment>

export const readAnnouncements = members({
  list: needed((answer, name) => list(answer, name).map(readAnnouncement)),
  total: figure,
})

export type AnnouncementList = Of<typeof readAnnouncements>

export const readAnnouncementComments = members({
  list: needed((answer, name) => list(answer, name).map(readComment)),
  total: figure,
  /** As they are now: somebody may have closed the comments meanwhile. */
  interactions: readInteractions,
})

export type AnnouncementComments = Of<typeof readAnnouncementComments>

export interface ReactionAnswer {
  enabled: boolean
  likes: number
}

export function readReaction(answer: unknown): ReactionAnswer {
  const raw = asRecord(answer)
  return { enabled: flag(raw, 'enabled', false), likes: number(raw, 'likes', 0) }
}
