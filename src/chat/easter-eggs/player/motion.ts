import type { ViewStyle } from 'react-native';
import { cubicBezier, type CSSStyle } from 'react-native-reanimated';
import type { Keyframe, LottieAnimation, Value } from './lottie';

export interface Clock extends Pick<LottieAnimation, 'ip' | 'op'> {
  /** Duration of one loop, in milliseconds. */
  duration: number;
  /** Whether the user prefers reduced motion. Then a single frame is shown, at `STILL_AT`. */
  isStill: boolean;
}

const STILL_AT = 0.75;

const toCurve = ({ o, i }: Keyframe) =>
  o && i ? cubicBezier(o.x[0]!, o.y[0]!, i.x[0]!, i.y[0]!) : ('linear' as const);

/** Converts a Lottie value to a style. Animated values become a CSS animation. */
export function toMotion(
  value: Value,
  { ip, op, duration, isStill }: Clock,
  toStyle: (numbers: number[]) => CSSStyle<ViewStyle>,
): CSSStyle<ViewStyle> {
  if (value.a === 0) return toStyle([value.k].flat());
  const [first, last] = [value.k[0]!, value.k.at(-1)!];
  if (isStill) {
    const moment = ip + (op - ip) * STILL_AT;
    return toStyle((value.k.findLast(({ t }) => t <= moment) ?? first).s);
  }
  // Lottie holds the first and last values outside the keyframes, so add keyframes at the start and
  // end.
  const keyframes = [{ ...first, t: ip, o: undefined }, ...value.k, { ...last, t: op }];
  const steps = keyframes.map((keyframe) => [
    `${Math.round(((keyframe.t - ip) / (op - ip)) * 10_000) / 100}%`,
    { ...toStyle(keyframe.s), animationTimingFunction: toCurve(keyframe) },
  ]);
  return {
    animationName: Object.fromEntries(steps),
    animationDuration: duration,
    animationIterationCount: 'infinite',
  };
}
