import { runsInShell } from '../capability'
import { joinTexts } from '../joins'
import type { Unsaved } from '../storage'

/**
 * Keeps the texts of a memory copy in the browser's database. Whoever writes gets his answer before the database has
 * got the text, and three things can come between: the disk is full, the connection is cut, or another tab writes the
 * same key.
 */

const databaseName = 'quelvan'
const tableName = 'values'
/** A row that one tab wrote for a key, followed by the tab's name and the key. */
const besidePrefix = 'beside '

const wordMs = 10
const askAgainMs = 1000
const openLimitMs = 5000
const longestPauseMs = 60_000

export interface MemoryCopy {
  /** Undefined for a value that was removed. */
  get(key: string): string | undefined
  take(key: string, text: string | undefined): void
  /** Told after `take`: another tab changed this key, or any key when null. */
  onOutsideChange(key: string | null): void
  onUnsaved(unsaved: Unsaved): void
  /** It says what was done with the texts of other keys. */
  isAboutOthers(key: string): boolean
  /** What it says holds for the present texts of other keys: another tab mustn't have it before them. */
  followsOthers(key: string): boolean
  /** Settings know by themselves which of two copies is newer. */
  isSettingsCopy(key: string): boolean
}

export interface TextDatabase {
  /** Fills the memory copy. Resolves without it when the database doesn't answer; the texts then come later. */
  load(): Promise<void>
  /** Writes what the memory copy has for the key by now. */
  save(key: string): void
  /**
   * True while the disk is full and the text would take more of it, or would tell another tab of what that can't have.
   * What waits is then tried again.
   */
  refuses(key: string, text: string): boolean
  /** Until what is on its way to the database or from another tab has arrived. */
  settled(): Promise<void>
}

