import type { ViewStyle } from 'react-native';
import { cubicBezier, type CSSStyle } from 'react-native-reanimated';
import type { Keyframe, LottieAnimation, LottieValue } from './lottie';

export interface AnimationTimeline extends Pick<LottieAnimation, 'ip' | 'op'> {
  /** Duration of one loop, in milliseconds. */
  duration: number;
  /** Whether the user prefers reduced motion. If so, only one frame is shown. */
  isMotionReduced: boolean;
}

/**
 * The position of the frame that is shown with reduced motion, as a fraction of the loop. At this
 * point, all parts of the animations are visible.
 */
const STILL_FRAME_POSITION = 0.75;

const toTimingFunction = ({ o, i }: Keyframe) =>
  o && i ? cubicBezier(o.x[0]!, o.y[0]!, i.x[0]!, i.y[0]!) : ('linear' as const);

/** Converts a Lottie value to a style. Animated values become a CSS animation. */
export function toAnimatedStyle(
  value: LottieValue,
  { ip, op, duration, isMotionReduced }: AnimationTimeline,
  toStyle: (numbers: number[]) => CSSStyle<ViewStyle>,
): CSSStyle<ViewStyle> {
  if (value.a === 0) return toStyle([value.k].flat());
  const [first, last] = [value.k[0]!, value.k.at(-1)!];
  if (isMotionReduced) {
    const stillFrame = ip + (op - ip) * STILL_FRAME_POSITION;
    return toStyle((value.k.findLast(({ t }) => t <= stillFrame) ?? first).s);
  }
  // Before the first and after the last keyframe, Lottie keeps the value, so add keyframes at both
  // ends.
  const keyframes = [{ ...first, t: ip, o: undefined }, ...value.k, { ...last, t: op }];
  const steps = keyframes.map((keyframe) => [
    `${Math.round(((keyframe.t - ip) / (op - ip)) * 10_000) / 100}%`,
    { ...toStyle(keyframe.s), animationTimingFunction: toTimingFunction(keyframe) },
  ]);
  return {
    animationName: Object.fromEntries(steps),
    animationDuration: duration,
    animationIterationCount: 'infinite',
  };
}
