import { cubicBezier, type CSSAnimationProperties } from 'react-native-reanimated';

export const LIKE_MS = 500;

/** The cast is needed because the library's types for phones only accept the names of curves. */
const curve = (...points: Parameters<typeof cubicBezier>) =>
  cubicBezier(...points) as unknown as 'ease';
const SOFT = curve(0.5, 0, 0.5, 1);

const LASTING = {
  animationDuration: LIKE_MS,
  animationTimingFunction: 'linear',
  animationFillMode: 'both',
} as const;

const scaled = (scale: number) => ({ transform: [{ scale }] });

/** Fades out the empty heart. */
export const OUTLINE = {
  ...LASTING,
  animationName: {
    from: { opacity: 1, animationTimingFunction: curve(0, 0, 0.58, 1) },
    '37.5%': { opacity: 0 },
    to: { opacity: 0 },
  },
} satisfies CSSAnimationProperties;

/** Fades in the full heart, which is slightly too large at first. */
export const FILL = {
  ...LASTING,
  animationName: {
    from: { opacity: 0, ...scaled(1.18) },
    '50%': { opacity: 0, ...scaled(1.18), animationTimingFunction: SOFT },
    '75%': { opacity: 1, ...scaled(1.18) },
    to: { opacity: 1, ...scaled(1) },
  },
} satisfies CSSAnimationProperties;

/** Enlarges and fades out a third heart above the others. */
export const BLOOM = {
  ...LASTING,
  animationName: [
    {
      from: { opacity: 0, animationTimingFunction: SOFT },
      '75%': { opacity: 1, animationTimingFunction: SOFT },
      to: { opacity: 0 },
    },
    { from: scaled(0.75), '75%': scaled(1.18), to: scaled(1) },
  ],
} satisfies CSSAnimationProperties;
