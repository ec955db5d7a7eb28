/** A tab of some engine, 360 px wide where the engine allows it. */
export interface Tab {
  /** Loads the address anew, even when only what stands behind its # has changed. */
  open(url: string): Promise<void>
  /** Runs a function in the page. It sees nothing but its arguments, which travel as JSON, as does its answer. */
  run<Args extends unknown[], Answer>(
    work: (...args: Args) => Answer,
    ...args: Args
  ): Promise<Awaited<Answer>>
  /** A real click, so that the engine lets the page open windows and share. */
  click(x: number, y: number): Promise<void>
  /** PNG of what is on the screen. */
  picture(): Promise<Buffer>
  close(): Promise<void>
}

/** The text of a function that answers its answer as JSON. The first part is what tsx wraps around functions. */
export const asScript = (work: (...args: never[]) => unknown, args: unknown[]): string =>
  `(async () => { const __name = (it) => it; const answer = await (${work})(...${JSON.stringify(args)});
   return JSON.stringify(answer ?? null) })()`

/** The same for both kinds of WebDriver. */
export const clickAt = (x: number, y: number) => [
  {
    type: 'pointer',
    id: 'finger',
    parameters: { pointerType: 'mouse' },
    actions: [
      { type: 'pointerMove', x: Math.round(x), y: Math.round(y) },
      { type: 'pointerDown', button: 0 },
      { type: 'pointerUp', button: 0 },
    ],
  },
]
