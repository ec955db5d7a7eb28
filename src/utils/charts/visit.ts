/**
 * For pages that keep no casts. The address says when one was opened: a reload finds what was said there, while the next
 * client, who opens the page anew, begins with an empty talk.
 */
export const visitUrl = (name: 'tiangang' | 'chuxing'): string =>
  `/pages/${name}/${name}?timestamp=${Date.now()}`
