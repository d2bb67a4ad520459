/*
 * Builds a short greeting of 63 frames in which lanterns drop in on strings, blossoms pop open,
 * petals fall and the mascot bounces in wearing a cap. The helpers turn a position, a size and a
 * delay into a layer, and the delays stagger the entrances. Drawings are centred on the point
 * around which they should turn: a lantern on the end of its string, a blossom on its middle. The
 * falling petals reuse the outline from which the blossoms are made.
 */
import type { LottieGroup } from '../../../src/chat/easter-eggs/player/lottie';
import { animation, createRandom, fill, layer, linearGradient, path, round, stroke } from './build';
import { bubble, glint } from './figures';
import { resize } from './resize';

/**
 * Delays have to leave room before this last frame. A lantern's final swing comes 40 frames after
 * its delay, so that delay must stay below 23.
 */
const FRAMES = 63;
const GOLD = ['#FFE7A0', '#F2AE3C'];

/** A lantern. The origin is the point where its string is held. */
const lantern = (size: number): LottieGroup[] =>
  resize(
    [
      path('M0-260V62', stroke('#E9A93B', 3)),
      path('M0 160V186M-9 188V236M0 188V246M9 188V236', stroke('#E5484B', 5)),
      round([0, 187], [20, 16], linearGradient([0, 180], [0, 196], GOLD)),
      round(
        [0, 112],
        [132, 100],
        linearGradient([-40, 62], [30, 162], ['#FF8A6E', '#F2504B', '#CF2F3C']),
      ),
      path(
        'M-22 64C-46 90-46 134-22 160M22 64C46 90 46 134 22 160M0 62V162',
        stroke('#FFC46B', 2.5, 70),
      ),
      path(
        'M-27 56H27C31 56 31 68 27 68H-27C-31 68-31 56-27 56zM-27 156H27C31 156 31 168 27 168H-27C-31 168-31 156-27 156z',
        linearGradient([0, 56], [0, 168], GOLD),
      ),
      path('M-42 92C-38 80-32 74-26 70', stroke('#FFFFFF', 6, 45)),
    ],
    [0, 0],
    size,
  );

/**
 * The petal points up from the origin, with its base at y = -4, so turning it around the origin
 * arranges copies into a flower. Its y values are all negative, and the pattern that rotates the
 * blossom's petals finds each pair by that minus sign.
 */
const PETAL = 'M0-4C-13-10-15-26-7-33C-4-36-2-34 0-31C2-34 4-36 7-33C15-26 13-10 0-4z';

/** A plum blossom seen from the front. */
const blossom = (size: number): LottieGroup[] => {
  const petals = Array.from({ length: 5 }, (_, at) => {
    const angle = (at * 72 * Math.PI) / 180;
    const [sin, cos] = [Math.sin(angle), Math.cos(angle)];
    return path(
      PETAL.replace(/(-?\d+)(-\d+|\s?\d+)/g, (_match, x: string, y: string) => {
        // Rotates one point around the origin. For the second petal, at 72 degrees, (0, -4)
        // becomes (3.80, -1.24), so the petals follow each other clockwise.
        const [px, py] = [Number(x), Number(y)];
        return `${(px * cos - py * sin).toFixed(2)} ${(px * sin + py * cos).toFixed(2)} `;
      }),
      fill(at % 2 ? '#FFB3CB' : '#FF9DBB'),
    );
  });
  return resize(
    [...petals, round([0, 0], [13, 13], fill('#FFD977')), round([0, 0], [6, 6], fill('#F2A23C'))],
    [0, 0],
    size,
  );
};

/**
 * Centred near the middle of the petal instead of its base, so that it tumbles in place while it
 * falls.
 */
const petal = (size: number) => resize([path(PETAL, fill('#FF9DBB', 90))], [0, -18], size);

/** Creates a lantern that is lowered on its string and then swings. */
const createLanternLayer = (x: number, y: number, size: number, delay: number) =>
  layer({
    at: [
      [delay, [x, y - 330]],
      [delay + 16, [x, y + 14]],
      [delay + 23, [x, y]],
      [FRAMES, [x, y]],
    ],
    rotation: [
      [delay, -7],
      [delay + 16, 6],
      [delay + 28, -4],
      [delay + 40, 3],
      [FRAMES, 0],
    ],
    shapes: lantern(size),
  });

