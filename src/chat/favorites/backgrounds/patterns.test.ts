import { CLOUDS_PATH, drawDots, drawGrid, SCREEN_DOTS_PATH, STRIPES_PATH } from './patterns';

const readPositions = (path: string) =>
  [...path.matchAll(/M(-?[\d.]+) (-?[\d.]+)/g)].map(([, x, y]) => [Number(x), Number(y)]);

it('centres a pattern of dots on the screen', () => {
  const dots = readPositions(SCREEN_DOTS_PATH);
  expect(dots).toHaveLength(9 * 21);
  // The path of a dot begins at its left edge, and the radius is 3.
  expect([dots[0], dots.at(-1)]).toEqual([
    [46 - 3, 24],
    [398 - 3, 904],
  ]);
});

it('draws the patterns of the cards', () => {
  expect(readPositions(STRIPES_PATH)).toHaveLength(73);
  expect(readPositions(CLOUDS_PATH)).toHaveLength(13);
  expect(drawGrid(41, 21)).toBe('M0 0V21M20 0V21M40 0V21M0 0H41M0 20H41');
  // Rows alternate between three and two dots, centred on the card.
  expect(readPositions(drawDots(100, 70))).toEqual([
    [4, 16],
    [48, 16],
    [92, 16],
    [26, 60],
    [70, 60],
  ]);
  expect(readPositions(drawDots(30, 70))).toEqual([
    [13, 16],
    [13, 60],
  ]);
});
