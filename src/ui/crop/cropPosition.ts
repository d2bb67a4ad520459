/**
 * Zoom and position of the image under the frame. `x` and `y` are the distance from the middle, in
 * points.
 */
export interface CropPosition {
  scale: number;
  x: number;
  y: number;
}

/** Sizes of the image and of the frame, which limit how far the image can be moved and zoomed. */
export interface CropBounds {
  fittedWidth: number;
  fittedHeight: number;
  frameWidth: number;
  frameHeight: number;
  minScale: number;
}

const MAX_SCALE = 5;

const POSITION_TOLERANCE = 0.02;

/**
 * Returns the position after a gesture that began at `from`. The image always covers the whole
 * frame. Zooming keeps the middle of the frame in place.
 */
export function getCropPositionAfterGesture(
  from: CropPosition,
  zoom: number,
  move: { x: number; y: number },
  { fittedWidth, fittedHeight, frameWidth, frameHeight, minScale }: CropBounds,
): CropPosition {
  'worklet';
  const scale = Math.min(Math.max(from.scale * zoom, minScale), MAX_SCALE);
  const ratio = scale / from.scale;
  const maxX = Math.max(0, (fittedWidth * scale - frameWidth) / 2);
  const maxY = Math.max(0, (fittedHeight * scale - frameHeight) / 2);
  return {
    scale,
    x: Math.min(Math.max(from.x * ratio + move.x, -maxX), maxX),
    y: Math.min(Math.max(from.y * ratio + move.y, -maxY), maxY),
  };
}

/** Whether the image still has its initial zoom and position. */
export const isInitialPosition = ({ scale, x, y }: CropPosition, minScale: number): boolean =>
  Math.max(Math.abs(scale - minScale), Math.abs(x), Math.abs(y)) <= POSITION_TOLERANCE;
