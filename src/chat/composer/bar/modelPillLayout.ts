/** The gap in points between the legacy composer and the AI model button above it. */
export const LEGACY_SWITCH_MARGIN = 18;

/**
 * The padding at the end of the message list, in points. It keeps the last message clear of the
 * button that switches the AI model. The padding stays when that button is hidden, so that the list
 * does not move.
 */
export const MESSAGE_LIST_BOTTOM_PADDING = { glass: 42, legacy: 48 };
