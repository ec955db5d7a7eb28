/** What an operator can do when the folder with the data can't be used: the system's own words name neither place nor way. */

const isOneOf = (code: string, beginnings: string[]) => beginnings.some((each) => code.startsWith(each))

/** Undefined for everything else that can go wrong. */
export function storageTrouble(error: unknown, path: string): string | undefined {
  const code = String((error as NodeJS.ErrnoException | undefined)?.code ?? '')
  if (isOneOf(code, ['SQLITE_CORRUPT', 'SQLITE_NOTADB']))
    return `The database in ${path} is damaged: put your newest copy of the folder in its place.`
  if (isOneOf(code, ['SQLITE_FULL', 'ENOSPC', 'EDQUOT']))
    return `The disk with ${path} is full: make room on it, or move the folder and set DATA_DIR to its new place.`
  if (isOneOf(code, ['SQLITE_IOERR', 'EIO']))
    return `The disk with ${path} doesn't read or write: look whether it is full or broken.`
  if (isOneOf(code, ['SQLITE_CANTOPEN', 'SQLITE_READONLY', 'EACCES', 'EPERM', 'EROFS', 'EEXIST', 'ENOTDIR']))
    return `Nothing can be written to ${path}: give this user the right to, or set DATA_DIR to another folder.`
  return undefined
}

/** Its message is all that an operator needs. */
class StorageTrouble extends Error {
  override name = 'StorageTrouble'
}

export function withStorage<Result>(path: string, work: () => Result): Result {
  try {
    return work()
  } catch (error) {
    const trouble = storageTrouble(error, path)
    throw trouble ? new StorageTrouble(trouble, { cause: error }) : error
  }
}
