/** Between the model pill and what it floats above: the bar, or the notice that the bar bears. */
export const LEGACY_SWITCH_MARGIN = 18;

/** The room that the pill takes up at the end of the list. */
export const LEGACY_MODEL_SWITCH_OVERHANG = 48;
