import type { Drawing } from './drawing.ts'
import { around, box, circle, glint, line, polar } from './shapes.ts'

/** The four tabs. */
export const tabIcons: Record<string, Drawing> = {
  'nav-chart': {
    line: circle(24, 24, 18.5) + 'M24 5.5a9.25 9.25 0 0 1 0 18.5 9.25 9.25 0 0 0 0 18.5',
    accent: circle(24, 14.75, 3.6),
    solid: circle(24, 33.25, 3),
  },
  'nav-shop': {
    line: 'M10.5 15h27l2.5 22.5a4 4 0 0 1-4 4H12a4 4 0 0 1-4-4zM16.5 20v-6.5a7.5 7.5 0 0 1 15 0V20',
    accent: 'M24 24.5l6 6-6 6-6-6z',
  },
  'nav-jieyou': {
    line: 'M24 7c10.5 0 18.5 6.8 18.5 15.5S34.5 38 24 38c-1.5 0-3-.1-4.4-.4L11 42.5l1-8.3C8 31.3 5.5 27.2 5.5 22.5 5.5 13.8 13.5 7 24 7z',
    accent: 'M24 31c-5-3.5-8-6.5-8-10a4.2 4.2 0 0 1 8-2 4.2 4.2 0 0 1 8 2c0 3.5-3 6.5-8 10z',
  },
  'nav-profile': {
    line: circle(24, 15, 8.5) + 'M7.5 41.5c1-9 7.5-13.5 16.5-13.5s15.5 4.5 16.5 13.5z',
  },
}

const heart = 'M24 40.5C12 32.5 6 26.5 6 18.5a9.3 9.3 0 0 1 18-3.5 9.3 9.3 0 0 1 18 3.5c0 8-6 14-18 22z'
const star = 'M24 6.5l5.4 11.4 12.6 1.6-9.2 8.7 2.3 12.3L24 34.5l-11.1 6 2.3-12.3L6 19.5l12.6-1.6z'

