/**
 * Runs an action after the current modal has closed. Call this in the press handler that closes the
 * modal.
 *
 * While a modal is closing, phones can fail to open another modal, the keyboard or a system picker.
 * In browsers, the action runs immediately, because browsers allow some actions only during a
 * press.
 */
export const runAfterModalCloses = (action: () => void): void => action();
