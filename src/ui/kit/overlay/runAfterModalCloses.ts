/**
 * Runs an action after a modal has closed. Call this in the press handler that closes the modal.
 * Phones may not open the keyboard, another modal or a system picker while a modal is closing. This
 * version for browsers runs the action immediately, because browsers allow some actions only during
 * a press.
 */
export const runAfterModalCloses = (action: () => void): void => action();
