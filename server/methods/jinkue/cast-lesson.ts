import type { Cast } from './cast.ts'
import { castPlaces, outerStrengths, type Lesson } from './lesson.ts'
import { spiritsOn } from './spirits.ts'

/** The step methods put other positions on the same cast. */
export const castLesson = (cast: Cast, places = castPlaces(cast)): Lesson => ({
  day: cast.day,
  at: cast.at,
  places,
  outer: outerStrengths(places, cast.month),
  spirits: spiritsOn(cast, places),
})
