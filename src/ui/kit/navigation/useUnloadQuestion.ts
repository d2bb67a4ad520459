/** Does nothing on phones, where apps are not closed by accident. */
export function useUnloadQuestion(_isGuarded: boolean): void {}
