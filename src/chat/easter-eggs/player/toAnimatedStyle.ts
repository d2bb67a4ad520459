import type { ViewStyle } from 'react-native';
import { cubicBezier, type CSSStyle } from 'react-native-reanimated';
import type { LottieAnimation, LottieKeyframe, LottieValue } from './lottie';

export interface AnimationTimeline extends Pick<LottieAnimation, 'ip' | 'op'> {
  /** The duration of one loop, in milliseconds. */
  duration: number;
  /** Whether to show only a single frame, because the user prefers reduced motion. */
  isMotionReduced: boolean;
}

/**
 * The frame that is shown with reduced motion, as a fraction of the loop. All parts of the
 * animations are visible in this frame.
 */
const REDUCED_MOTION_FRAME_FRACTION = 0.75;

const toTimingFunction = ({ o, i }: LottieKeyframe) =>
  o && i ? cubicBezier(o.x[0]!, o.y[0]!, i.x[0]!, i.y[0]!) : ('linear' as const);

/** Converts a Lottie value to a style. Animated values are converted to CSS animations. */
export function toAnimatedStyle(
  value: LottieValue,
  { ip, op, duration, isMotionReduced }: AnimationTimeline,
  toStyle: (numbers: number[]) => CSSStyle<ViewStyle>,
): CSSStyle<ViewStyle> {
  if (value.a === 0) return toStyle([value.k].flat());
  const [first, last] = [value.k[0]!, value.k.at(-1)!];
  if (isMotionReduced) {
    const stillFrame = ip + (op - ip) * REDUCED_MOTION_FRAME_FRACTION;
    return toStyle((value.k.findLast(({ t }) => t <= stillFrame) ?? first).s);
  }
  // Before the first keyframe and after the last one, Lottie keeps the value constant, but CSS does
  // not. So add keyframes with these values at the start and the end of the loop.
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