export function textDatabase(memory: MemoryCopy): TextDatabase {
  /** What the database holds, as this tab last read or wrote it. */
  const stored = new Map<string, string>()
  /** Keys whose latest text isn't in the database yet. */
  const unsaved = new Set<string>()
  /** The latest write of each key that is on its way there. */
  const writing = new Map<string, IDBTransaction>()
  /**
   * Those that it refused when last tried. Until they have got through nothing may grow: it would be called saved, and
   * be gone with the next start.
   */
  const refused = new Set<string>()
  /** Rows that are done with once the key is written, see `writeBeside`. */
  const rowsBeside = new Map<string, Set<string>>()
  const tabs = otherTabs(lookAt)
  let database: IDBDatabase | null = null
  let looks = 0
  let isLoaded = false
  let isTold = false
  let failures = 0
  let connecting: Promise<void> | null = null
  let retry: ReturnType<typeof setTimeout> | undefined

  // ---- Writing ----

  const besideRow = (key: string) => besidePrefix + tabs.ownName + ' ' + key

  function save(key: string): void {
    unsaved.add(key)
    if (memory.followsOthers(key) && tabs.areThere() && mustWait(key)) return
    if (memory.isSettingsCopy(key) || !tabs.areThere()) return replace(key)
    writeBeside(key)
    joinAndReplace(key)
  }

  /** Each write that gets through looks for what still waits. */
  function mustWait(key: string): boolean {
    const isOther = (each: string) => each !== key
    ;[...refused].filter((each) => isOther(each) && !writing.has(each)).forEach(save)
    return [...writing.keys(), ...refused].some(isOther)
  }

  /** A transaction of its own, ended at once: then it survives a page that is closed right after. */
  function replace(key: string): void {
    const transaction = begin('readwrite')
    if (!transaction) return
    const text = memory.get(key)
    follow(transaction, key, () => text)
    put(transaction, key, text)
    end(transaction)
  }

  /**
   * Beside another tab the text first goes into a row where nobody else writes, and where the next start finds it should
   * this page be closed before the two are joined.
   */
  function writeBeside(key: string): void {
    const transaction = begin('readwrite')
    if (!transaction) return
    const row = besideRow(key)
    rowsBeside.set(key, (rowsBeside.get(key) ?? new Set()).add(row))
    transaction.objectStore(tableName).put(memory.get(key) ?? '', row)
    end(transaction)
  }

  /**
   * A browser asks for as much room as a transaction writes, whatever it replaces. Where both copies of a long text don't
   * fit, the one in its own place has to do. Answers whether there was another.
   */
  function clearBeside(key: string): boolean {
    const row = besideRow(key)
    const transaction = rowsBeside.get(key)?.delete(row) && begin('readwrite')
    if (!transaction) return false
    transaction.objectStore(tableName).delete(row)
    end(transaction)
    return true
  }

  /** Nothing gets between reading and writing in one transaction, so each text goes on from the one before. */
  function joinAndReplace(key: string): void {
    const transaction = begin('readwrite')
    if (!transaction) return
    let text: string | undefined
    follow(transaction, key, () => text)
    const read = transaction.objectStore(tableName).get(key) as IDBRequest<string | undefined>
    read.onsuccess = () => {
      text = join(key, read.result)
      put(transaction, key, text)
      end(transaction)
    }
  }

  /** Answers what the memory copy holds from now on. */
  function join(key: string, theirs: string | undefined): string | undefined {
    const mine = memory.get(key)
    const text = joinTexts(key, stored.get(key), theirs, mine)
    know(key, theirs)
    if (text !== mine) {
      memory.take(key, text)
      memory.onOutsideChange(key)
    }
    return text
  }

  function know(key: string, text: string | undefined): void {
    if (text === undefined) stored.delete(key)
    else stored.set(key, text)
  }

  function put(transaction: IDBTransaction, key: string, text: string | undefined): void {
    const table = transaction.objectStore(tableName)
    if (text === undefined) table.delete(key)
    else table.put(text, key)
    for (const row of rowsBeside.get(key) ?? []) table.delete(row)
  }

  /** By hand, or a closed page would take it back. Before iOS 15 it only ends by itself. */
  const end = (transaction: IDBTransaction): void => transaction.commit?.()

  function follow(transaction: IDBTransaction, key: string, written: () => string | undefined): void {
    writing.set(key, transaction)
    const isLatest = () => writing.get(key) === transaction && writing.delete(key)
    transaction.oncomplete = () => {
      failures = 0
      know(key, written())
      tabs.tell(key)
      if (isLatest() && memory.get(key) === written()) unsaved.delete(key)
      refused.delete(key)
      // There may be room again for all that waits.
      saveRest()
      if (isTold && !unsaved.size) tell()
    }
    transaction.onabort = () => {
      const isFull = transaction.error?.name === 'QuotaExceededError'
      if (isLatest()) {
        if (isFull && clearBeside(key)) return joinAndReplace(key)
        refused.add(key)
      }
      // A full phone keeps the connection. An iPhone cuts that of an app that was in the background for long.
      if (!isFull) {
        database?.close()
        database = null
      }
      onFailure()
    }
  }

  const saveRest = (): void => [...unsaved].filter((key) => !writing.has(key)).forEach(save)

  /** Tries again at once, then ever more rarely; each write and each return to the app tries as well. */
  function onFailure(): void {
    tell()
    clearTimeout(retry)
    retry = setTimeout(tryAgain, failures && Math.min(500 * 2 ** failures, longestPauseMs))
    failures += 1
  }

  function tryAgain(): void {
    if (database) saveRest()
    else void connect()
  }

  function tell(): void {
    const wasTold = isTold
    isTold = unsaved.size > 0
    const cause = database ? 'full' : navigator.cookieEnabled ? 'cut' : 'forbidden'
    if (isTold || wasTold) memory.onUnsaved({ keys: [...unsaved], cause })
  }

  // ---- Reading ----

  /** Another tab tells only the key: the value may be large, and the latest one counts. */
  function lookAt(key: string): void {
    if (memory.isSettingsCopy(key)) return
    const transaction = begin('readonly')
    if (!transaction) return void connecting?.then(() => database && lookAt(key))
    const look = transaction.objectStore(tableName).get(key) as IDBRequest<string | undefined>
    looks += 1
    look.onerror = () => void (looks -= 1)
    look.onsuccess = () => {
      looks -= 1
      // What this tab has written since is joined on its way.
      if (join(key, look.result) !== look.result && !writing.has(key)) save(key)
    }
  }

  async function readAll(opened: IDBDatabase): Promise<void> {
    const table = opened.transaction(tableName).objectStore(tableName)
    const [keys, texts] = await Promise.all([answerOf(table.getAllKeys()), answerOf(table.getAll())])
    const rows = keys.map((key, index) => [String(key), texts[index] as string] as const)
    for (const [key, text] of rows) {
      if (key.startsWith(besidePrefix)) continue
      know(key, text)
      if (memory.isSettingsCopy(key) || !unsaved.has(key)) memory.take(key, text)
      // Where the database was slow to answer, the app has worked without these texts for a while.
      else memory.take(key, joinTexts(key, undefined, text, memory.get(key)))
    }
    for (const [row, text] of rows) {
      const key = /^(?:\S+ ){2}(.*)$/s.exec(row)?.[1]
      if (!row.startsWith(besidePrefix) || !key) continue
      rowsBeside.set(key, (rowsBeside.get(key) ?? new Set()).add(row))
      memory.take(key, text ? joinTexts(key, undefined, memory.get(key), text) : undefined)
      unsaved.add(key)
    }
    isLoaded = true
    memory.onOutsideChange(null)
  }

  // ---- The connection ----

  function begin(mode: IDBTransactionMode): IDBTransaction | undefined {
    try {
      if (database) return database.transaction(tableName, mode)
    } catch {
      // It was cut.
    }
    void connect()
    return undefined
  }

  const connect = (): Promise<void> =>
    (connecting ??= open().finally(() => {
      connecting = null
    }))

  async function open(): Promise<void> {
    database = null
    if (!('indexedDB' in globalThis)) return
    try {
      const opened = await openDatabase()
      // Closing lets a newer version of the app change the database.
      opened.onversionchange = () => opened.close()
      if (!isLoaded) await readAll(opened)
      database = opened
      saveRest()
    } catch {
      onFailure()
    }
  }

  return {
    load() {
      if (typeof document !== 'undefined')
        document.addEventListener('visibilitychange', () => {
          if (document.hidden) return
          tabs.ask()
          if (unsaved.size) tryAgain()
        })
      return connect()
    },
    save,
    async settled() {
      if (!tabs.areThere()) return
      // Another tab's word takes a moment, and a tab that hangs may not hold up this one.
      for (let pauses = 0; pauses < 1 || (pauses < 50 && (writing.size || looks > 0)); pauses += 1)
        await new Promise((done) => setTimeout(done, wordMs))
    },
    refuses(key, text) {
      const isAhead = memory.isAboutOthers(key) && tabs.areThere()
      if (!refused.size || (!isAhead && text.length <= (stored.get(key)?.length ?? 0))) return false
      saveRest()
      return true
    },
  }
}

