const MAX_SPACER_WIDTH = 120;

/**
 * Returns the extra width of a voice message's bubble, which grows with durations from 2 seconds to
 * one minute.
 */
export const getSpacerWidth = (duration = 0): number =>
  Math.min(
    MAX_SPACER_WIDTH,
    Math.max(0, Math.ceil(((Math.ceil(duration) - 2) / 58) * MAX_SPACER_WIDTH)),
  );
