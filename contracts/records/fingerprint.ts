/** Tells one state of a record, or one text, from another. Two hashes of 32 bits each: the longest lists take a few milliseconds. */
export function fingerprintOf(record: object): string {
  const text = JSON.stringify(record)
  let [one, other] = [text.length, 0x811c9dc5]
  for (let at = 0; at < text.length; at += 1) {
    const unit = text.charCodeAt(at)
    one = Math.imul(one ^ unit, 0x5bd1e995) ^ (one >>> 15)
    other = Math.imul(other ^ unit, 0x01000193)
  }
  return (one >>> 0).toString(36) + (other >>> 0).toString(36)
}

/** Whether it was taken of this record under that id. The server puts the id first; on a device it can stand anywhere. */
export function isFingerprintOf(fingerprint: string, id: number, record: object): boolean {
  const fields = Object.entries(record).filter(([name]) => name !== 'id')
  return [...fields, null].some((_, at) => {
    const copy = Object.fromEntries([...fields.slice(0, at), ['id', id], ...fields.slice(at)])
    return fingerprintOf(copy) === fingerprint
  })
}
