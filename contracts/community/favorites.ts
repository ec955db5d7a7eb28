import { asRecord, listOf, number } from '../read.ts'
import { members, needed, words, type Of } from '../shape.ts'

const post = members({
  id: needed(number),
  title: words,
  content: words,
  author: members({ nickName: words }),
  favoriteTime: words,
})

/** A post that somebody keeps. A text that he would have to pay for stays "". */
export type FavoritePost = Of<typeof post>

/** Only posts can be collected so far: the other two stay empty. */
export interface FavoritesAnswer {
  courses: never[]
  products: never[]
  posts: FavoritePost[]
}

export const readFavoritePosts = (answer: unknown): FavoritePost[] => listOf(asRecord(answer), 'posts', post)
