import { isInitialCropPosition, limitCropPosition, moveCropPosition } from './cropPosition';

/** The image just covers the frame at a scale of 0.86. */
const bounds = { fitted: { width: 525, height: 700 }, frame: { width: 278, height: 602 } };
const start = { scale: 0.86, x: 0, y: 0 };

test('the image can move only as far as it covers the frame', () => {
  const moved = limitCropPosition(moveCropPosition(start, { x: 500, y: 500 }), bounds);
  expect(moved.x).toBeCloseTo((525 * 0.86 - 278) / 2);
  expect(moved.y).toBeCloseTo(0);
});

test('the zoom is limited to where the image covers the frame, and to 5', () => {
  expect(limitCropPosition({ ...start, scale: 0.1 }, bounds)).toEqual(start);
  expect(limitCropPosition({ ...start, scale: 100 }, bounds).scale).toBe(5);
});

test('zooming out moves the image back, so that it covers the frame', () => {
  const atEdge = limitCropPosition({ scale: 3, x: -2000, y: -2000 }, bounds);
  const zoomedOut = limitCropPosition(moveCropPosition(atEdge, { zoom: 0.1 }), bounds);
  expect(zoomedOut.scale).toBe(0.86);
  expect(zoomedOut.x).toBeCloseTo(-(525 * 0.86 - 278) / 2);
  expect(zoomedOut.y).toBeCloseTo(0);
});

test('an image that has hardly moved counts as not moved', () => {
  expect(isInitialCropPosition({ scale: 0.87, x: 0.01, y: -0.02 }, bounds)).toBe(true);
  expect(isInitialCropPosition({ scale: 0.86, x: 0.1, y: 0 }, bounds)).toBe(false);
});
