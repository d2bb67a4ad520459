/** Whether the device has an earpiece in addition to its loudspeaker, as phones do. */
export const hasEarpiece = false;

/**
 * Does nothing in browsers. In the phone app, turns the screen off while the phone is at the ear,
 * to prevent accidental touches.
 */
export const darkenAtEar = (_isOn: boolean): void => undefined;
