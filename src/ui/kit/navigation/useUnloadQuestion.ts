/** Phones close no app by a wrong press. */
export function useUnloadQuestion(_isGuarded: boolean): void {}
