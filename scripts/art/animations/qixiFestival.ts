/*
 * Builds a scene of 225 frames in which two mascots walk from opposite sides onto a bridge of
 * magpies, meet in the middle and send up hearts. Birds and walkers take their height from the
 * same arch function, so the walkers follow the line of the birds. The meeting frame ties the
 * timing together: the hops end on it, the leaning starts on it and the first heart follows eight
 * frames later.
 */
import type { LottieGroup } from '../../../src/chat/easter-eggs/player/lottie';
import { animation, createRandom, fill, layer, linearGradient, path, round, stroke } from './build';
import { bubble, glint, heart } from './figures';
import { resize } from './resize';

const FRAMES = 225;
const [WIDTH, HEIGHT] = [390, 844];
/** The frame in which the weaver and the cowherd meet. */
const MEETING_FRAME = 120;

/** The night sky. Wider than the screen, to cover windows with other proportions. */
const sky = layer({
  at: [0, 0],
  opacity: [
    [0, 0],
    [14, 100],
  ],
  shapes: [
    path(
      `M-200 0H${WIDTH + 200}V${HEIGHT}H-200z`,
      linearGradient([0, 0], [0, HEIGHT], ['#2A2459', '#54408F', '#A765A8', '#F39AB0', '#FFCDA6']),
    ),
  ],
});

/**
 * The stars and then the birds draw from this one sequence, so adding or reordering a call in the
 * stars also changes where the birds come from.
 */
const random = createRandom(20260819);

/**
 * With a delay of at most 70, the last twinkle peaks by frame 190, which keeps the keyframes in
 * order before the closing one. A star starts and ends equally dim.
 */
const stars = Array.from({ length: 34 }, (_, at) => {
  const [x, delay, low] = [random(-20, 410), random(0, 70), random(20, 45)];
  // Place every second star in the Milky Way, which crosses the sky. In the legend of the Qixi
  // festival, the Milky Way separates two lovers, a weaver and a cowherd.
  const y = at % 2 ? random(20, 440) : 90 + (x / WIDTH) * 190 + random(-36, 36);
  const size = random(3, 7);
  return layer({
    at: [x, y],
    opacity: [
      [0, low],
      [delay + 30, 100],
      [delay + 75, low],
      [delay + 120, 100],
      [FRAMES, low],
    ],
    shapes:
      at % 5 === 0 ? glint(size * 3, '#FFF3CF') : [round([0, 0], [size, size], fill('#FFFFFF'))],
  });
});

/**
 * Six faint shapes of shrinking height share one centre, so they add up towards the middle and
 * leave the edges soft.
 */
const river = layer({
  at: [195, 190],
  rotation: 26,
  opacity: [
    [0, 60],
    [110, 100],
    [FRAMES, 60],
  ],
  shapes: [
    ...[170, 140, 112, 86, 62, 40].map((height) =>
      round([0, 0], [760 + height, height], fill('#E4DAFF', 5)),
    ),
  ],
});

const moon = layer({
  at: [306, 118],
  shapes: [
    round([0, 0], [128, 128], fill('#FFE9B8', 12)),
    round([0, 0], [94, 94], fill('#FFE9B8', 18)),
    round([0, 0], [66, 66], linearGradient([-20, -30], [20, 30], ['#FFFBEA', '#FFDC97'])),
  ],
});

/**
 * The cloud drifts sideways at an even pace for the whole animation. A negative drift moves it
 * left, for example from 330 to 308.
 */
const cloud = (x: number, y: number, size: number, drift: number, opacity: number) =>
  layer({
    at: [
      [0, [x, y]],
      [FRAMES, [x + drift, y]],
    ],
    opacity,
    ease: 'even',
    shapes: resize(
      [
        path(
          'M-96 30C-128 30-130-8-98-12C-98-48-52-58-34-32C-18-64 40-58 44-22C74-36 106-14 98 6C120 10 116 30 96 30z',
          fill('#FFFFFF'),
        ),
      ],
      [0, 0],
      size,
    ),
  });

/** Returns the y coordinate of the bridge, an arch whose top is in the middle. */
const getBridgeHeight = (x: number) => 610 + ((x - 195) / 195) ** 2 * 74;

/** A magpie that flies to the right. */
const magpie = resize(
  [
    path('M-18 2C-34-2-50-10-58-18C-60-10-50 4-20 12z', fill('#3B3470')),
    round([0, 0], [50, 36], linearGradient([0, -18], [0, 18], ['#453C80', '#2B2550'])),
    round([4, 9], [36, 18], fill('#FFFFFF')),
    round([20, -12], [26, 24], fill('#2F2959')),
    path('M31-15L42-10L31-7z', fill('#FFC46B')),
    round([24, -15], [5, 5], fill('#FFFFFF')),
    path('M10-8C-2-18-24-14-32 2C-20 8 2 6 10-8z', fill('#6E63B8')),
  ],
  [0, 0],
  0.9,
);

/**
 * Places a bird every 40 units from x = -5 to 395, so the sixth sits on the top of the arch at
 * (195, 610). Those after it come from the right and are mirrored, because the drawing faces
 * right.
 */
