/** Time until the window of a closed modal is gone. Until then, the keyboard may not open. */
const WINDOW_CLOSE_DELAY_MS = 150;

export const runAfterModalCloses = (action: () => void): void =>
  void setTimeout(action, WINDOW_CLOSE_DELAY_MS);
