/** A press on a control beside the text field leaves the keyboard open; phones do so already. */
export const keepFocus = {};
