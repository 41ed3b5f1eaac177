/**
 * Types the script for TypeScript callers; it changes the given environment in place.
 */
export function leaveForeignFolders(environment?: NodeJS.ProcessEnv): void
