/*
 * SVG paths for the backgrounds of favourites. Each pattern is a single path, so that it renders
 * fast enough for long lists.
 */

const createRange = (length: number): number[] => Array.from({ length }, (_, index) => index);

const buildDotSvgPath = (x: number, y: number, radius: number): string =>
  `M${x - radius} ${y}a${radius} ${radius} 0 1 0 ${2 * radius} 0a${radius} ${radius} 0 1 0 ${-2 * radius} 0`;

/**
 * Returns the centres of the dots in a row or column of the given length. The dots are 44 units
 * apart. One dot is in the middle.
 */
function getDotPositions(length: number): number[] {
  const countPerSide = Math.floor((length / 2 - 3) / 44);
  return createRange(2 * countPerSide + 1).map((index) => length / 2 + (index - countPerSide) * 44);
}

export const SCREEN_BACKGROUND_SIZE = { width: 444, height: 928 };
export const SCREEN_BACKGROUND_DOTS_PATH = getDotPositions(SCREEN_BACKGROUND_SIZE.width)
  .flatMap((x) =>
    getDotPositions(SCREEN_BACKGROUND_SIZE.height).map((y) => buildDotSvgPath(x, y, 3)),
  )
  .join('');

/** The area of `STRIPES_SVG_PATH`. */
export const STRIPES_VIEW_BOX = '0 0 435 690';
export const STRIPES_SVG_PATH = createRange(73)
  .map((index) => `M${1.5 + 6 * index} 0V690`)
  .join('');

/** The visible area of `CLOUDS_SVG_PATH`, after it was scaled by `CLOUD_PATTERN_SCALE`. */
export const CLOUDS_VIEW_BOX = '0 0 1400 700';
export const CLOUD_PATTERN_SCALE = 1.3;
const CLOUD_SVG_PATH =
  'c-10 0-16-7-16-15c0-8 6-14 13-15c1-15 12-26 27-26c13 0 23 8 26 20c6 3 10 9 10 17c0 11-8 19-19 19z';
const CLOUD_PATTERN_ROWS = [
  { x: -50, y: -150, count: 4 },
  { x: -230, y: 210, count: 5 },
  { x: -50, y: 570, count: 4 },
];
export const CLOUDS_SVG_PATH = CLOUD_PATTERN_ROWS.flatMap(({ x, y, count }) =>
  createRange(count).map((index) => {
    const left = (x + 360 * index) / CLOUD_PATTERN_SCALE + 17;
    return `M${left.toFixed(1)} ${(y / CLOUD_PATTERN_SCALE + 58).toFixed(1)}${CLOUD_SVG_PATH}`;
  }),
).join('');

/** Returns the SVG path for rows of dots. Every second row has one dot fewer. */
export function buildDotsSvgPath(width: number, height: number): string {
  const maxCount = Math.max(1, Math.floor((width - 4) / 44) + 1);
  const rows = createRange(Math.max(0, Math.ceil((height - 16) / 44)));
  return rows
    .flatMap((row) => {
      const count = Math.max(1, maxCount - (row % 2));
      const left = (width - (count - 1) * 44) / 2;
      return createRange(count).map((index) =>
        buildDotSvgPath(left + index * 44, 16 + row * 44, 2),
      );
    })
    .join('');
}

export function buildGridSvgPath(width: number, height: number): string {
  const columns = createRange(Math.ceil(width / 20)).map((index) => `M${index * 20} 0V${height}`);
  const rows = createRange(Math.ceil(height / 20)).map((index) => `M0 ${index * 20}H${width}`);
  return [...columns, ...rows].join('');
}
