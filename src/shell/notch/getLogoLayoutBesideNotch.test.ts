import { getLogoLayoutBesideNotch } from './getLogoLayoutBesideNotch';

test.each([
  [390, 48, { width: 58, height: 23, top: 9 }],
  [320, 44, { width: 50, height: 20, top: 8 }],
  [390, 20, { width: 58, height: 23, top: 1 }],
])('the logo in a window of %d points with a safe area of %d', (width, inset, layout) => {
  expect(getLogoLayoutBesideNotch(width, inset)).toEqual(layout);
});
