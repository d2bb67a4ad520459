/**
 * Runs the action of a press that also closes a modal. Call this in the handler of that press.
 *
 * Phones wait until the modal has closed. Before that, they can fail to open another modal, the
 * keyboard or a system picker. Browsers run the action immediately, because they allow some actions
 * only during a press.
 */
export const runAfterModalCloses = (action: () => void): void => action();
