/**
 * Runs an action after a modal has closed. Call this in the press handler that closes the modal. On
 * phones, the keyboard does not open while a modal is closing, and on iOS, neither do other modals
 * and system pickers. Browsers allow some actions only during a press, so there the action runs
 * immediately.
 */
export const runAfterModalCloses = (action: () => void): void => action();
