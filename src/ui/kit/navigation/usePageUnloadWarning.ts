/**
 * Does nothing on phones. Only browsers need a warning, because a reload or a closed tab discards
 * unsaved changes.
 */
export function usePageUnloadWarning(_shouldWarn: boolean): void {}
