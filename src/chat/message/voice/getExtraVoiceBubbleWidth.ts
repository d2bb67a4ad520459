const MAX_EXTRA_WIDTH = 120;

/**
 * Returns the extra width of a voice message's bubble, in points. The width grows with `duration`,
 * from 2 seconds up to one minute.
 */
export const getExtraVoiceBubbleWidth = (duration = 0): number =>
  Math.min(
    MAX_EXTRA_WIDTH,
    Math.max(0, Math.ceil(((Math.ceil(duration) - 2) / 58) * MAX_EXTRA_WIDTH)),
  );
