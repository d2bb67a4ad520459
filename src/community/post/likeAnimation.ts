import { cubicBezier, type CSSAnimationProperties } from 'react-native-reanimated';

export const LIKE_ANIMATION_MS = 500;

/**
 * Creates a timing curve. The cast is needed because the library's types for phones accept only the
 * names of predefined curves.
 */
const createCurve = (...points: Parameters<typeof cubicBezier>) =>
  cubicBezier(...points) as unknown as 'ease';
const SOFT_CURVE = createCurve(0.5, 0, 0.5, 1);

const LIKE_ANIMATION_TIMING = {
  animationDuration: LIKE_ANIMATION_MS,
  animationTimingFunction: 'linear',
  animationFillMode: 'both',
} as const;

const createScaleStyle = (scale: number) => ({ transform: [{ scale }] });

/** Fades out the empty heart before the full heart appears. */
export const EMPTY_HEART_ANIMATION = {
  ...LIKE_ANIMATION_TIMING,
  animationName: {
    from: { opacity: 1, animationTimingFunction: createCurve(0, 0, 0.58, 1) },
    '37.5%': { opacity: 0 },
    to: { opacity: 0 },
  },
} satisfies CSSAnimationProperties;

/** Fades in an enlarged full heart, and then shrinks it to its normal size. */
export const FULL_HEART_ANIMATION = {
  ...LIKE_ANIMATION_TIMING,
  animationName: {
    from: { opacity: 0, ...createScaleStyle(1.18) },
    '50%': { opacity: 0, ...createScaleStyle(1.18), animationTimingFunction: SOFT_CURVE },
    '75%': { opacity: 1, ...createScaleStyle(1.18) },
    to: { opacity: 1, ...createScaleStyle(1) },
  },
} satisfies CSSAnimationProperties;

/** Animates a third heart in front of the other two. The third heart grows, and then fades out. */
export const GROWING_HEART_ANIMATION = {
  ...LIKE_ANIMATION_TIMING,
  animationName: [
    {
      from: { opacity: 0, animationTimingFunction: SOFT_CURVE },
      '75%': { opacity: 1, animationTimingFunction: SOFT_CURVE },
      to: { opacity: 0 },
    },
    { from: createScaleStyle(0.75), '75%': createScaleStyle(1.18), to: createScaleStyle(1) },
  ],
} satisfies CSSAnimationProperties;
