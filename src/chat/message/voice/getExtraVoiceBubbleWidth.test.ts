import { getExtraVoiceBubbleWidth } from './getExtraVoiceBubbleWidth';

test.each([
  [undefined, 0],
  [1.1, 0],
  [2.1, 3],
  [60, 120],
  [90, 120],
])('a voice message of %s seconds has a bubble that is %i points wider', (duration, width) => {
  expect(getExtraVoiceBubbleWidth(duration)).toBe(width);
});
