const BUTTON_HEIGHT = 66;
/** The minimum height of a message: two lines and their padding. */
const MIN_MESSAGE_HEIGHT = 58 + 2 * 16;

/**
 * Returns the size of the gift, and the maximum height of the message below it. If the window is
 * too low for both, the gift is smaller and a long message scrolls.
 */
export function getGiftLayout(
  { width, height }: { width: number; height: number },
  hasMessage: boolean,
) {
  const side = Math.min(width, height);
  if (!hasMessage) return { side, messageHeight: 0 };
  // The height above and below the gift that nothing else uses.
  const spareHeight = Math.max(0, Math.min(0.1 * height, 0.24 * height - BUTTON_HEIGHT));
  const availableHeight = 0.6 * height + 2 * spareHeight;
  const giftSize = Math.min(side, availableHeight - MIN_MESSAGE_HEIGHT);
  return { side: giftSize, messageHeight: availableHeight - giftSize };
}