const answerOf = <T>(request: IDBRequest<T>) =>
  new Promise<T>((done, fail) => {
    request.onsuccess = () => done(request.result)
    request.onerror = () => fail(request.error)
  })

/**
 * Rejects when the browser refuses a database, as some do in private windows, or doesn't answer. Safari on iOS 14 may
 * leave the first request of a run without an answer for ever, so it is asked again.
 */
function openDatabase(): Promise<IDBDatabase> {
  return new Promise<IDBDatabase>((done, fail) => {
    let isOver = false
    const ask = () => {
      const request = indexedDB.open(databaseName, 1)
      request.onupgradeneeded = () => request.result.createObjectStore(tableName)
      request.onsuccess = () => {
        if (isOver) return request.result.close()
        end()
        done(request.result)
      }
      request.onerror = () => {
        end()
        fail(request.error)
      }
    }
    const asking = setInterval(ask, askAgainMs)
    const limit = setTimeout(() => {
      end()
      fail(new Error('The database doesn’t answer'))
    }, openLimitMs)
    const end = () => {
      isOver = true
      clearInterval(asking)
      clearTimeout(limit)
    }
    try {
      ask()
    } catch (error) {
      end()
      fail(error)
    }
  })
}

// ---- Other tabs ----

/** A tab that is busy answers late; a frozen one answers when somebody returns to it, and joins what it writes then. */
const answerMs = 1000

/** What the app has open besides this tab. Beside others each write costs more, see `writeBeside`. */
function otherTabs(onWritten: (key: string) => void) {
  const writes = openChannel('quelvan-storage')
  const presence = openChannel('quelvan-tabs')
  let askedAt = -Infinity
  let heardAt = -Infinity
  const canBe = presence !== null && !runsInShell()
  const hear = () => void (heardAt = performance.now())
  const ask = () => {
    askedAt = performance.now()
    presence?.postMessage('who')
  }
  if (presence)
    presence.onmessage = ({ data }) => {
      hear()
      if (data === 'who') presence.postMessage('here')
    }
  if (writes)
    writes.onmessage = ({ data }: MessageEvent<string>) => {
      hear()
      onWritten(data)
    }
  ask()
  return {
    ownName: Math.random().toString(36).slice(2),
    ask,
    tell: (key: string) => writes?.postMessage(key),
    areThere: () => canBe && (heardAt > askedAt || performance.now() - askedAt < answerMs),
  }
}

/** Null where there are none, and in a Firefox that blocks all cookies: there making one throws. */
function openChannel(name: string): BroadcastChannel | null {
  try {
    const channel = new BroadcastChannel(name)
    // Node keeps running for an open channel; a browser has no such method.
    ;(channel as { unref?: () => void }).unref?.()
    return channel
  } catch {
    return null
  }
}
