/**
 * Does nothing on iPhones and in browsers, which hide the keyboard by themselves when a field has
 * its own keypad.
 */
export const hideSystemKeyboard = (): void => undefined;
