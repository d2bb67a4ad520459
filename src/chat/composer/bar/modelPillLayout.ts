/** The gap between the model pill and the composer or its banner, in points. */
export const LEGACY_SWITCH_MARGIN = 18;

/**
 * The padding at the end of the message list, in points, so that the model pill covers no message.
 * The padding stays when the pill is hidden, so that the list does not move.
 */
export const MODEL_PILL_LIST_PADDING = { glass: 42, legacy: 48 };
