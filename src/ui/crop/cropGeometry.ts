import type { PixelArea } from '@/platform/images';

export interface Size {
  width: number;
  height: number;
}

/** In points, inside the view that shows the picture. */
export interface CropFrame extends Size {
  x: number;
  y: number;
}

/** The longest edge that a background picture keeps, in pixels. */
export const CROP_MAX_EDGE = 2048;

const NO_FRAME: CropFrame = { x: 0, y: 0, width: 0, height: 0 };

const clamp = (value: number, least: number, most: number): number =>
  Math.min(Math.max(value, least), most);

/** A frame of this size in the middle of the area. */
function centre(area: Size, width: number, height: number): CropFrame {
  return {
    x: Math.round((area.width - width) / 2),
    y: Math.round((area.height - height) / 2),
    width,
    height,
  };
}

/** The largest frame of this shape that leaves some of the area free around it. */
export function fitCropFrame(
  areaWidth: number,
  areaHeight: number,
  frame: Size,
  fill = 0.86,
): CropFrame {
  if (Math.min(areaWidth, areaHeight, frame.width, frame.height) <= 0) return NO_FRAME;
  const factor = Math.min((areaWidth * fill) / frame.width, (areaHeight * fill) / frame.height);
  return centre(
    { width: areaWidth, height: areaHeight },
    Math.round(frame.width * factor),
    Math.round(frame.height * factor),
  );
}

/** The square around the circle under which a face is cropped. */
export function fitAvatarFrame(area: Size): CropFrame {
  const diameter = Math.round(0.72 * Math.min(area.width, area.height));
  return diameter > 0 ? centre(area, diameter, diameter) : NO_FRAME;
}

/** The smallest size in which the picture covers the whole box; nothing until both are known. */
export function coverSize(image: Size | undefined, box: Size): Size {
  if (!image || box.width <= 0 || box.height <= 0) return { width: 0, height: 0 };
  const aspect = image.width / image.height;
  return aspect > box.width / box.height
    ? { width: box.height * aspect, height: box.height }
    : { width: box.width, height: box.width / aspect };
}

/** A picture as it lies under the frame: centred at its fitted size, then zoomed and moved. */
interface CropView {
  areaWidth: number;
  areaHeight: number;
  fittedWidth: number;
  fittedHeight: number;
  scale: number;
  tx: number;
  ty: number;
  frameX: number;
  frameY: number;
  frameWidth: number;
  frameHeight: number;
  imageWidth: number;
  imageHeight: number;
}

/** One direction of the frame in pixels: where it starts, and how long it is. */
function mapAxis(start: number, length: number, pixels: number): [number, number] {
  const from = clamp(start, 0, pixels - 1);
  const extent = clamp(length, 1, pixels - from);
  // Both may have been rounded up, which would end one pixel outside the picture.
  const origin = Math.min(Math.round(from), pixels - 1);
  return [origin, clamp(Math.round(extent), 1, pixels - origin)];
}

/** What of the picture lies under the frame, in pixels. */
export function mapCropPixels(view: CropView): PixelArea {
  const { imageWidth, imageHeight } = view;
  const shownWidth = view.fittedWidth * view.scale;
  const shownHeight = view.fittedHeight * view.scale;
  const left = view.areaWidth / 2 - shownWidth / 2 + view.tx;
  const top = view.areaHeight / 2 - shownHeight / 2 + view.ty;
  const [originX, width] = mapAxis(
    ((view.frameX - left) / shownWidth) * imageWidth,
    (view.frameWidth / shownWidth) * imageWidth,
    imageWidth,
  );
  const [originY, height] = mapAxis(
    ((view.frameY - top) / shownHeight) * imageHeight,
    (view.frameHeight / shownHeight) * imageHeight,
    imageHeight,
  );
  return { originX, originY, width, height };
}

/** The step that brings a picture down to the longest edge allowed, if it needs one. */
export function cropDownscale(width: number, height: number, maxEdge: number): { resize: Size }[] {
  const longest = Math.max(width, height);
  if (longest <= maxEdge) return [];
  const shrink = (edge: number) => Math.max(1, Math.round((edge * maxEdge) / longest));
  return [{ resize: { width: shrink(width), height: shrink(height) } }];
}
