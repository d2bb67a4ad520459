const MAX_SPACER_WIDTH = 120;

/**
 * Returns the extra width for the bubble of a voice message. The width grows with the duration,
 * between 2 seconds and one minute.
 */
export const getVoiceSpacerWidth = (duration = 0): number =>
  Math.min(
    MAX_SPACER_WIDTH,
    Math.max(0, Math.ceil(((Math.ceil(duration) - 2) / 58) * MAX_SPACER_WIDTH)),
  );
