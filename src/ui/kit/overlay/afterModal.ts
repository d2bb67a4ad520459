/**
 * Does what a modal leads to when that has closed: brings the keyboard, opens another dialog or a
 * picker of the system. Only iPhones must wait for it.
 */
export const afterModal = (act: () => void): void => act();
