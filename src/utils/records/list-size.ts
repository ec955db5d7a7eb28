/**
 * Characters of a list's JSON text. Only this bounds a list: a cut by count would come back with the next restore. 六爻
 * takes 1,400 for each cast, so whoever casts forty a day has room for two years.
 */
export const historyMaxBytes = 40 * 1024 * 1024
