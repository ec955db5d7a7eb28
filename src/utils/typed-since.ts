/** What a field keeps when its text has been sent: the words that the user has typed meanwhile. */
export const typedSince = (sent: string, typed: string): string =>
  typed.startsWith(sent) ? typed.slice(sent.length).trimStart() : typed
