/**
 * Runs the action of a button that also closes its modal. Phones wait until the modal has closed,
 * because another modal, the keyboard or a system picker can fail to open before that.
 *
 * Call this directly in the press handler, because browsers allow some actions only during a press.
 */
export const runAfterModalCloses = (action: () => void): void => action();
