import { Gesture, type PanGesture } from 'react-native-gesture-handler';
import { scheduleOnRN } from 'react-native-worklets';

/*
 * Lengths in points, speeds in points a second, both positive downwards. These also run beside the
 * animation, on its own thread.
 */

const SWIPE_DISTANCE = 48;
export const SWIPE_VELOCITY = 500;
/** "At" a height means so near. */
const SNAP_TOLERANCE = 2;
/** A released card comes to rest near where its speed would carry it in this time, in seconds. */
const PROJECTION_TIME = 0.18;

export function clamp(value: number, min: number, max: number): number {
  'worklet';
  return Math.min(max, Math.max(min, value));
}

/** Of two points equally near, the first. */
export function nearestSnap(value: number, points: number[]): number {
  'worklet';
  return points.reduce((nearest, point) =>
    Math.abs(point - value) < Math.abs(nearest - value) ? point : nearest,
  );
}

/** From the bar, 0, to the collapsed card, 1. */
export function detailProgress(height: number, collapsed: number, bar: number): number {
  'worklet';
  return clamp((height - bar) / Math.max(1, collapsed - bar), 0, 1);
}

export function isSwipeUp(translationY: number, velocityY: number): boolean {
  'worklet';
  return translationY < -SWIPE_DISTANCE || velocityY < -SWIPE_VELOCITY;
}

export function isSwipeDown(translationY: number, velocityY: number): boolean {
  'worklet';
  return translationY > SWIPE_DISTANCE || velocityY > SWIPE_VELOCITY;
}

/** The heights at which the card can stand. */
export interface CardStops {
  bar: number;
  collapsed: number;
  expanded: number;
  canExpand: boolean;
}

/** How far a drag from this height may go: one stop, and no further. */
export function dragRange(height: number, { bar, collapsed, expanded, canExpand }: CardStops) {
  'worklet';
  if (height <= bar + SNAP_TOLERANCE) return { floor: bar, ceil: collapsed };
  if (height <= collapsed + SNAP_TOLERANCE) {
    return { floor: bar, ceil: canExpand ? expanded : collapsed };
  }
  return { floor: collapsed, ceil: expanded };
}

/** Where a card that is let go comes to rest. A fling goes to the next stop in its direction. */
export function restOf(
  height: number,
  velocityY: number,
  { floor, ceil }: { floor: number; ceil: number },
  { bar, collapsed, expanded, canExpand }: CardStops,
): 'bar' | 'collapsed' | 'expanded' {
  'worklet';
  const points = [
    ...(floor <= bar + SNAP_TOLERANCE ? [bar] : []),
    collapsed,
    ...(canExpand && ceil >= expanded - SNAP_TOLERANCE ? [expanded] : []),
  ];
  const above = points.find((point) => point > height + SNAP_TOLERANCE);
  const below = points.filter((point) => point < height - SNAP_TOLERANCE).pop();
  const flung =
    velocityY < -SWIPE_VELOCITY ? above : velocityY > SWIPE_VELOCITY ? below : undefined;
  const target = flung ?? nearestSnap(height - velocityY * PROJECTION_TIME, points);

  const isAt = (point: number) => Math.abs(target - point) <= SNAP_TOLERANCE;
  if (isAt(bar) && floor <= bar + SNAP_TOLERANCE) return 'bar';
  return canExpand && isAt(expanded) ? 'expanded' : 'collapsed';
}

/** Hears a swipe up beside what scrolls sideways. */
export const makeSwipeUpPan = (onUp: () => void): PanGesture =>
  Gesture.Pan()
    .activeOffsetY([-20, 20])
    .failOffsetX([-10, 10])
    .onEnd(({ translationY, velocityY }, isDone) => {
      if (isDone && isSwipeUp(translationY, velocityY)) scheduleOnRN(onUp);
    });
