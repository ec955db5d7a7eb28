/** What calls of several areas are sent. */

/** The same for each try of one form, so that nothing is made twice. */
export interface OnceMade {
  formKey: string
}

/** Which part of a list; pages count from 1. */
export interface Paging {
  page: number
  pageSize: number
}
