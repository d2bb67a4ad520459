/** The space between the model pill and the composer or its banner. */
export const LEGACY_SWITCH_MARGIN = 18;

/**
 * The padding at the end of the list for the model pill. It stays when the pill is hidden, so that
 * the list does not move.
 */
export const MODEL_PILL_LIST_PADDING = { glass: 42, legacy: 48 };
