import { Gesture, type ExclusiveGesture, type PanGesture } from 'react-native-gesture-handler';
import { scheduleOnRN } from 'react-native-worklets';

/*
 * The functions marked as worklets run on the UI thread. Lengths are in points, and speeds in
 * points per second. The speed of a downward movement is positive.
 */

const SWIPE_DISTANCE = 48;
export const SWIPE_VELOCITY = 500;
/** Two heights count as equal if they differ by no more than this value. */
const HEIGHT_TOLERANCE = 2;
/**
 * How far ahead to predict the position of a released card from its speed. After a slow drag, the
 * card moves to the snap point that is nearest to the predicted position.
 */
const CARD_POSITION_PREDICTION_TIME_S = 0.18;

export function clamp(value: number, min: number, max: number): number {
  'worklet';
  return Math.min(max, Math.max(min, value));
}

/**
 * Returns the point that is nearest to a value. If two points are equally near, returns the first
 * of them.
 */
export function nearestSnap(value: number, points: number[]): number {
  'worklet';
  return points.reduce((nearest, point) =>
    Math.abs(point - value) < Math.abs(nearest - value) ? point : nearest,
  );
}

/**
 * Returns the progress of the transition from the small bar (0) to the card (1). The transition
 * ends at the height of the collapsed card, so taller cards also return 1.
 */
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

/** A height at which the card can rest. */
export type CardSnapPoint = 'bar' | 'collapsed' | 'expanded';

export interface CardSnapHeights extends Record<CardSnapPoint, number> {
  canExpand: boolean;
}

/** The limits of the card's height during a drag. */
export interface DragRange {
  minHeight: number;
  maxHeight: number;
}

/**
 * Returns the range of a drag that begins at `height`. A drag can move the card only to the next
 * resting height in each direction.
 */
export function getDragRange(
  height: number,
  { bar, collapsed, expanded, canExpand }: CardSnapHeights,
): DragRange {
  'worklet';
  if (height <= bar + HEIGHT_TOLERANCE) return { minHeight: bar, maxHeight: collapsed };
  if (height <= collapsed + HEIGHT_TOLERANCE) {
    return { minHeight: bar, maxHeight: canExpand ? expanded : collapsed };
  }
  return { minHeight: collapsed, maxHeight: expanded };
}

/**
 * Returns the resting height for a released card. After a fast swipe, this is always the next
 * resting height in the direction of the swipe.
 */
export function findSnapPoint(
  height: number,
  velocityY: number,
  { minHeight, maxHeight }: DragRange,
  { bar, collapsed, expanded, canExpand }: CardSnapHeights,
): CardSnapPoint {
  'worklet';
  const points = [collapsed];
  if (minHeight <= bar + HEIGHT_TOLERANCE) points.unshift(bar);
  if (canExpand && maxHeight >= expanded - HEIGHT_TOLERANCE) points.push(expanded);

  let target = nearestSnap(height - velocityY * CARD_POSITION_PREDICTION_TIME_S, points);
  if (velocityY < -SWIPE_VELOCITY) {
    const pointAbove = points.find((point) => point > height + HEIGHT_TOLERANCE);
    target = pointAbove ?? target;
  } else if (velocityY > SWIPE_VELOCITY) {
    const pointBelow = points.filter((point) => point < height - HEIGHT_TOLERANCE).pop();
    target = pointBelow ?? target;
  }

  const isAt = (point: number) => Math.abs(target - point) <= HEIGHT_TOLERANCE;
  if (isAt(bar) && minHeight <= bar + HEIGHT_TOLERANCE) return 'bar';
  return canExpand && isAt(expanded) ? 'expanded' : 'collapsed';
}

/** Creates a gesture for a swipe up, which does not interfere with horizontal scrolling. */
export const makeSwipeUpPan = (onUp: () => void): PanGesture =>
  Gesture.Pan()
    .activeOffsetY([-20, 20])
    .failOffsetX([-10, 10])
    .onEnd(({ translationY, velocityY }, isDone) => {
      if (isDone && isSwipeUp(translationY, velocityY)) scheduleOnRN(onUp);
    });

interface BackgroundImageGestureHandlers {
  onPress: () => void;
  onSwipeUp: () => void;
  onSwipeDown: () => void;
}

/** Creates a gesture for presses and vertical swipes on the images behind the card. */
export const createBackgroundImageGesture = ({
  onPress,
  onSwipeUp,
  onSwipeDown,
}: BackgroundImageGestureHandlers): ExclusiveGesture =>
  Gesture.Exclusive(
    Gesture.Pan()
      .activeOffsetY([-20, 20])
      .failOffsetX([-10, 10])
      .onEnd(({ translationY, velocityY }, isDone) => {
        if (!isDone) return;
        if (isSwipeUp(translationY, velocityY)) scheduleOnRN(onSwipeUp);
        else if (isSwipeDown(translationY, velocityY)) scheduleOnRN(onSwipeDown);
      }),
    Gesture.Tap()
      .maxDistance(10)
      .onEnd((_, isDone) => {
        if (isDone) scheduleOnRN(onPress);
      }),
  );
