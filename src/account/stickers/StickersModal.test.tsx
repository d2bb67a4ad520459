import { getStickerSize } from './StickersModal';

// Widths of resized Android windows, in pixels, on a screen with 1.75 pixels per point.
test.each([897, 901, 936])('four stickers fit into one row in a window of %i pixels', (pixels) => {
  const sheetWidth = pixels / 1.75;
  const size = getStickerSize(sheetWidth);
  // The layout engine adds the widths as 32-bit floats.
  const add = (sum: number, length: number) => Math.fround(sum + Math.fround(length));
  const rowWidth = [size, 14, size, 14, size, 14, size].reduce(add, 0);
  expect(rowWidth).toBeLessThanOrEqual(Math.fround(Math.fround(sheetWidth) - 28));
});
