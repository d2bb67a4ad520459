/*
 * Checks for several window sizes that the image shrinks enough to leave room for the message.
 */
import { getGiftImageAndMessageSize } from './getGiftImageAndMessageSize';

test.each([
  ['a phone', { width: 390, height: 844 }, 390],
  ['a small phone', { width: 320, height: 568 }, 320],
  ['a phone in landscape', { width: 844, height: 390 }, 199],
  ['a computer', { width: 1280, height: 800 }, 550],
])('on %s, the message does not overlap the button', (_, window, side) => {
  const fit = getGiftImageAndMessageSize(window, true);
  expect(Math.round(fit.side)).toBe(side);
  expect(fit.messageHeight).toBeGreaterThanOrEqual(90);
  // Image and message are centred at 40% of the height. In landscape, they end at 156 + 289.2 / 2
  // = 300.6, exactly the limit, hence the tolerance for rounding.
  const messageBottom = 0.4 * window.height + (fit.side + fit.messageHeight) / 2;
  expect(messageBottom).toBeLessThanOrEqual(0.94 * window.height - 66 + 0.001);
  expect(getGiftImageAndMessageSize(window, false).side).toBe(
    Math.min(window.width, window.height),
  );
});
