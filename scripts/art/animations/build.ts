import type {
  LottieAnimation,
  LottieGroup,
  LottieKeyframe,
  LottieLayer,
  LottieShape,
  LottieValue,
} from '../../../src/chat/easter-eggs/player/lottie';
import { readPath } from './outline';

/** A constant value, or keyframes. Values between keyframes are eased by default. */
type Motion = number | number[] | [frame: number, value: number | number[]][];

type Ease = 'gentle' | 'even';

const createStaticValue = <K>(k: K) => ({ a: 0 as const, k });

const EASING_HANDLES = { o: { x: [0.35], y: [0] }, i: { x: [0.4], y: [1] } };

function toValue(motion: Motion, ease: Ease): LottieValue {
  const isMoving = Array.isArray(motion) && Array.isArray(motion[0]);
  if (!isMoving) return createStaticValue(motion as number | number[]);
  const keyframes = motion as [number, number | number[]][];
  return {
    a: 1,
    k: keyframes.map(([t, value]): LottieKeyframe => ({
      t,
      s: [value].flat(),
      ...(ease === 'gentle' && EASING_HANDLES),
    })),
  };
}

interface LayerInput {
  at: Motion;
  rotation?: Motion;
  /** Scale in percent. */
  size?: Motion;
  opacity?: Motion;
  ease?: Ease;
  shapes: LottieGroup[];
}

const toBothAxes = (motion: Motion): Motion => {
  if (typeof motion === 'number') return [motion, motion];
  if (!Array.isArray(motion[0])) return motion;
  return (motion as [number, number | number[]][]).map(([t, value]): [number, number[]] => [
    t,
    typeof value === 'number' ? [value, value] : value,
  ]);
};

export const layer = ({
  at,
  rotation = 0,
  size = 100,
  opacity = 100,
  ease = 'gentle',
  shapes,
}: LayerInput): LottieLayer => ({
  ty: 4,
  ks: {
    o: toValue(opacity, ease),
    r: toValue(rotation, ease),
    p: toValue(at, ease),
    a: createStaticValue([0, 0]),
    s: toValue(toBothAxes(size), ease),
  },
  // Reverse the shapes, because Lottie draws the last shape first.
  shapes: shapes.toReversed(),
});

const toChannels = (color: string): number[] =>
  [1, 3, 5].map((at) => Math.round((parseInt(color.slice(at, at + 2), 16) / 255) * 1000) / 1000);

export const fill = (color: string, opacity = 100): LottieShape => ({
  ty: 'fl',
  c: createStaticValue(toChannels(color)),
  o: createStaticValue(opacity),
});

/** A linear gradient from one point to another with evenly spaced colours. */
export const linearGradient = (from: number[], to: number[], colors: string[]): LottieShape =>
  ({
    ty: 'gf',
    t: 1,
    o: createStaticValue(100),
    s: createStaticValue(from),
    e: createStaticValue(to),
    g: {
      p: colors.length,
      k: createStaticValue(
        colors.flatMap((color, at) => [
          Math.round((at / (colors.length - 1)) * 100) / 100,
          ...toChannels(color),
        ]),
      ),
    },
  }) as LottieShape;

export const stroke = (color: string, width: number, opacity = 100): LottieShape =>
  ({
    ty: 'st',
    c: createStaticValue(toChannels(color)),
    o: createStaticValue(opacity),
    w: createStaticValue(width),
    lc: 2,
    lj: 2,
  }) as LottieShape;

/**
 * A transform that changes nothing. Some Lottie players require a transform at the end of each
 * group.
 */
const defaultTransform = {
  ty: 'tr',
  p: createStaticValue([0, 0]),
  a: createStaticValue([0, 0]),
  s: createStaticValue([100, 100]),
  r: createStaticValue(0),
  o: createStaticValue(100),
} as LottieShape;

export const path = (d: string, ...paint: LottieShape[]): LottieGroup => ({
  ty: 'gr',
  it: [
    ...readPath(d).map((k): LottieShape => ({ ty: 'sh', ks: { a: 0, k } as { k: typeof k } })),
    ...paint,
    defaultTransform,
  ],
});

export const round = (
  [x, y]: [x: number, y: number],
  [width, height]: [width: number, height: number],
  ...paint: LottieShape[]
): LottieGroup => ({
  ty: 'gr',
  it: [
    {
      ty: 'el',
      p: createStaticValue([x, y]),
      s: createStaticValue([width, height]),
    } as LottieShape,
    ...paint,
    defaultTransform,
  ],
});

interface AnimationInput {
  name: string;
  size: [width: number, height: number];
  frames: number;
  /** The first layer is at the bottom. */
  layers: LottieLayer[];
}

const FRAME_RATE = 30;

export const animation = ({ name, size, frames, layers }: AnimationInput): LottieAnimation =>
  ({
    v: '5.5.8',
    fr: FRAME_RATE,
    ip: 0,
    op: frames,
    w: size[0],
    h: size[1],
    nm: name,
    ddd: 0,
    assets: [],
    layers: layers.toReversed().map((one, at) => ({
      ...one,
      ddd: 0,
      ind: at + 1,
      sr: 1,
      ao: 0,
      ip: 0,
      op: frames,
      st: 0,
      bm: 0,
    })),
    markers: [],
  }) as LottieAnimation;

/** Creates a generator for pseudo-random numbers that are the same in each run. */
export function createRandom(seed: number): (from: number, to: number) => number {
  let state = seed;
  return (from, to) => {
    state = (state * 16807) % 2147483647;
    return Math.round((from + (state / 2147483647) * (to - from)) * 10) / 10;
  };
}
