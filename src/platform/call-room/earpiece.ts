/** Whether the device can be held to the ear, so that its sound has two ways to go. */
export const hasEarpiece = false;

/** From now on the screen is dark while the phone is at the ear, where a cheek would press buttons. */
export const darkenAtEar = (_isOn: boolean): void => undefined;
