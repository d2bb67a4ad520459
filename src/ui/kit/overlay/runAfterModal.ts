/**
 * Runs an action after a modal has closed. Call it in the same press that closes the modal. Before
 * that, phones open no keyboard, and iOS opens no other modal or system picker. In browsers, the
 * action runs at once, because some actions are only allowed during a press.
 */
export const runAfterModal = (action: () => void): void => action();
