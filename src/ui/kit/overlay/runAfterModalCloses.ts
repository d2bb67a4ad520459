/**
 * Runs an action after a modal has closed. Call this in the same press that closes the modal. While
 * the modal closes, phones do not open the keyboard, and iOS opens no other modal or system picker.
 * In browsers, the action runs immediately, because some actions are only allowed during a press.
 */
export const runAfterModalCloses = (action: () => void): void => action();
