/**
 * Time until the window of a closed modal is gone. Before that, Android sometimes does not open the
 * keyboard.
 */
const WINDOW_CLOSE_DELAY_MS = 150;

export const runAfterModalCloses = (action: () => void): void =>
  void setTimeout(action, WINDOW_CLOSE_DELAY_MS);
