/**
 * Props for a control next to a text field. They keep the focus in the field when the user presses
 * the control. Otherwise, the press would close the keyboard.
 */
export const WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS = {
  onMouseDown: (event: MouseEvent) => event.preventDefault(),
};
