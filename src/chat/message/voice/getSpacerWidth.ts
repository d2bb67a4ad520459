const WIDEST = 120;

/** A longer clip has a wider bubble: from 2 seconds, which need no room, to a minute. */
export const getSpacerWidth = (duration = 0): number =>
  Math.min(WIDEST, Math.max(0, Math.ceil(((Math.ceil(duration) - 2) / 58) * WIDEST)));
