const BUTTON = 66;
/** Two lines with the space around them can be seen on any screen. */
const LEAST_MESSAGE = 58 + 2 * 16;

/**
 * How large a gift is, and how high the message under it may be. Low windows, as those of a phone on
 * its side, have no room for both: there the gift gives way, and a long message scrolls.
 */
export function fitGift({ width, height }: { width: number; height: number }, hasMessage: boolean) {
  const side = Math.min(width, height);
  if (!hasMessage) return { side, messageHeight: 0 };
  // The middle band, and as much of the bands above and below it as nothing else needs.
  const spare = Math.max(0, Math.min(0.1 * height, 0.24 * height - BUTTON));
  const room = 0.6 * height + 2 * spare;
  const fitting = Math.min(side, room - LEAST_MESSAGE);
  return { side: fitting, messageHeight: room - fitting };
}
