import type { CSSProperties } from 'react';
import type { BubbleSlices } from './getBubbleSlices';
import type { NineSliceImageProps } from './nineSliceImageProps';
import { useAreBubbleImagesReady } from './useAreBubbleImagesReady';

const PLACEHOLDER_RADIUS = 16;

/**
 * Returns a style that draws a bubble from nine images: its corners, edges and centre. All images
 * are backgrounds of one element, because nine elements per bubble would be slow in a long chat.
 */
function getBackgroundStyle(
  slices: BubbleSlices,
  { width, height }: NineSliceImageProps['cornerSize'],
): CSSProperties {
  // Neighbouring images overlap by one point, because thin lines would otherwise be visible between
  // them.
  const [x, y] = [`left ${width - 1}px`, `top ${height - 1}px`];
  const middleWidth = `calc(100% - ${2 * width - 2}px)`;
  const middleHeight = `calc(100% - ${2 * height - 2}px)`;
  const parts = [
    [slices.topLeft, 'left top', `${width}px ${height}px`],
    [slices.topRight, 'right top', `${width}px ${height}px`],
    [slices.bottomLeft, 'left bottom', `${width}px ${height}px`],
    [slices.bottomRight, 'right bottom', `${width}px ${height}px`],
    [slices.top, `${x} top 0`, `${middleWidth} ${height}px`],
    [slices.bottom, `${x} bottom 0`, `${middleWidth} ${height}px`],
    [slices.left, `left 0 ${y}`, `${width}px ${middleHeight}`],
    [slices.right, `right 0 ${y}`, `${width}px ${middleHeight}`],
    [slices.center, `${x} ${y}`, `${middleWidth} ${middleHeight}`],
  ] as const;
  return {
    // In browsers, a bundled image is an object. The template string converts this object to the
    // image's URL.
    backgroundImage: parts.map(([image]) => `url("${image}")`).join(),
    backgroundPosition: parts.map(([, place]) => place).join(),
    backgroundSize: parts.map(([, , size]) => size).join(),
    backgroundRepeat: 'no-repeat',
  };
}

/**
 * Draws nine images behind a box. The corner images keep their size. The edge and centre images
 * stretch.
 */
export function NineSliceImage({ slices, cornerSize, overflow = 0, plain }: NineSliceImageProps) {
  // Browsers paint each image as soon as it has loaded. Wait for all nine images, so that the
  // bubble does not appear piece by piece.
  const areImagesReady = useAreBubbleImagesReady(slices);
  const imageStyle = areImagesReady
    ? { inset: -overflow, ...getBackgroundStyle(slices, cornerSize) }
    : { inset: 0, borderRadius: PLACEHOLDER_RADIUS, backgroundColor: plain };
  return <div style={{ position: 'absolute', zIndex: -1, pointerEvents: 'none', ...imageStyle }} />;
}
