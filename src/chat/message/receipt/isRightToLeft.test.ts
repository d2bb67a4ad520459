import { isRightToLeft } from './isRightToLeft';

test.each([
  ['مرحبا، كيف حالك؟', true],
  ['😀 123 שלום', true],
  ['Noa قالت مرحبا', false],
  ['早安', false],
  ['😀', false],
])('whether "%s" ends at the left: %s', (text, isLeft) => expect(isRightToLeft(text)).toBe(isLeft));
