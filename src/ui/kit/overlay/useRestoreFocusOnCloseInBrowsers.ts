/**
 * Does nothing on phones. In browsers, `useRestoreFocusOnCloseInBrowsers.web.ts` returns the
 * keyboard focus to the control that opened a modal.
 */
export function useRestoreFocusOnCloseInBrowsers(): void {}
