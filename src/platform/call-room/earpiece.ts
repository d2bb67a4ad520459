/** Whether the device can be held to the ear, so that its sound has two ways to go. */
export const hasEarpiece = false;
