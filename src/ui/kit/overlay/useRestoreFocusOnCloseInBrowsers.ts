/** Does nothing on phones, which have no Tab key. */
export function useRestoreFocusOnCloseInBrowsers(): void {}
