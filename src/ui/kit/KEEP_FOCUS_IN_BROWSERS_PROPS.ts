/** Empty on phones, where pressing a button does not take the focus from a text field. */
export const KEEP_FOCUS_IN_BROWSERS_PROPS = {};
