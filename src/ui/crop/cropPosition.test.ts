import { getCropPositionAfterGesture, isInitialPosition } from './cropPosition';

const bounds = {
  fittedWidth: 525,
  fittedHeight: 700,
  frameWidth: 278,
  frameHeight: 602,
  minScale: 0.86,
};
const start = { scale: 0.86, x: 0, y: 0 };
const noMove = { x: 0, y: 0 };

test('the image can move only as far as it covers the frame', () => {
  const moved = getCropPositionAfterGesture(start, 1, { x: 500, y: 500 }, bounds);
  expect(moved.x).toBeCloseTo((525 * 0.86 - 278) / 2);
  expect(moved.y).toBeCloseTo(0);
});

test('the zoom is limited to where the image covers the frame, and to 5', () => {
  expect(getCropPositionAfterGesture(start, 0.1, noMove, bounds)).toEqual(start);
  expect(getCropPositionAfterGesture(start, 100, noMove, bounds).scale).toBe(5);
});

test('zooming out moves the image back, so that it covers the frame', () => {
  const movedToEdge = getCropPositionAfterGesture(start, 3, { x: -2000, y: -2000 }, bounds);
  const zoomedOut = getCropPositionAfterGesture(movedToEdge, 0.1, noMove, bounds);
  expect(zoomedOut.scale).toBe(0.86);
  expect(zoomedOut.x).toBeCloseTo(-(525 * 0.86 - 278) / 2);
  expect(zoomedOut.y).toBeCloseTo(0);
});

test('an image that has hardly moved counts as not moved', () => {
  expect(isInitialPosition({ scale: 0.87, x: 0.01, y: -0.02 }, 0.86)).toBe(true);
  expect(isInitialPosition({ scale: 0.86, x: 0.1, y: 0 }, 0.86)).toBe(false);
});
