/** For this time, a closed modal's window can still keep the keyboard from opening. */
const WINDOW_CLOSE_MS = 150;

export const runAfterModal = (action: () => void): void => void setTimeout(action, WINDOW_CLOSE_MS);
