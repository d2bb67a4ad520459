/**
 * Runs an action, such as opening another modal, after the current modal has closed. Only phones
 * need this delay. In browsers, the action runs immediately, because browsers allow some actions
 * only during a press.
 */
export const runAfterModalCloses = (action: () => void): void => action();
