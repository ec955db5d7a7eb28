import type { ComponentOptionsMixin } from 'vue'

/**
 * What a part of a page reads of other parts, in the place of mixing them in:
 *
 *   mixins: leansOn(chart)
 *
 * The types then know them, and the page lists them itself, before this part: so all its parts stand in one row, however
 * much they build on each other. For parts that only one kind of page has.
 */
export const leansOn = <Parts extends ComponentOptionsMixin[]>(...parts: Parts): Parts =>
  // The option does nothing on a page. A test finds by it what a page has forgotten.
  [{ leansOn: parts }] as ComponentOptionsMixin[] as Parts
