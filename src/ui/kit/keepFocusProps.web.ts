/**
 * Props for a control next to a text field. A press on it leaves the focus, and so the keyboard,
 * with the field.
 */
export const keepFocusProps = { onMouseDown: (event: MouseEvent) => event.preventDefault() };
