/** Empty on phones, where pressing a button does not take the focus from a text field. */
export const WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS = {};
