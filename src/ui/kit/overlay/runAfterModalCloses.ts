/**
 * Runs the action of a button that also closes its modal, such as a menu item. Call this function
 * directly in the button's press handler.
 *
 * Phones wait until the modal has closed. Before that, they can fail to open another modal, the
 * keyboard or a system picker. Browsers run the action immediately, because they allow some actions
 * only during a press.
 */
export const runAfterModalCloses = (action: () => void): void => action();
