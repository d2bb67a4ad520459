import { CLOUDS, drawDots, drawGrid, SCREEN_DOTS, STRIPES } from './patterns';

const places = (path: string) =>
  [...path.matchAll(/M(-?[\d.]+) (-?[\d.]+)/g)].map(([, x, y]) => [Number(x), Number(y)]);

it('covers the screen with dots around its middle', () => {
  const dots = places(SCREEN_DOTS);
  expect(dots).toHaveLength(9 * 21);
  // A dot is drawn from its left edge, 3 beside its middle.
  expect([dots[0], dots.at(-1)]).toEqual([
    [46 - 3, 24],
    [398 - 3, 904],
  ]);
});

it('fills a card with what tells its kind', () => {
  expect(places(STRIPES)).toHaveLength(73);
  expect(places(CLOUDS)).toHaveLength(13);
  expect(drawGrid(41, 21)).toBe('M0 0V21M20 0V21M40 0V21M0 0H41M0 20H41');
  // Rows in turn: three dots and two, centred on the card.
  expect(places(drawDots(100, 70))).toEqual([
    [4, 16],
    [48, 16],
    [92, 16],
    [26, 60],
    [70, 60],
  ]);
  expect(places(drawDots(30, 70))).toEqual([
    [13, 16],
    [13, 60],
  ]);
});