/**
 * The blossom untwists while it grows past its full size to 118, settles at 100, and then keeps
 * turning slowly until the last frame.
 */
const createBlossomLayer = (x: number, y: number, size: number, delay: number) =>
  layer({
    at: [x, y],
    rotation: [
      [delay, -70],
      [delay + 14, 0],
      [FRAMES, 16],
    ],
    size: [
      [delay, 0],
      [delay + 10, 118],
      [delay + 15, 100],
    ],
    shapes: blossom(size),
  });

const random = createRandom(7);

/**
 * The petals are split in the list of layers: eight come before the lanterns and eight after the
 * mascot, so that they don't all lie at the same depth.
 */
const falling = Array.from({ length: 16 }, () => {
  const [x, y, drift] = [random(0, 380), random(-60, 360), random(-50, 50)];
  return layer({
    at: [
      [0, [x, y]],
      [FRAMES, [x + drift, y + random(180, 320)]],
    ],
    rotation: [
      [0, random(0, 180)],
      [FRAMES, random(200, 420)],
    ],
    opacity: [
      [0, 0],
      [8, 100],
      [52, 100],
      [FRAMES, 0],
    ],
    ease: 'even',
    shapes: petal(random(0.45, 0.9)),
  });
});

/**
 * Each row holds x, y, size and delay. A glint flashes twice, and the second flash peaks 28 frames
 * after the delay, so the largest delay of 32 ends at frame 60, just within the animation.
 */
const twinkles = [
  [60, 330, 26, 20],
  [334, 300, 32, 26],
  [196, 262, 20, 32],
  [300, 520, 22, 30],
  [84, 500, 18, 24],
].map(([x = 0, y = 0, size = 0, delay = 0]) =>
  layer({
    at: [x, y],
    size: [
      [delay, 0],
      [delay + 8, 100],
      [delay + 18, 0],
      [delay + 28, 90],
    ],
    shapes: glint(size, '#FFD977'),
  }),
);

/**
 * Drawn in the mascot's own coordinates and resized with it. At a width of 168, the top of the cap
 * at (512, 150) lands at (0, -100.74).
 */
const cap = [
  path(
    'M330 300C360 190 440 150 512 150C584 150 664 190 694 300C640 262 384 262 330 300z',
    linearGradient([512, 150], [512, 300], ['#FF6B5E', '#D8343F']),
  ),
  path('M326 304C384 262 640 262 698 304', stroke('#FFD36B', 26)),
  round([512, 146], [54, 54], fill('#FFD36B')),
];

/**
 * The mascot's size and position share keyframes: it is squashed to 104 by 96 when it is lowest,
 * at frames 27 and 45, and stretched at the top of the bounce, at frame 36. Change both lists
 * together.
 */
export const springFestival = animation({
  name: 'spring festival',
  size: [390, 644],
  frames: FRAMES,
  layers: [
    ...falling.slice(0, 8),
    createLanternLayer(64, 56, 0.74, 4),
    createLanternLayer(328, 36, 0.8, 7),
    createLanternLayer(196, 16, 1.04, 0),
    createBlossomLayer(58, 470, 1.1, 14),
    createBlossomLayer(330, 462, 1.25, 18),
    createBlossomLayer(116, 566, 0.8, 22),
    createBlossomLayer(286, 572, 0.9, 20),
    layer({
      at: [
        [27, [195, 446]],
        [36, [195, 424]],
        [45, [195, 446]],
        [54, [195, 430]],
        [FRAMES, [195, 440]],
      ],
      size: [
        [7, [0, 0]],
        [18, [112, 112]],
        [27, [104, 96]],
        [36, [98, 102]],
        [45, [104, 96]],
        [54, [100, 100]],
      ],
      shapes: bubble({ width: 168, clothes: cap }),
    }),
    ...falling.slice(8),
    ...twinkles,
  ],
});
