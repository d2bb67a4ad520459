/** Phones restore the focus of screen readers themselves. */
export function useRestoreFocus(): void {}
