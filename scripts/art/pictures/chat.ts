/*
 * Draws the backgrounds and the small button used around chats, announcements and conversation
 * topics. Constants hold the markup, and the list at the end turns it into pictures with a path
 * and a size. The announcement header is drawn once per colour scheme from a table of colours,
 * which gives a list of pictures instead of one. The topic background and the topic card share one
 * speech bubble outline and vary it through transforms.
 */
import { inBothSchemes, picture, withDithering } from '../picture';
import { linearGradient, petal, radialGradient, sparkle } from '../shapes';

/**
 * Keep this a bare colour. The glow appends an offset and an opacity to it, as in `#FFF1C9 0%
 * .55`, and the moon and the stars use it as it is.
 */
const cream = '#FFF1C9';

/**
 * An evening sky, the background for a message that a role has recalled (taken back). The stars and
 * the moon are near the edges, away from the text.
 */
const recallBackground =
  linearGradient('dusk', ['#4E4784', '#7F5F9E 42%', '#D489AE 74%', '#FFC2B8']) +
  linearGradient('far', ['#fff 0% .16', '#fff 100% 0']) +
  radialGradient('glow', [`${cream} 0% .55`, `${cream} 100% 0`]) +
  `<rect width="361" height="358" fill="url(#dusk)"/>
  <circle cx="335" cy="100" r="46" fill="url(#glow)"/>
  <path transform="translate(332 100) scale(.68) translate(-288 -92)" d="M293 68a25 25 0 1 0 13 38 21 21 0 0 1-13-38z" fill="${cream}"/>` +
  sparkle(24, 31, 7, cream) +
  sparkle(262, 20, 5, cream, 0.8) +
  sparkle(343, 140, 4, cream, 0.8) +
  sparkle(30, 122, 5, cream, 0.7) +
  sparkle(18, 70, 3.5, cream, 0.7) +
  sparkle(200, 16, 3.5, cream, 0.6) +
  `<g transform="translate(0 -40)">
    <path d="M-10 250c10-18 36-20 48-6 8-20 44-22 54 0 16-8 34 0 36 14 20-4 36 6 38 20v20H-10z" fill="url(#far)"/>
    <path d="M371 226c-12-14-34-12-42 2-10-14-38-12-44 6-16-4-30 6-32 20v20h118z" fill="url(#far)"/>
    <path d="M-10 330c18-22 50-22 64-4 12-26 62-28 76-2 18-12 44-4 50 14 14-18 50-20 64 0 16-22 58-22 72 0 14-12 36-12 55 2v70H-10z" fill="#fff" opacity=".2"/>
    <path d="M-10 366c16-16 46-16 58-2 16-20 58-20 72 0 16-12 42-10 52 4 16-16 56-18 72 0 14-14 46-14 58 0 16-14 44-12 69 0v42H-10z" fill="#fff" opacity=".32"/>
  </g>`;

/**
 * The disc fills the 28 by 28 picture. The cross runs from 9.8 to 18.2, which is 4.2 to both sides
 * of the centre at 14. Only the disc is translucent, so the cross stays solid white over whatever
 * lies behind the button.
 */
const close =
  '<circle cx="14" cy="14" r="14" fill="#fff" fill-opacity=".28"/><path d="m9.8 9.8 8.4 8.4M18.2 9.8l-8.4 8.4" stroke="#fff" stroke-width="2" stroke-linecap="round"/>';

/**
 * The decorative background at the top of an announcement's page, for the light and the dark colour
 * scheme.
 */
const officialHeaders = inBothSchemes(
  'images/official-header',
  {
    light: { from: '#CFE9FF', to: '#D9CCFF', circles: 0.24, veil: '#fff' },
    dark: { from: '#2E4766', to: '#40356B', circles: 0.06, veil: '#171717' },
  },
  (file, { from, to, circles, veil }) =>
    picture(
      file,
      [392, 294],
      `<linearGradient id="sky" x1="0" y1="0" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>
      <rect width="392" height="294" fill="url(#sky)"/>
      <g fill="#fff" opacity="${circles}"><circle cx="40" cy="250" r="70"/><circle cx="350" cy="60" r="90"/><circle cx="210" cy="20" r="34"/></g>
      <rect width="392" height="294" fill="${veil}" opacity=".3"/>`,
    ),
);

