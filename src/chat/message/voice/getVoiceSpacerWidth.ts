const MAX_SPACER_WIDTH = 120;

/**
 * Returns how much wider the bubble of a voice message is because of its duration, in seconds. The
 * width grows from a duration of 2 seconds up to one minute.
 */
export const getVoiceSpacerWidth = (duration = 0): number =>
  Math.min(
    MAX_SPACER_WIDTH,
    Math.max(0, Math.ceil(((Math.ceil(duration) - 2) / 58) * MAX_SPACER_WIDTH)),
  );
