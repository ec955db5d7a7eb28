/**
 * Ids of changes that wait to be sent and that this tab has made itself. When it joins its texts with those of another tab,
 * it goes on from its own earlier changes and has never seen the other's.
 */
export const ownChanges = new Set<unknown>()
