/**
 * Does nothing on iPhones and in browsers, which hide the keyboard by themselves when a field with
 * `inputMode="none"` gets the focus.
 */
export const hideAndroidKeyboard = (): void => undefined;
