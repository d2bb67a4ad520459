const BUTTON_HEIGHT = 66;
/** The minimum height of a message: two lines and their padding. */
const MIN_MESSAGE_HEIGHT = 58 + 2 * 16;

/**
 * Returns the size of the gift's image, and the max height of the message below the image. If the
 * window is too small for the image and the message, the image becomes smaller, and a long message
 * scrolls.
 */
export function getGiftLayout(
  { width, height }: { width: number; height: number },
  hasMessage: boolean,
) {
  const side = Math.min(width, height);
  if (!hasMessage) return { side, messageHeight: 0 };
  // The height of the empty space above the gift. The space below the gift has the same height.
  const spareHeight = Math.max(0, Math.min(0.1 * height, 0.24 * height - BUTTON_HEIGHT));
  const availableHeight = 0.6 * height + 2 * spareHeight;
  const giftSize = Math.min(side, availableHeight - MIN_MESSAGE_HEIGHT);
  return { side: giftSize, messageHeight: availableHeight - giftSize };
}
