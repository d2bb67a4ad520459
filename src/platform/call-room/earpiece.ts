/**
 * Whether the app can play the role's voice through a phone's earpiece. Browsers cannot do this.
 */
export const hasEarpiece = false;

/**
 * Does nothing in browsers. In the phone app, turns the screen off while the phone is at the ear,
 * to prevent accidental touches.
 */
export const darkenAtEar = (_isOn: boolean): void => undefined;
