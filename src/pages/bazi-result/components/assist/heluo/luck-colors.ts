const colors: Record<string, string> = {
  great: 'var(--color-danger)',
  good: 'var(--color-success)',
  // Not the accent: where that is green, a warning would look like good luck.
  neutral: 'var(--color-gold-bright)',
}

/** By `luckLevel`. An unknown one has the colour of plain text. */
export const luckColor = (level: string): string | undefined => colors[level]
