import { cubicBezier, type CSSAnimationProperties } from 'react-native-reanimated';

export const LIKE_MS = 500;

/** The library's types for phones know curves by their names only. */
const curve = (...points: Parameters<typeof cubicBezier>) =>
  cubicBezier(...points) as unknown as 'ease';
const SOFT = curve(0.5, 0, 0.5, 1);

const LASTING = {
  animationDuration: LIKE_MS,
  animationTimingFunction: 'linear',
  animationFillMode: 'both',
} as const;

const scaled = (scale: number) => ({ transform: [{ scale }] });

/** The empty heart goes. */
export const OUTLINE = {
  ...LASTING,
  animationName: {
    from: { opacity: 1, animationTimingFunction: curve(0, 0, 0.58, 1) },
    '37.5%': { opacity: 0 },
    to: { opacity: 0 },
  },
} satisfies CSSAnimationProperties;

/** The full one comes, a little too large at first. */
export const FILL = {
  ...LASTING,
  animationName: {
    from: { opacity: 0, ...scaled(1.18) },
    '50%': { opacity: 0, ...scaled(1.18), animationTimingFunction: SOFT },
    '75%': { opacity: 1, ...scaled(1.18) },
    to: { opacity: 1, ...scaled(1) },
  },
} satisfies CSSAnimationProperties;

/** A third one swells over both, and fades. */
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
