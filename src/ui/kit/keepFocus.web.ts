/** A press on a control beside the text field leaves the cursor, and the keyboard, there. */
export const keepFocus = { onMouseDown: (event: MouseEvent) => event.preventDefault() };
