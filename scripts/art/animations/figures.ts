import type { LottieGroup } from '../../../src/chat/easter-eggs/player/lottie';
import { fill, linearGradient, path, round, stroke } from './build';
import { resize } from './resize';

const OUTLINE_COLOR = '#A2405F';
const BODY =
  'M512 250C354 250 226 359 226 493c0 77 42 146 108 186l-22 94c-3 15 13 26 26 18l100-62c24 5 48 8 74 8 158 0 286-110 286-244S670 250 512 250z';
const TURNED_BODY =
  'M512 250C670 250 798 359 798 493c0 77-42 146-108 186l22 94c3 15-13 26-26 18l-100-62c-24 5-48 8-74 8-158 0-286-110-286-244S354 250 512 250z';

interface Bubble {
  width: number;
  colors?: [string, string];
  /** Whether the tail of the speech bubble is on the right. */
  isTurned?: boolean;
  /**
   * Clothes for the app's mascot, which is a speech bubble. Draw the clothes for a mascot that is
   * 572 wide and has its centre at (512, 493), because both are resized together.
   */
  clothes?: LottieGroup[];
}

/** The app's mascot, a smiling speech bubble. */
export const bubble = ({
  width,
  colors = ['#FFFFFF', '#FFE3EC'],
  isTurned,
  clothes = [],
}: Bubble): LottieGroup[] =>
  resize(
    [
      path(isTurned ? TURNED_BODY : BODY, linearGradient([500, 250], [540, 790], colors)),
      ...[352, 672].map((x) => round([x, 568], [84, 54], fill('#FF9CBE', 50))),
      path(
        'M378 508C406 475 434 475 462 508M562 508C590 475 618 475 646 508',
        stroke(OUTLINE_COLOR, 26),
      ),
      path('M456 572C493 608 531 608 568 572', stroke(OUTLINE_COLOR, 26)),
      ...clothes,
    ],
    [512, 493],
    width / 572,
  );

export const heart = (width: number, color: string): LottieGroup[] =>
  resize(
    [
      path(
        'M0 42C-30 20-50 2-50-18C-50-34-38-44-25-44C-14-44-5-38 0-28C5-38 14-44 25-44C38-44 50-34 50-18C50 2 30 20 0 42z',
        fill(color),
      ),
    ],
    [0, 0],
    width / 100,
  );

export const glint = (size: number, color: string): LottieGroup[] =>
  resize(
    [path('M0-50C5-17 17-5 50 0C17 5 5 17 0 50C-5 17-17 5-50 0C-17-5-5-17 0-50z', fill(color))],
    [0, 0],
    size / 100,
  );
