import { isAtStart, placeFrom } from './cropPlace';

const bounds = {
  fittedWidth: 525,
  fittedHeight: 700,
  frameWidth: 278,
  frameHeight: 602,
  minScale: 0.86,
};
const start = { scale: 0.86, x: 0, y: 0 };
const still = { x: 0, y: 0 };

test('the picture moves as far as it still covers the frame', () => {
  const moved = placeFrom(start, 1, { x: 500, y: 500 }, bounds);
  expect(moved.x).toBeCloseTo((525 * 0.86 - 278) / 2);
  expect(moved.y).toBeCloseTo(0);
});

test('the zoom ends where the picture just covers the frame, and at five times its size', () => {
  expect(placeFrom(start, 0.1, still, bounds)).toEqual(start);
  expect(placeFrom(start, 100, still, bounds).scale).toBe(5);
});

test('zooming out brings back what was moved to the edge', () => {
  const near = placeFrom(start, 3, { x: -2000, y: -2000 }, bounds);
  const back = placeFrom(near, 0.1, still, bounds);
  expect(back.scale).toBe(0.86);
  expect(back.x).toBeCloseTo(-(525 * 0.86 - 278) / 2);
  expect(back.y).toBeCloseTo(0);
});

test('a touch that hardly moved the picture left it at its start', () => {
  expect(isAtStart({ scale: 0.87, x: 0.01, y: -0.02 }, 0.86)).toBe(true);
  expect(isAtStart({ scale: 0.86, x: 0.1, y: 0 }, 0.86)).toBe(false);
});
