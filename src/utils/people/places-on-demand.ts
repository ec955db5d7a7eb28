/**
 * The same as './places', for `import()` alone: a module that some page imports outright can't be loaded later by others.
 */
export { parsePlaceText, regionTable, resolveMemberBirthPlace } from './places'
