const BUTTON_HEIGHT = 66;
/**
 * The image leaves at least this height for the message, in points: 58 for two lines of text, and a
 * padding of 16 above and below. Shorter messages do not fill this height.
 */
const MIN_MESSAGE_HEIGHT = 58 + 2 * 16;

/**
 * Returns the size of the gift's image, and the max height of the message below the image. In small
 * windows, the image shrinks to leave space for the message.
 */
export function getGiftImageAndMessageSize(
  { width, height }: { width: number; height: number },
  hasMessage: boolean,
) {
  const side = Math.min(width, height);
  if (!hasMessage) return { side, messageHeight: 0 };
  // There is free space of this height above the gift, and the same again below it. The image and
  // the message may use both spaces.
  const spareHeight = Math.max(0, Math.min(0.1 * height, 0.24 * height - BUTTON_HEIGHT));
  const availableHeight = 0.6 * height + 2 * spareHeight;
  const giftSize = Math.min(side, availableHeight - MIN_MESSAGE_HEIGHT);
  return { side: giftSize, messageHeight: availableHeight - giftSize };
}