/** Menu entries and buttons, by the key that the pages use. */
export const menuIcons: Record<string, Drawing> = {
  support: {
    line:
      'M9 28v-5a15 15 0 0 1 30 0v5' + box(6, 25, 8, 11, 3) + box(34, 25, 8, 11, 3) + 'M38 36c0 4-3.5 6-9 6',
    accent: circle(26.5, 42, 2.8),
  },
  history: { line: circle(24, 24, 18), accentLine: 'M24 13.5V24l7 5' },
  ai: {
    line: 'M38 27v10.5a4 4 0 0 1-4 4H12a4 4 0 0 1-4-4v-27a4 4 0 0 1 4-4h12M15 24h9M15 32h15',
    accent: glint([35, 13], 9.5),
  },
  group: {
    line: circle(18, 16.5, 7.5) + 'M4.5 40c.5-8 6-12 13.5-12s13 4 13.5 12z',
    accentLine: 'M31 9.5a7.5 7.5 0 0 1 0 14M36 29.5c4.5 1.5 7 5 7.5 10.5',
  },
  ticket: {
    line: 'M5.5 14a4 4 0 0 1 4-4h29a4 4 0 0 1 4 4v5a5 5 0 0 0 0 10v5a4 4 0 0 1-4 4h-29a4 4 0 0 1-4-4v-5a5 5 0 0 0 0-10z',
    accentLine: 'M29.5 16.5v3M29.5 22.5v3M29.5 28.5v3',
  },
  creator: {
    line: 'M8 41.5 11 31 32.5 9.5a4.2 4.2 0 0 1 6 6L17 37zM28 14l6 6',
    accent: glint([13, 12], 7),
  },
  posts: { line: 'M42 6.5 5.5 21l13 6.5L25 41z', accentLine: 'M42 6.5 18.5 27.5' },
  book: {
    line: 'M24 12c-4.5-3.5-10.5-4.5-18-4v29c7.5-.5 13.500.5 18 4 4.5-3.5 10.5-4.5 18-4V8c-7.5-.5-13.500.5-18 4z',
    accentLine: 'M24 12v29',
  },
  wallet: {
    line: 'M36 14.5V11a4 4 0 0 0-4-4H11a5 5 0 0 0-5 5v25a4 4 0 0 0 4 4h28a4 4 0 0 0 4-4V18.5a4 4 0 0 0-4-4H9',
    accent: circle(34, 28, 3),
  },
  invite: {
    line: box(9, 6, 30, 36, 4) + 'M9 14c4 2.5 7 3.8 10.3 4.5M39 14c-4 2.5-7 3.8-10.3 4.5',
    accent: circle(24, 20, 4.5),
  },
  settings: {
    line: 'M6 12h20M38 12h4M6 24h4M22 24h20M6 36h18M36 36h6' + circle(16, 24, 4) + circle(30, 36, 4),
    accent: circle(32, 12, 5),
  },
  theme: {
    line: 'M24 6C13.5 6 6 14 6 24s7.5 18 17 18c3.5 0 4.5-2.5 3.5-5-1.5-3.500.5-6 4-6H35c4.5 0 7-3 7-7.5C42 13 34 6 24 6z',
    accent: circle(15.5, 24, 3) + circle(20.5, 15, 3) + circle(31, 16, 3),
  },
  merchant: {
    line: 'M9 22.5V37.5a4 4 0 0 0 4 4h22a4 4 0 0 0 4-4V22.5M10 7h28l4 10a6 6 0 0 1-12 0 6 6 0 0 1-12 0 6 6 0 0 1-12 0z',
    accent: box(19, 29, 10, 12.5, 1),
  },
  teacher: {
    line: 'M24 8.5 4.5 18 24 27.5 43.5 18zM12 22v11c3 3.5 7 5 12 5s9-1.5 12-5V22',
    accentLine: 'M43.5 18v12',
  },
  feedback: {
    line: 'M10 7h28a4 4 0 0 1 4 4v21a4 4 0 0 1-4 4H24l-9.5 6.5V36H10a4 4 0 0 1-4-4V11a4 4 0 0 1 4-4z',
    accentLine: 'M15 17.5h18M15 25.5h10',
  },
  privacy: {
    line: 'M24 5.5 39 11v12c0 9-5.5 15.5-15 19.5C14.5 38.5 9 32 9 23V11z',
    accentLine: 'M17 23.5l5 5 9-9.5',
  },
  update: {
    line: 'M41 19A18 18 0 0 0 8 16M7 29a18 18 0 0 0 33 3M8 7v9h9M40 41v-9h-9',
    accent: circle(24, 24, 4),
  },
  about: { line: circle(24, 24, 18) + 'M24 22.5V33', accent: circle(24, 15.5, 2.6) },
  save: { line: 'M15 6.5h18a4 4 0 0 1 4 4v31L24 32 11 41.5v-31a4 4 0 0 1 4-4z', accentLine: 'M18 17h12' },
  picture: {
    line: box(6, 8.5, 36, 31, 4) + 'M7 35.5 18 24l8 8.5 5.5-5.5L41.5 36',
    accent: circle(31.5, 18, 3.6),
  },
  share: {
    line: 'M15 20.5h-3a4 4 0 0 0-4 4v13a4 4 0 0 0 4 4h24a4 4 0 0 0 4-4v-13a4 4 0 0 0-4-4h-3',
    accentLine: 'M24 30V6.5M16 14l8-7.5 8 7.5',
  },
  export: {
    line: 'M27 6.5H13a4 4 0 0 0-4 4v27a4 4 0 0 0 4 4h22a4 4 0 0 0 4-4v-19zM27 6.5v12h12',
    accentLine: 'M24 24v11M18.5 30l5.5 5.5 5.5-5.5',
  },
  edit: {
    line: 'M8 41.5 11 31 32.5 9.5a4.2 4.2 0 0 1 6 6L17 37zM28 14l6 6',
    accentLine: 'M27 41.5h14',
  },
  // Heaven, earth and man.
  sanshi: {
    line: circle(24, 17, 11.5) + circle(16.5, 30, 11.5) + circle(31.5, 30, 11.5),
    accent: circle(24, 25.7, 3),
  },
  rings: {
    line: circle(17, 30, 11.5) + circle(31, 30, 11.5),
    accent: 'M24 4.5l5 5-5 6.5-5-6.5z',
  },
  briefcase: {
    line: box(6, 14.5, 36, 26.5, 4) + 'M17 14.5V11a4 4 0 0 1 4-4h6a4 4 0 0 1 4 4v3.5M6 26h13.5M28.5 26H42',
    accent: box(20, 22.5, 8, 7, 1.5),
  },
  friend: {
    line: 'M19.5 7.5c8 0 14 5 14 11.5s-6 11.5-14 11.5c-1.7 0-3.2-.2-4.6-.6L8.5 33.5l1.2-6C7 25.3 5.5 22.3 5.5 19c0-6.5 6-11.5 14-11.5z',
    accentLine:
      'M38 20.5c3 1.8 4.7 4.5 4.7 7.6 0 2.7-1.3 5.1-3.5 6.8l.9 5.1-5.2-2.7c-1 .2-2 .3-3.1.3-3.6 0-6.8-1.3-8.9-3.4',
  },
  moments: {
    line:
      circle(24, 24, 18) +
      around(6)
        .map((angle) => line(polar([24, 24], 18, angle), polar([24, 24], 8, angle + 62)))
        .join(''),
  },
  link: {
    line: 'M20 28a8.5 8.5 0 0 0 12 0l7-7a8.5 8.5 0 0 0-12-12l-3.5 3.5',
    accentLine: 'M28 20a8.5 8.5 0 0 0-12 0l-7 7a8.5 8.5 0 0 0 12 12l3.5-3.5',
  },
  heart: { line: heart },
  'heart-full': { line: heart, solid: heart },
  star: { line: star },
  'star-full': { line: star, solid: star },
  flag: { line: 'M11 42V7', accentLine: 'M11 9c8-4.5 15 4.5 26 0v18c-11 4.5-18-4.5-26 0' },
}

/** The notice board's horn. */
export const announcement: Drawing = {
  line: 'M8 19.5h7L33 10v28L15 28.5H8a2 2 0 0 1-2-2v-5a2 2 0 0 1 2-2zM13 28.5l2.5 11.5h5.5l-2.3-9.6',
  accentLine: 'M38.5 18.5a8 8 0 0 1 0 11',
}
