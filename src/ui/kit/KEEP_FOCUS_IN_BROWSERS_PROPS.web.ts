/**
 * Props for a control next to a text field. They keep the focus in the field when the user presses
 * the control. Otherwise, the press would close the keyboard.
 */
export const KEEP_FOCUS_IN_BROWSERS_PROPS = {
  onMouseDown: (event: MouseEvent) => event.preventDefault(),
};
