/** For this time, a closed modal's window can still keep the keyboard from opening. */
const FAREWELL_MS = 150;

export const afterModal = (act: () => void): void => void setTimeout(act, FAREWELL_MS);
