export const report = (name: string, value: number, unit: string): void =>
  console.log(`  ${name.padEnd(46)}${value.toFixed(value < 100 ? 1 : 0).padStart(8)} ${unit}`)

export const median = (values: number[]): number => values.toSorted((a, b) => a - b)[values.length >> 1]!
