import type { ImageSource, PositionedImage } from '@/platform/view-capture';

/**
 * The maximum number of images in a group's avatar. More images would be too small to recognise.
 */
export const MAX_GROUP_AVATAR_IMAGES = 4;

/** The size at which group avatars are created, in points. They are never shown larger. */
export const GROUP_AVATAR_SIZE = 96;

/** The gap between two images: one point, as a fraction of the grid's size. */
const IMAGE_GAP = 1 / GROUP_AVATAR_SIZE;

type ImageLayout = Omit<PositionedImage, 'source'>;

const SECOND_HALF_START = 0.5 + IMAGE_GAP / 2;
const HALF_SIZE = 0.5 - IMAGE_GAP / 2;

const FULL_SQUARE: ImageLayout = { left: 0, top: 0, width: 1, height: 1 };
const LEFT_HALF: ImageLayout = { left: 0, top: 0, width: HALF_SIZE, height: 1 };
const RIGHT_HALF: ImageLayout = { left: SECOND_HALF_START, top: 0, width: HALF_SIZE, height: 1 };
const TOP_LEFT_QUARTER: ImageLayout = { left: 0, top: 0, width: HALF_SIZE, height: HALF_SIZE };
const TOP_RIGHT_QUARTER: ImageLayout = {
  left: SECOND_HALF_START,
  top: 0,
  width: HALF_SIZE,
  height: HALF_SIZE,
};
const BOTTOM_LEFT_QUARTER: ImageLayout = {
  left: 0,
  top: SECOND_HALF_START,
  width: HALF_SIZE,
  height: HALF_SIZE,
};
const BOTTOM_RIGHT_QUARTER: ImageLayout = {
  left: SECOND_HALF_START,
  top: SECOND_HALF_START,
  width: HALF_SIZE,
  height: HALF_SIZE,
};

/** The positions of the images in a group's avatar, by the number of images (0 to 4). */
const LAYOUTS_BY_IMAGE_COUNT: ImageLayout[][] = [
  [],
  [FULL_SQUARE],
  [LEFT_HALF, RIGHT_HALF],
  [LEFT_HALF, TOP_RIGHT_QUARTER, BOTTOM_RIGHT_QUARTER],
  [TOP_LEFT_QUARTER, TOP_RIGHT_QUARTER, BOTTOM_LEFT_QUARTER, BOTTOM_RIGHT_QUARTER],
];

/** Arranges up to `MAX_GROUP_AVATAR_IMAGES` images in a square. */
export function layOutAvatarImages(sources: readonly ImageSource[]): PositionedImage[] {
  const shown = sources.slice(0, MAX_GROUP_AVATAR_IMAGES);
  return LAYOUTS_BY_IMAGE_COUNT[shown.length]!.map((layout, index) => ({
    ...layout,
    source: shown[index]!,
  }));
}
