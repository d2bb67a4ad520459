/*
 * Checks odd and even counts, rounding and a single bar.
 */
import { getRestHeights } from './getRestHeights';

// For 6 bars, 6 + 14/3 rounds to 11 and 6 + 28/3 to 15.
test.each([
  [5, 6, 20, [6, 13, 20, 13, 6]],
  [3, 6, 12, [6, 12, 6]],
  [6, 6, 20, [6, 11, 15, 15, 11, 6]],
  [1, 6, 12, [12]],
])('%i bars from %i to %i', (count, lowest, highest, heights) => {
  expect(getRestHeights(count, lowest, highest)).toEqual(heights);
});
