/**
 * Version and date of the privacy policy and the user agreement. Everybody is asked again after a new version, so
 * raise it only together with the texts, which stand beside their pages.
 */
export const legalDocsVersion = '1.2.0'
export const legalDocsUpdatedAt = '2027年1月3日'
