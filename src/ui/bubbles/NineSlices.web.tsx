import type { CSSProperties } from 'react';
import type { BubbleSlices } from './getBubbleSlices';
import type { NineSlicesProps } from './nineSlicesProps';
import { useAreLoaded } from './useAreLoaded';

const PLAIN_RADIUS = 16;

/** Browsers draw all nine parts as the backgrounds of one element, which keeps long chats quick. */
function layOut(slices: BubbleSlices, { width, height }: NineSlicesProps['corner']): CSSProperties {
  // One point over each seam, so that no hairline shows between the parts.
  const [x, y] = [`left ${width - 1}px`, `top ${height - 1}px`];
  const wide = `calc(100% - ${2 * width - 2}px)`;
  const high = `calc(100% - ${2 * height - 2}px)`;
  const parts = [
    [slices.topLeft, 'left top', `${width}px ${height}px`],
    [slices.topRight, 'right top', `${width}px ${height}px`],
    [slices.bottomLeft, 'left bottom', `${width}px ${height}px`],
    [slices.bottomRight, 'right bottom', `${width}px ${height}px`],
    [slices.top, `${x} top 0`, `${wide} ${height}px`],
    [slices.bottom, `${x} bottom 0`, `${wide} ${height}px`],
    [slices.left, `left 0 ${y}`, `${width}px ${high}`],
    [slices.right, `right 0 ${y}`, `${width}px ${high}`],
    [slices.center, `${x} ${y}`, `${wide} ${high}`],
  ] as const;
  return {
    // The bundler gives browsers the picture's source, which reads as its address.
    backgroundImage: parts.map(([image]) => `url("${image}")`).join(),
    backgroundPosition: parts.map(([, place]) => place).join(),
    backgroundSize: parts.map(([, , size]) => size).join(),
    backgroundRepeat: 'no-repeat',
  };
}

/** A picture behind its box: corners keep their size, edges and middle stretch. */
export function NineSlices({ slices, corner, reach = 0, plain }: NineSlicesProps) {
  // Each part is painted when it comes, and the bubble would arrive in shards.
  const areLoaded = useAreLoaded(slices);
  const look = areLoaded
    ? { inset: -reach, ...layOut(slices, corner) }
    : { inset: 0, borderRadius: PLAIN_RADIUS, backgroundColor: plain };
  return <div style={{ position: 'absolute', zIndex: -1, pointerEvents: 'none', ...look }} />;
}
