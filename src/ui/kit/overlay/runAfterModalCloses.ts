/**
 * Runs an action after a modal has closed. Call this in the press handler that closes the modal.
 * Needed if the action opens the keyboard, another modal or a system picker, because phones may
 * ignore this while a modal is closing. In browsers, the action runs immediately, because they
 * allow some actions only during a press.
 */
export const runAfterModalCloses = (action: () => void): void => action();
