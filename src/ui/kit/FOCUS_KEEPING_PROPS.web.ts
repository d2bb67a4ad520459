/**
 * Props for a control next to a text field. Pressing the control then does not take the focus from
 * the field, which would close the keyboard.
 */
export const FOCUS_KEEPING_PROPS = { onMouseDown: (event: MouseEvent) => event.preventDefault() };
