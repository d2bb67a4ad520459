/**
 * Does what a modal leads to once that has closed, in the same press that closes it. A phone brings
 * no keyboard before, and an iPhone no other dialog and no picker of the system. Browsers go on at
 * once: a later press would not count as the user's own.
 */
export const afterModal = (act: () => void): void => act();
