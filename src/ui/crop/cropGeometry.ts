import type { RectangleInPixels } from '@/platform/images';

export interface Size {
  width: number;
  height: number;
}

/** A rectangle in points, relative to the view that shows the image. */
export interface CropFrame extends Size {
  x: number;
  y: number;
}

/**
 * Zoom and position of the image under the crop frame. `x` and `y` are the offset of the image's
 * centre from the centre of the frame, in points.
 */
export interface CropPosition {
  scale: number;
  x: number;
  y: number;
}

/** Maximum length of a background image's longer edge, in pixels. */
export const CROP_MAX_EDGE = 2048;

const EMPTY_FRAME: CropFrame = { x: 0, y: 0, width: 0, height: 0 };

const clamp = (value: number, min: number, max: number): number =>
  Math.min(Math.max(value, min), max);

function centerFrame(area: Size, width: number, height: number): CropFrame {
  return {
    x: Math.round((area.width - width) / 2),
    y: Math.round((area.height - height) / 2),
    width,
    height,
  };
}

/**
 * Returns a crop frame with the aspect ratio of `frame` in the middle of the area. The frame is as
 * large as possible, but takes up at most the fraction `fill` of the area's width and height.
 */
export function fitCropFrame(
  areaWidth: number,
  areaHeight: number,
  frame: Size,
  fill = 0.86,
): CropFrame {
  if (Math.min(areaWidth, areaHeight, frame.width, frame.height) <= 0) return EMPTY_FRAME;
  const factor = Math.min((areaWidth * fill) / frame.width, (areaHeight * fill) / frame.height);
  return centerFrame(
    { width: areaWidth, height: areaHeight },
    Math.round(frame.width * factor),
    Math.round(frame.height * factor),
  );
}

/** Returns the square that encloses the circular crop frame of avatars. */
export function getAvatarCropFrame(area: Size): CropFrame {
  const diameter = Math.round(0.72 * Math.min(area.width, area.height));
  return diameter > 0 ? centerFrame(area, diameter, diameter) : EMPTY_FRAME;
}

/**
 * Returns the smallest size at which the image covers the whole box. Returns 0 × 0 if the image has
 * not loaded, or if the width or height of the box is 0.
 */
export function getCoverSize(image: Size | undefined, box: Size): Size {
  if (!image || box.width <= 0 || box.height <= 0) return { width: 0, height: 0 };
  const aspect = image.width / image.height;
  return aspect > box.width / box.height
    ? { width: box.height * aspect, height: box.height }
    : { width: box.width, height: box.width / aspect };
}

/**
 * How an image is displayed under the crop frame. The image is centred at its fitted size, then
 * scaled, and then moved by `tx` and `ty`.
 */
interface CropGeometry {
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

/**
 * Rounds the start and the length of the crop along one axis to whole pixels, and keeps them within
 * the image.
 */
function roundCropToPixels(start: number, length: number, pixels: number): [number, number] {
  const from = clamp(start, 0, pixels - 1);
  const extent = clamp(length, 1, pixels - from);
  // Limit the rounded values: if the start and the length were both rounded up, the crop would end
  // one pixel outside the image.
  const origin = Math.min(Math.round(from), pixels - 1);
  return [origin, clamp(Math.round(extent), 1, pixels - origin)];
}

/** Returns the area of the image that is inside the crop frame, in pixels of the image file. */
export function mapCropPixels(view: CropGeometry): RectangleInPixels {
  const { imageWidth, imageHeight } = view;
  const shownWidth = view.fittedWidth * view.scale;
  const shownHeight = view.fittedHeight * view.scale;
  const left = view.areaWidth / 2 - shownWidth / 2 + view.tx;
  const top = view.areaHeight / 2 - shownHeight / 2 + view.ty;
  const [originX, width] = roundCropToPixels(
    ((view.frameX - left) / shownWidth) * imageWidth,
    (view.frameWidth / shownWidth) * imageWidth,
    imageWidth,
  );
  const [originY, height] = roundCropToPixels(
    ((view.frameY - top) / shownHeight) * imageHeight,
    (view.frameHeight / shownHeight) * imageHeight,
    imageHeight,
  );
  return { originX, originY, width, height };
}

interface ShownImage {
  /** The size of the image file, in pixels. */
  image: Size;
  area: Size;
  frame: CropFrame;
  /** The size of the image on the screen at zoom 1, in points. */
  fitted: Size;
  position: CropPosition;
}

/** Converts the crop frame on the screen to the selected area of the image file, in pixels. */
export const getCropAreaInPixels = ({
  image,
  area,
  frame,
  fitted,
  position,
}: ShownImage): RectangleInPixels =>
  mapCropPixels({
    areaWidth: area.width,
    areaHeight: area.height,
    fittedWidth: fitted.width,
    fittedHeight: fitted.height,
    scale: position.scale,
    tx: position.x,
    ty: position.y,
    frameX: frame.x,
    frameY: frame.y,
    frameWidth: frame.width,
    frameHeight: frame.height,
    imageWidth: image.width,
    imageHeight: image.height,
  });

/**
 * Returns a list with the operation that shrinks an image to `maxEdge`. The list is empty if the
 * image is small enough.
 */
export function cropDownscale(width: number, height: number, maxEdge: number): { resize: Size }[] {
  const longerEdge = Math.max(width, height);
  if (longerEdge <= maxEdge) return [];
  const scaleEdge = (edge: number) => Math.max(1, Math.round((edge * maxEdge) / longerEdge));
  return [{ resize: { width: scaleEdge(width), height: scaleEdge(height) } }];
}
