import type { ModelOrder, OutsideServices } from '../frame/outside.ts'
import { careFor } from '../questions/care.ts'

/** Somebody in need gets the help itself, at once. All others wait for what the model writes. */
export type ModelAnswer =
  | { help: string; write?: undefined }
  | { write: () => Promise<string>; help?: undefined }

/**
 * The only way to a language model. It answers people in need without one, also where none is connected, and without
 * counting their question; `count` may refuse all others. Undefined when a model is needed and there is none.
 */
export function askModel(
  order: ModelOrder,
  writeText: OutsideServices['writeText'],
  count: () => void,
): ModelAnswer | undefined {
  for (const typed of order.ownWords) {
    const care = careFor(typed)
    if (care) return { help: care.said }
  }
  if (!writeText) return undefined
  count()
  return { write: () => writeText(order) }
}
