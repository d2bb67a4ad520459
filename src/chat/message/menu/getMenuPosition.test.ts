/*
 * Checks where the menu lands for anchors in open space, near each edge and in windows that barely
 * fit it.
 */
import { getMenuPosition } from './getMenuPosition';

const phone = { width: 390, height: 844 };

// With seven entries the height is 7 * 40 + 20 = 300, so the first row expects top 500 - 300 - 12
// = 188 and left 195 - 125 = 70.
test.each([
  ['above the bubble', { x: 195, y: 500 }, phone, 7, { left: 70, top: 188 }],
  ['below a bubble near the top', { x: 195, y: 100 }, phone, 7, { left: 70, top: 112 }],
  ['inside the right edge', { x: 380, y: 500 }, phone, 1, { left: 128, top: 428 }],
  ['inside a narrow window', { x: 100, y: 500 }, { width: 260, height: 844 }, 1, { left: 12 }],
  ['inside the lower edge', { x: 195, y: 300 }, { width: 390, height: 480 }, 9, { top: 88 }],
  [
    'at the top if it is higher than the window',
    { x: 195, y: 90 },
    { width: 390, height: 300 },
    9,
    { top: 12 },
  ],
])('the menu is placed %s', (_, anchor, screen, entryCount, place) => {
  expect(getMenuPosition(anchor, screen, entryCount)).toMatchObject(place);
});
