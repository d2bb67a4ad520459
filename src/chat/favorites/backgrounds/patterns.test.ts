import {
  buildDotsSvgPath,
  buildGridSvgPath,
  CLOUDS_SVG_PATH,
  SCREEN_BACKGROUND_DOTS_PATH,
  STRIPES_SVG_PATH,
} from './patterns';

const readPositions = (path: string) =>
  [...path.matchAll(/M(-?[\d.]+) (-?[\d.]+)/g)].map(([, x, y]) => [Number(x), Number(y)]);

it('centres a pattern of dots on the screen', () => {
  const dots = readPositions(SCREEN_BACKGROUND_DOTS_PATH);
  expect(dots).toHaveLength(9 * 21);
  // The path of a dot starts at the dot's left edge, which is 3 units left of its centre.
  expect([dots[0], dots.at(-1)]).toEqual([
    [46 - 3, 24],
    [398 - 3, 904],
  ]);
});

it('draws the patterns of the cards', () => {
  expect(readPositions(STRIPES_SVG_PATH)).toHaveLength(73);
  expect(readPositions(CLOUDS_SVG_PATH)).toHaveLength(13);
  expect(buildGridSvgPath(41, 21)).toBe('M0 0V21M20 0V21M40 0V21M0 0H41M0 20H41');
  // The rows alternate between three and two dots, and each row is centred on the card.
  expect(readPositions(buildDotsSvgPath(100, 70))).toEqual([
    [4, 16],
    [48, 16],
    [92, 16],
    [26, 60],
    [70, 60],
  ]);
  expect(readPositions(buildDotsSvgPath(30, 70))).toEqual([
    [13, 16],
    [13, 60],
  ]);
});
