/** What a reload of the page must keep, and the end of the app must not. Nothing that matters: it may be refused. */

export function getForSession<Value>(key: string): Value | null {
  try {
    return JSON.parse(sessionStorage.getItem(key) ?? 'null') as Value | null
  } catch {
    return null
  }
}

/** Null forgets it. */
export function keepForSession(key: string, value: object | null): void {
  try {
    if (value) sessionStorage.setItem(key, JSON.stringify(value))
    else sessionStorage.removeItem(key)
  } catch {
    // A browser may have none to give.
  }
}
