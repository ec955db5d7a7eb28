// Moves this process's clock on by a year, to find what won't outlast this one: see "Each year" in docs/running.md.
const RealDate = Date
const now = () => RealDate.now() + 365 * 24 * 60 * 60_000

globalThis.Date = new Proxy(RealDate, {
  construct: (_, args, target) => Reflect.construct(RealDate, args.length ? args : [now()], target),
  apply: () => String(new RealDate(now())),
  get: (_, name) => (name === 'now' ? now : Reflect.get(RealDate, name)),
})
