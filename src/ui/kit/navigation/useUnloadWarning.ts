/** Does nothing on phones, where apps are not closed by accident. */
export function useUnloadWarning(_isGuarded: boolean): void {}
