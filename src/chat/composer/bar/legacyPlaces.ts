/** Between the model pill and the bar that it floats above. */
export const LEGACY_SWITCH_MARGIN = 18;
/** The same while the bar bears a notice. */
export const LEGACY_SWITCH_MARGIN_BLOCKED = 46;

/** The room that the pill takes up at the end of the list. */
export const LEGACY_MODEL_SWITCH_OVERHANG = 48;
export const LEGACY_SWITCH_OVERHANG_BLOCKED = 76;
