/*
 * Checks that the width follows the screen at a fixed height, as in 526 × 393 / 852 ≈ 243, up to
 * 361.
 */
import { getRoleBackgroundFrame } from './backgroundFrame';

test.each([
  ['a phone', [393, 852], 243],
  ['a wider phone', [360, 800], 237],
  ['an unknown screen', [0, 0], 296],
  ['a tablet in landscape', [1280, 800], 361],
])('the frame has the aspect ratio of %s', (_, [width = 0, height = 0], expected) => {
  const frame = getRoleBackgroundFrame(width, height);
  expect(frame).toMatchObject({ width: expected, height: 526, aspect: expected / 526 });
});
