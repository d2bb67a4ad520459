import type { PictureSource, ViewPicture } from '@/platform/view-capture';

/** More faces would be too small to tell apart. */
export const MOST_PICTURES = 4;

/** In points: how large a group's picture is made. It is shown at this size at most. */
export const GRID_SIZE = 96;

/** The white between two pictures: a point, in parts of the whole. */
const SEAM = 1 / GRID_SIZE;

type Place = Omit<ViewPicture, 'source'>;

const AFTER = 0.5 + SEAM / 2;
const HALF = 0.5 - SEAM / 2;

const WHOLE: Place = { left: 0, top: 0, width: 1, height: 1 };
const LEFT: Place = { left: 0, top: 0, width: HALF, height: 1 };
const RIGHT: Place = { left: AFTER, top: 0, width: HALF, height: 1 };
const TOP_LEFT: Place = { left: 0, top: 0, width: HALF, height: HALF };
const TOP_RIGHT: Place = { left: AFTER, top: 0, width: HALF, height: HALF };
const BOTTOM_LEFT: Place = { left: 0, top: AFTER, width: HALF, height: HALF };
const BOTTOM_RIGHT: Place = { left: AFTER, top: AFTER, width: HALF, height: HALF };

/** By the number of pictures. */
const PLACES: Place[][] = [
  [],
  [WHOLE],
  [LEFT, RIGHT],
  [LEFT, TOP_RIGHT, BOTTOM_RIGHT],
  [TOP_LEFT, TOP_RIGHT, BOTTOM_LEFT, BOTTOM_RIGHT],
];

/** Gives the first pictures their places in the square that they fill. */
export function layPictures(sources: readonly PictureSource[]): ViewPicture[] {
  const shown = sources.slice(0, MOST_PICTURES);
  return PLACES[shown.length]!.map((place, index) => ({ ...place, source: shown[index]! }));
}
