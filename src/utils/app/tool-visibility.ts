import { readToolVisibility, usualToolVisibility, type ToolVisibility } from '@contracts/account/visibility'
import { safeGet, safeSet } from '@/utils/storage/safe-storage'

const storageKey = 'tool_visibility_cache'

/** Which tools the maker offers, as he said last. On the first start what he mostly says. */
export function getToolVisibility(): ToolVisibility {
  try {
    return readToolVisibility(safeGet(storageKey))
  } catch {
    return usualToolVisibility
  }
}

export const saveToolVisibility = (visibility: ToolVisibility): boolean => safeSet(storageKey, visibility)
