/** For a field beside which the app has keys of its own; with `inputMode="none"` it has no others. */
export const sendKeyboardAway = (): void => undefined;