/**
 * The outline is centred on the origin, 27 to the left and right, with the tail at the bottom
 * left. That lets `translate` place the centre of a bubble, while `rotate` and `scale` act around
 * it. SVG applies the rightmost transform first, so a bubble is scaled, then turned, then moved:
 * at `scale(1.9)` its half width becomes about 51. A negative horizontal scale such as `scale(-1.3
 * 1.3)` mirrors the bubble and puts the tail on the right.
 */
const speech =
  'M0-22C16-22 27-13 27 0C27 13 16 22 0 22C-5 22-9 21-13 19.5L-22 24Q-25 25-24 22L-21 14C-25 10-27 5-27 0C-27-13-16-22 0-22Z';

/** The background for conversation topics, with empty speech bubbles. */
const topicBackground =
  linearGradient('morning', ['#FFDDE8', '#FFF0F4 34%', '#FFF6F4 68%', '#FFE6ED']) +
  radialGradient('haze', ['#fff 0% .7', '#fff 100% 0']) +
  `<rect width="390" height="844" fill="url(#morning)"/>
  <circle cx="330" cy="90" r="190" fill="url(#haze)"/><circle cx="30" cy="560" r="210" fill="url(#haze)"/>
  <g fill="#fff">
    <path transform="translate(338 128) rotate(8) scale(1.9)" d="${speech}" opacity=".5"/>
    <path transform="translate(34 212) rotate(-8) scale(-1.3 1.3)" d="${speech}" opacity=".42"/>
    <path transform="translate(350 704) rotate(6) scale(1.5)" d="${speech}" opacity=".5"/>
    <path transform="translate(48 770) rotate(-6) scale(-1 1)" d="${speech}" opacity=".5"/>
  </g>` +
  petal(92, 92, -32, 0.7, '#FFB4CD', 0.6) +
  petal(286, 44, 24, 0.45, '#FFB4CD', 0.6) +
  petal(366, 420, 68, 0.62, '#FFB4CD', 0.45) +
  petal(22, 452, 18, 0.7, '#FFB4CD', 0.45) +
  petal(232, 806, -46, 0.6, '#FFB4CD', 0.5);

/**
 * Both bubbles run past the picture on purpose of their position and are cropped there. The white
 * one is about 27 × 2.4 = 65 wide on either side of x = 322, so it passes the right edge at 358,
 * and the pink one crosses the top left corner. The middle of the card stays free of shapes.
 */
const topicCard =
  '<linearGradient id="card" x1="0" y1="0" x2="1" y2="1"><stop stop-color="#FFFFFF"/><stop offset=".6" stop-color="#FFF3F7"/><stop offset="1" stop-color="#FFD6E3"/></linearGradient>' +
  `<rect width="358" height="150" fill="url(#card)"/>
  <path transform="translate(322 128) rotate(-8) scale(2.4)" d="${speech}" fill="#fff" opacity=".42"/>
  <path transform="translate(26 18) rotate(8) scale(-1.5 1.5)" d="${speech}" fill="#FFC7DB" opacity=".22"/>` +
  petal(330, 24, 24, 0.5, '#FFB4CD', 0.6) +
  petal(34, 128, -40, 0.42, '#FFB4CD', 0.5);

/**
 * The large, slow gradients go through `withDithering`, because smooth colour changes over a wide
 * area tend to show bands. The close button and the small card skip it. `map` also hands the index
 * to its callback, so a second parameter added to `withDithering` would receive that index for the
 * headers.
 */
export const chatPictures = [
  withDithering(picture('images/recall-bg.png', [361, 358], recallBackground)),
  picture('images/recall-close.png', [28, 28], close),
  ...officialHeaders.map(withDithering),
  withDithering(picture('images/top-list-bcg.png', [390, 844], topicBackground)),
  picture('images/topic-card-bcg.png', [358, 150], topicCard),
];
