/** As long as a closed dialog's window may still have the keyboard for itself. */
const FAREWELL_MS = 150;

export const afterModal = (act: () => void): void => void setTimeout(act, FAREWELL_MS);
