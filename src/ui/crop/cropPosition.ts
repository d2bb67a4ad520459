import type { CropPosition, Size } from './cropGeometry';

/** The sizes that limit how far the user can move and zoom the image. */
export interface CropBounds {
  /**
   * The size of the image on the screen at zoom 1, in points. Width and height are 0 until the
   * image has loaded.
   */
  fitted: Size;
  frame: Size;
}

export interface ImageMove {
  /** The factor by which the zoom of the image changes. */
  zoom?: number;
  /** The distances by which the image moves, in points. */
  x?: number;
  y?: number;
}

const MAX_SCALE = 5;

const POSITION_TOLERANCE = 0.02;

/** Returns the zoom at which the image just covers the frame. */
function getMinScale({ fitted, frame }: CropBounds): number {
  'worklet';
  if (fitted.width === 0 || frame.width === 0) return 1;
  return Math.max(frame.width / fitted.width, frame.height / fitted.height);
}

export const getInitialCropPosition = (bounds: CropBounds): CropPosition => ({
  scale: getMinScale(bounds),
  x: 0,
  y: 0,
});

/** Returns the position after a move. Zooming keeps the middle of the frame in place. */
export function moveCropPosition(
  { scale, x, y }: CropPosition,
  { zoom = 1, x: moveX = 0, y: moveY = 0 }: ImageMove,
): CropPosition {
  'worklet';
  return { scale: scale * zoom, x: x * zoom + moveX, y: y * zoom + moveY };
}

/** Returns the nearest position at which the image covers the whole frame. */
export function limitCropPosition(position: CropPosition, bounds: CropBounds): CropPosition {
  'worklet';
  const { fitted, frame } = bounds;
  const scale = Math.min(Math.max(position.scale, getMinScale(bounds)), MAX_SCALE);
  const ratio = scale / position.scale;
  const maxX = Math.max(0, (fitted.width * scale - frame.width) / 2);
  const maxY = Math.max(0, (fitted.height * scale - frame.height) / 2);
  return {
    scale,
    x: Math.min(Math.max(position.x * ratio, -maxX), maxX),
    y: Math.min(Math.max(position.y * ratio, -maxY), maxY),
  };
}

/** Whether the image still has its initial zoom and position. */
export function isInitialCropPosition({ scale, x, y }: CropPosition, bounds: CropBounds): boolean {
  const zoomChange = Math.abs(scale - getMinScale(bounds));
  return Math.max(zoomChange, Math.abs(x), Math.abs(y)) <= POSITION_TOLERANCE;
}
