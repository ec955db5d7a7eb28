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

/**
 * Whether it was taken of this record. The server puts the id first, pages mostly first or last. Not more places than that:
 * somebody may send long records with thousands of fields.
 */
export function isFingerprintOf(fingerprint: string, record: { id: number }): boolean {
  const { id, ...content } = record
  return [record, { id, ...content }, { ...content, id }].some((copy) => fingerprintOf(copy) === fingerprint)
}
