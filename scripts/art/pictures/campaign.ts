/*
 * Builds the SVG markup for a campaign's card, progress track and reward bubbles, and pairs it
 * with file paths and sizes. The drawings are plain strings joined in painting order, so a later
 * piece lies on top of an earlier one. The bubbles come from two functions that take a colour
 * pair, while the card and the tracks are constants. A gradient and the shape that refers to its
 * id travel in the same string, which is why both bubble functions can use the id `bubble`.
 */
import { picture } from '../picture';
import { cloud, embedSvg, linearGradient, radialGradient, sparkle } from '../shapes';

/**
 * The group moves its origin to (30, 112), so the numbers inside are relative to the hare and not
 * to the card. The mooncake comes last because it overlaps the body: its box starts at x = 52,
 * while the white circle there reaches 52 + 5 = 57.
 */
const hare = `<g transform="translate(30 112)">
  <ellipse cx="34" cy="50" rx="42" ry="5" fill="#B9722E" opacity=".18"/>
  <path d="M17 22C10 8 11-6 17-6C23-6 25 8 23 22ZM29 22C29 8 33-5 39-4C45-3 42 11 35 24Z" fill="#fff"/>
  <path d="M17 16C14 8 14.5 0 17 0C20 0 20.5 8 20 16ZM32 17C32.5 8 35 1 38 1.5C40.5 2 39 10 35 17Z" fill="#FFC7DB"/>
  <g fill="#fff"><ellipse cx="32" cy="41" rx="23" ry="14"/><circle cx="52" cy="38" r="5"/><circle cx="26" cy="29" r="16"/></g>
  <g stroke="#8B5F50" stroke-linecap="round"><path d="M17 28Q19.5 30.5 22 28M29 28Q31.5 30.5 34 28" stroke-width="1.7"/><path d="M24 32.5Q25.5 34 27 32.5" stroke-width="1.4"/></g>
  <g fill="#FFB0CA"><circle cx="16.5" cy="33" r="2.6"/><circle cx="35" cy="33" r="2.6"/></g>
  ${embedSvg('gifts/mooncake', 52, 14, 42)}
</g>`;

/**
 * The two circles share a centre, so the wider, fainter one becomes a halo around the moon. The
 * moon reaches y = 120 + 52 = 172 and the card ends at 166, so its lowest part is cut off. Clouds
 * follow the moon to drift in front of it, and the hare stays last to remain in the foreground.
 */
const card =
  '<linearGradient id="evening" x1="0" y1="0" x2="1" y2="1"><stop stop-color="#FFF3D6"/><stop offset=".55" stop-color="#FFE2B4"/><stop offset="1" stop-color="#FFCFA6"/></linearGradient>' +
  radialGradient('moon', ['#FFFDF3', '#FFF0C2']) +
  `<rect width="358" height="166" fill="url(#evening)"/>
  <circle cx="196" cy="120" r="74" fill="#fff" opacity=".2"/><circle cx="196" cy="120" r="52" fill="url(#moon)" opacity=".85"/>` +
  cloud(140, 128, 1.1, 0.75) +
  cloud(206, 140, 0.9, 0.7) +
  cloud(-14, 138, 1.3, 0.6) +
  cloud(296, 96, 1, 0.35) +
  sparkle(232, 26, 5) +
  sparkle(20, 64, 4) +
  hare;

/**
 * The radius of 5 is half the height, which makes the ends half circles. The thin translucent
 * strip shades the top edge, so the track looks hollow.
 */
const track =
  '<rect width="284" height="10" rx="5" fill="#FFF8E8"/><rect width="284" height="4" rx="2" fill="#D79A55" opacity=".16"/>';

/**
 * The highlight runs from 6 to 278 and its round caps add 1 on both sides. It therefore spans 5 to
 * 279, exactly the straight part between the rounded ends.
 */
const filledTrack =
  linearGradient('filled', ['#FFD884', '#F9A94A'], [1, 0]) +
  '<rect width="284" height="10" rx="5" fill="url(#filled)"/><path d="M6 3H278" stroke="#fff" stroke-opacity=".6" stroke-width="2" stroke-linecap="round"/>';

/**
 * Both bubble sizes take these same two pairs, so a change here keeps the small and the large
 * bubble alike.
 */
const waiting = ['#FFFFFF', '#FFF9EC'];
const claimed = ['#FFF8E8', '#FFF1D8'];

/**
 * The body is 29 high and the tail hangs from its middle, x = 26. The rounded tip ends near y =
 * 34.6, inside the picture's height of 36.
 */
const drawSmall = (colors: string[]): string =>
  linearGradient('bubble', colors) +
  '<path d="M12 0H40A12 12 0 0 1 52 12V17A12 12 0 0 1 40 29H30.5L27.5 33.6Q26 35.6 24.5 33.6L21.5 29H12A12 12 0 0 1 0 17V12A12 12 0 0 1 12 0Z" fill="url(#bubble)"/>';

/**
 * Draws the large speech bubble for a reward. The app stretches only the middle, and keeps 52
 * points on the left and 72 points with the tail on the right.
 */
const drawLarge = (colors: string[]): string =>
  linearGradient('bubble', colors) +
  '<path d="M48 0H189A48 48 0 0 1 237 48V102A48 48 0 0 1 189 150H48A48 48 0 0 1 0 102V48A48 48 0 0 1 48 0ZM172 140H212L178 174Q169 182 168 170Z" fill="url(#bubble)"/>';

const at = (name: string) => `economy/campaign/mid-autumn-${name}.png`;

/**
 * The sizes repeat numbers inside the drawings, such as the card's 358 by 166 rectangle, so change
 * both together. The two states of a bubble share a size, and so do the two tracks, which lets one
 * replace the other without moving the layout.
 */
export const campaignPictures = [
  picture(at('card-bg'), [358, 166], card),
  picture(at('track'), [284, 10], track),
  picture(at('track-filled'), [284, 10], filledTrack),
  picture(at('bubble-small'), [52, 36], drawSmall(waiting)),
  picture(at('bubble-small-claimed'), [52, 36], drawSmall(claimed)),
  picture(at('bubble-large'), [237, 180], drawLarge(waiting)),
  picture(at('bubble-large-claimed'), [237, 180], drawLarge(claimed)),
];
