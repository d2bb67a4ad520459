/*
 * Draws the pictures of the daily check-in: a coin, a star, a heart with separate hands, two
 * friends and the frame in both colour schemes. Several drawings refer to shared gradients by id,
 * such as `ball` and `ballGold`, and therefore start with the `gradients` string that defines
 * them. The star is a complete drawing of its own, so the list at the end can use it both at its
 * own size and enlarged inside a group.
 */
import { inBothSchemes, picture } from '../picture';
import { embedSvg, gradients, heart, linearGradient, sparkle } from '../shapes';

/**
 * The face mirrors around x = 27, the middle of the 54 wide picture: the eyes are 5 away from it
 * and the cheeks 8.5. Move these in pairs, or the face looks crooked.
 */
const star =
  gradients +
  `<path d="M27 9C29 9 30 10.5 31 12.5L34.5 20C35 21 36 21.7 37 21.9L45.5 23C49.5 23.6 50.5 27 48 29.6L41.7 35.8C41 36.5 40.7 37.5 40.9 38.5L42.4 47C43 50.7 40 52.7 37 51.2L29 47C28 46.5 26 46.5 25 47L17 51.2C14 52.7 11 50.7 11.6 47L13.1 38.5C13.3 37.5 13 36.5 12.3 35.8L6 29.6C3.5 27 4.5 23.6 8.5 23L17 21.9C18 21.7 19 21 19.5 20L23 12.5C24 10.5 25 9 27 9Z" fill="url(#ballGold)"/>
  <path d="M12 27.5C15 26.5 18 26.5 20 25" stroke="#fff" stroke-width="2.6" stroke-linecap="round"/>
  <g fill="#A8622C"><circle cx="22" cy="32.5" r="1.9"/><circle cx="32" cy="32.5" r="1.9"/></g>
  <path d="M24.5 36.5Q27 38.8 29.5 36.5" stroke="#A8622C" stroke-width="1.7" stroke-linecap="round"/>
  <g fill="#FF8F8F" opacity=".6"><circle cx="18.5" cy="36" r="2.2"/><circle cx="35.5" cy="36" r="2.2"/></g>`;

/**
 * A smiling heart that looks over the left end of the heading. Its hands are a separate image,
 * because they hold the frame below the heading.
 */
const smilingHeart =
  gradients +
  '<g transform="translate(2 -1.2) scale(.93)">' +
  heart(30, 26, 56, 'fill="url(#ball)"') +
  '<path d="M9 19Q9 10 17 8" stroke="#fff" stroke-width="3.6" stroke-linecap="round"/>' +
  '<path d="M18 21V23.5M33 21V23.5M22.5 27.5Q25.5 30.5 28.5 27.5" stroke="#A82B58" stroke-width="2.4" stroke-linecap="round"/></g>';

/**
 * In each pair the shadow comes first and sits 1.5 lower, so just a thin edge of it shows below
 * the hand. `join('')` matters, because adding the array to a string directly would put a comma
 * between the hands.
 */
const hands =
  gradients +
  [14, 41]
    .map(
      (x) =>
        `<ellipse cx="${x}" cy="10.5" rx="7.5" ry="6.5" fill="#C73A6D" opacity=".25"/><ellipse cx="${x}" cy="9" rx="7.5" ry="6.5" fill="url(#ball)"/>`,
    )
    .join('');

/**
 * `fill` is the id of a gradient and not a colour, so the caller has to include `gradients`.
 * `leftEye` is a piece of path data placed before the right eye and the mouth, and it must start
 * with its own `M` command. The body is drawn around the origin, so `x` and `y` set its centre: at
 * x = 80 it spans roughly 51 to 109. The outline is a copy of `speech` in chat.ts, and a change to
 * one does not reach the other.
 */
const drawFriend = (x: number, y: number, turn: number, fill: string, leftEye: string): string =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) scale(1.06)">
    <path d="M0-22C16-22 27-13 27 0C27 13 16 22 0 22C-5 22-9 21-13 19.5L-22 24Q-25 25-24 22L-21 14C-25 10-27 5-27 0C-27-13-16-22 0-22Z" fill="url(#${fill})"/>
    <path d="M-17-9Q-12-15-4-16" stroke="#fff" stroke-opacity=".8" stroke-width="3.4" stroke-linecap="round"/>
    <g transform="translate(0 -5)"><path d="${leftEye}M8-2V0M-4 6Q0 10 4 6" stroke="#C73A6D" stroke-width="2.6" stroke-linecap="round"/>
    <g fill="#FF6F9E" opacity=".45"><circle cx="-14" cy="5" r="3.4"/><circle cx="14" cy="5" r="3.4"/></g></g>
  </g>`;

/**
 * The first friend winks, because its left eye is an arc, while the second has a short line like
 * the right eye. The coin follows both so that it lies in front, and its centre, 43 + 11 = 54, is
 * halfway between 28 and 80.
 */
const friends =
  gradients +
  drawFriend(28, 40, -7, 'ballPale', 'M-11-1Q-8-4-5-1') +
  drawFriend(80, 41, 7, 'ball', 'M-8-2V0') +
  embedSvg('coin', 43, 0, 22) +
  sparkle(9, 12, 5, '#FDCC5B') +
  sparkle(108, 14, 4, '#FF9CBE');

/** The frame around the seven days of the daily check-in. The app rounds the frame's corners. */
const frames = inBothSchemes(
  'economy/check-in/check-in-frame',
  {
    light: { colors: ['#FFC9DB', '#FFEAF1'], pattern: 0.35 },
    dark: { colors: ['#5D414D', '#3B2B32'], pattern: 0.05 },
  },
  (file, { colors, pattern }) =>
    picture(
      file,
      [358, 150],
      linearGradient('frame', colors) +
        `<rect width="358" height="150" fill="url(#frame)"/><g fill="#fff" opacity="${pattern}"><circle cx="330" cy="8" r="62"/><circle cx="330" cy="8" r="38"/></g>` +
        heart(34, 132, 60, `fill="#fff" opacity="${pattern}"`),
    ),
);

/**
 * The large star is centred by its offset: 54 × 2.143 is about 115.7, which leaves 17.3 of the 133
 * points, or 8.6 on the left. A new scale needs a new offset.
 */
export const checkInPictures = [
  picture('economy/check-in/check-in-coin.png', [26, 26], embedSvg('coin', 0, 0, 26)),
  picture('economy/check-in/166-star.png', [54, 66], star),
  picture('economy/check-in/heart-bg.png', [60, 48], smilingHeart),
  picture('economy/check-in/heart-hand.png', [64, 28], hands),
  picture(
    'economy/check-in/check-star.png',
    [133, 120],
    `<g transform="translate(8.6 -4.3) scale(2.143)">${star}</g>`,
  ),
  picture('economy/check-in/invite-friends.png', [116, 72], friends),
  ...frames,
];
