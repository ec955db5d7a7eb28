import { dayShown } from '@/utils/dates/shown-time'

/** The day here; "" for whatever isn't a time. */
export const plainDate = (time: string): string =>
  Number.isNaN(new Date(time).getTime()) ? '' : dayShown(time)
