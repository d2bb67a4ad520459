import type { ImageSource, ViewImage } from '@/platform/view-capture';

/** With more images, each of them would be too small to recognize. */
export const MAX_IMAGES = 4;

/** The size at which group avatars are created, in points. They are never shown larger. */
export const GROUP_AVATAR_SIZE = 96;

/** The gap between two images: one point, as a fraction of the grid's size. */
const GAP = 1 / GROUP_AVATAR_SIZE;

type ImageLayout = Omit<ViewImage, 'source'>;

const SECOND_HALF_START = 0.5 + GAP / 2;
const HALF_SIZE = 0.5 - GAP / 2;

const FULL: ImageLayout = { left: 0, top: 0, width: 1, height: 1 };
const LEFT: ImageLayout = { left: 0, top: 0, width: HALF_SIZE, height: 1 };
const RIGHT: ImageLayout = { left: SECOND_HALF_START, top: 0, width: HALF_SIZE, height: 1 };
const TOP_LEFT: ImageLayout = { left: 0, top: 0, width: HALF_SIZE, height: HALF_SIZE };
const TOP_RIGHT: ImageLayout = {
  left: SECOND_HALF_START,
  top: 0,
  width: HALF_SIZE,
  height: HALF_SIZE,
};
const BOTTOM_LEFT: ImageLayout = {
  left: 0,
  top: SECOND_HALF_START,
  width: HALF_SIZE,
  height: HALF_SIZE,
};
const BOTTOM_RIGHT: ImageLayout = {
  left: SECOND_HALF_START,
  top: SECOND_HALF_START,
  width: HALF_SIZE,
  height: HALF_SIZE,
};

/** The layouts for 0 to 4 images. */
const LAYOUTS: ImageLayout[][] = [
  [],
  [FULL],
  [LEFT, RIGHT],
  [LEFT, TOP_RIGHT, BOTTOM_RIGHT],
  [TOP_LEFT, TOP_RIGHT, BOTTOM_LEFT, BOTTOM_RIGHT],
];

/** Arranges the first images in a square. */
export function layOutImages(sources: readonly ImageSource[]): ViewImage[] {
  const shown = sources.slice(0, MAX_IMAGES);
  return LAYOUTS[shown.length]!.map((layout, index) => ({ ...layout, source: shown[index]! }));
}
