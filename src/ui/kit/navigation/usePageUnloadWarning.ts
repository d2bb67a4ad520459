/** Does nothing on phones, where apps are not closed by accident. */
export function usePageUnloadWarning(_isGuarded: boolean): void {}
