/** Does nothing on phones: their screen readers restore the focus themselves. */
export function useRestoreFocusInBrowsers(): void {}
