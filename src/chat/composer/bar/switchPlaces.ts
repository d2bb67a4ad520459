/** Between the model pill and what it floats above: the bar, or the notice that the bar bears. */
export const LEGACY_SWITCH_MARGIN = 18;

/** The room that the pill takes up at the end of the list, also while it is away: nothing leaps. */
export const MODEL_SWITCH_OVERHANG = { glass: 42, legacy: 48 };
