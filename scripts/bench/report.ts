export const report = (name: string, value: number, unit: string): void =>
  console.log(`  ${name.padEnd(46)}${value.toFixed(value < 100 ? 1 : 0).padStart(8)} ${unit}`)

export const median = (values: number[]): number => values.toSorted((a, b) => a - b)[values.length >> 1]!

/** Bytes in a second each way, and milliseconds before the first one comes. */
export const slowNetwork = {
  offline: false,
  latency: 150,
  downloadThroughput: 1_600_000 / 8,
  uploadThroughput: 750_000 / 8,
}