const birds = Array.from({ length: 11 }, (_, at) => {
  const x = -5 + at * 40;
  const y = getBridgeHeight(x);
  const isTurned = at > 5;
  // The middle bird sets off at frame 8 and the outermost ones at frame 38, so the bridge grows
  // from the centre outwards.
  const delay = 8 + Math.abs(at - 5) * 6;
  const from: [number, number] = [x + (isTurned ? 170 : -170), y - 190 - random(0, 90)];
  return layer({
    at: [
      [delay, from],
      [delay + 32, [x, y]],
      [delay + 62, [x, y + 4]],
      [delay + 92, [x, y]],
      [delay + 122, [x, y + 4]],
      [FRAMES, [x, y]],
    ],
    opacity: [
      [delay, 0],
      [delay + 8, 100],
    ],
    size: isTurned ? [-100, 100] : 100,
    shapes: magpie,
  });
});

/** Moves a figure across the bridge in small hops. */
function walk(from: number, to: number, shapes: LottieGroup[]) {
  const start = 46;
  const steps = 6;
  // A step takes two intervals, up and down, so one interval lasts (120 - 46) / 12, or about 6.2
  // frames.
  const length = (MEETING_FRAME - start) / steps / 2;
  // Odd keyframes are the tops of the hops, 14 units higher, and even ones touch down. There are
  // 13 keyframes, so the last one is a landing, exactly at the meeting frame.
  const hops = Array.from({ length: steps * 2 + 1 }, (_, at): [number, number[]] => {
    const x = from + ((to - from) * at) / (steps * 2);
    return [
      start + at * length,
      [Math.round(x), Math.round(getBridgeHeight(x) - 66 - (at % 2) * 14)],
    ];
  });
  const rest = getBridgeHeight(to) - 66;
  // The figure on the left tilts clockwise and the one on the right anticlockwise, so they lean
  // towards each other.
  const lean = to < 195 ? 7 : -7;
  return layer({
    at: [...hops, [160, [to, rest - 5]], [192, [to, rest]], [FRAMES, [to, rest - 4]]],
    rotation: [
      [MEETING_FRAME, 0],
      [MEETING_FRAME + 14, lean],
      [FRAMES, lean],
    ],
    shapes,
  });
}

/** The weaver's hair: two buns with ribbons. */
const buns = [
  ...[350, 674].flatMap((x) => [
    round([x, 268], [132, 132], fill('#4B335E')),
    round([x, 316], [96, 30], fill('#FF7FA9')),
  ]),
  path(
    'M300 360C350 246 440 238 512 238C584 238 674 246 724 360C640 318 384 318 300 360z',
    fill('#4B335E'),
  ),
];
const hat = [
  path(
    'M250 330C330 300 380 170 512 160C644 170 694 300 774 330C680 366 344 366 250 330z',
    linearGradient([512, 160], [512, 360], ['#FFE3A1', '#E7AA55']),
  ),
  path('M352 282C430 310 594 310 672 282', stroke('#E5667F', 24)),
];

/**
 * Each row holds x, y, width and delay. The first heart rises straight up because the sign of
 * index 0 is 0; the others alternate between left and right.
 */
const hearts = [
  [195, 500, 46, 0],
  [158, 520, 24, 12],
  [236, 516, 28, 20],
  [180, 512, 20, 34],
  [216, 508, 22, 46],
].map(([x = 0, y = 0, width = 0, delay = 0], at) => {
  // Size 0 hides a heart until this frame. With a delay of 46 it starts at 174 and would end at
  // 234, so the end is limited to frame 225. The fade's start is limited to one frame less, which
  // keeps the two keyframes apart.
  const start = MEETING_FRAME + 8 + delay;
  return layer({
    at: [
      [start, [x, y]],
      [Math.min(FRAMES, start + 60), [x + (at % 2 ? -26 : 22) * Math.sign(at), y - 130]],
    ],
    size: [
      [start, 0],
      [start + 12, 120],
      [start + 20, 100],
    ],
    opacity: [
      [start, 100],
      [Math.min(FRAMES - 1, start + 44), 100],
      [Math.min(FRAMES, start + 60), 0],
    ],
    shapes: heart(width, at % 2 ? '#FFB3CB' : '#FF6F9E'),
  });
});

/**
 * The walkers stop at 146 and 244, both 49 units from the middle of the arch, so they stand at the
 * same height.
 */
export const qixiFestival = animation({
  name: 'Qixi festival',
  size: [WIDTH, HEIGHT],
  frames: FRAMES,
  layers: [
    sky,
    river,
    ...stars,
    moon,
    cloud(60, 720, 1.5, 26, 34),
    cloud(330, 742, 1.8, -22, 30),
    cloud(190, 806, 2.4, 12, 46),
    walk(-60, 146, bubble({ width: 104, clothes: hat })),
    walk(
      450,
      244,
      bubble({ width: 104, isTurned: true, colors: ['#FFE1EA', '#FFBBD0'], clothes: buns }),
    ),
    ...birds,
    ...hearts,
  ],
});
