import type {
  Keyframe,
  LottieAnimation,
  LottieGroup,
  LottieLayer,
  LottieShape,
  Value,
} from '../../../src/chat/easter-eggs/player/lottie';
import { readPath } from './outline';

/** A constant value, or keyframes. Values between keyframes are eased by default. */
type Motion = number | number[] | [frame: number, value: number | number[]][];

type Ease = 'gentle' | 'even';

const still = <K>(k: K) => ({ a: 0 as const, k });

const HANDLES = { o: { x: [0.35], y: [0] }, i: { x: [0.4], y: [1] } };

function toValue(motion: Motion, ease: Ease): Value {
  const isMoving = Array.isArray(motion) && Array.isArray(motion[0]);
  if (!isMoving) return still(motion as number | number[]);
  const keyframes = motion as [number, number | number[]][];
  return {
    a: 1,
    k: keyframes.map(([t, value]): Keyframe => ({
      t,
      s: [value].flat(),
      ...(ease === 'gentle' && HANDLES),
    })),
  };
}

interface LayerInput {
  at: Motion;
  turn?: Motion;
  /** In percent. */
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
  turn = 0,
  size = 100,
  opacity = 100,
  ease = 'gentle',
  shapes,
}: LayerInput): LottieLayer => ({
  ty: 4,
  ks: {
    o: toValue(opacity, ease),
    r: toValue(turn, ease),
    p: toValue(at, ease),
    a: still([0, 0]),
    s: toValue(toBothAxes(size), ease),
  },
  // Lottie draws the last shape first.
  shapes: shapes.toReversed(),
});

const toChannels = (color: string): number[] =>
  [1, 3, 5].map((at) => Math.round((parseInt(color.slice(at, at + 2), 16) / 255) * 1000) / 1000);

export const fill = (color: string, opacity = 100): LottieShape => ({
  ty: 'fl',
  c: still(toChannels(color)),
  o: still(opacity),
});

/** A linear gradient from one point to another with evenly spaced colors. */
export const blend = (from: number[], to: number[], colors: string[]): LottieShape =>
  ({
    ty: 'gf',
    t: 1,
    o: still(100),
    s: still(from),
    e: still(to),
    g: {
      p: colors.length,
      k: still(
        colors.flatMap((color, at) => [
          Math.round((at / (colors.length - 1)) * 100) / 100,
          ...toChannels(color),
        ]),
      ),
    },
  }) as LottieShape;

export const pen = (color: string, width: number, opacity = 100): LottieShape =>
  ({
    ty: 'st',
    c: still(toChannels(color)),
    o: still(opacity),
    w: still(width),
    lc: 2,
    lj: 2,
  }) as LottieShape;

/** The default transform. Some Lottie players require one at the end of each group. */
const rest = {
  ty: 'tr',
  p: still([0, 0]),
  a: still([0, 0]),
  s: still([100, 100]),
  r: still(0),
  o: still(100),
} as LottieShape;

export const path = (d: string, ...paint: LottieShape[]): LottieGroup => ({
  ty: 'gr',
  it: [
    ...readPath(d).map((k): LottieShape => ({ ty: 'sh', ks: { a: 0, k } as { k: typeof k } })),
    ...paint,
    rest,
  ],
});

export const round = (
  [x, y]: [x: number, y: number],
  [width, height]: [width: number, height: number],
  ...paint: LottieShape[]
): LottieGroup => ({
  ty: 'gr',
  it: [{ ty: 'el', p: still([x, y]), s: still([width, height]) } as LottieShape, ...paint, rest],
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
export function scatter(seed: number): (from: number, to: number) => number {
  let state = seed;
  return (from, to) => {
    state = (state * 16807) % 2147483647;
    return Math.round((from + (state / 2147483647) * (to - from)) * 10) / 10;
  };
}
