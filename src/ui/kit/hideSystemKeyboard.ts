/** Does nothing here: only Android keeps a keyboard open for a field with `inputMode="none"`. */
export const hideSystemKeyboard = (): void => undefined;
