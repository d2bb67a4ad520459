import type { Picture } from '../picture';

const pink = '#FF6F9F';

/** The app's mascot without its face: a speech bubble. */
const bubble =
  '<ellipse cx="512" cy="493.5" rx="286" ry="243.5" fill="white"/>' +
  '<path d="M334 679L312 775a14.5 14.5 0 0 0 22 16L438 729V600H334z" fill="white"/>';
const face = (color: string) =>
  `<circle cx="420" cy="490" r="34" fill="${color}"/><circle cx="604" cy="490" r="34" fill="${color}"/>
  <path d="M450 575q62 52 124 0" stroke="${color}" stroke-width="26" stroke-linecap="round"/>`;

/**
 * Shrinks a drawing to fit into a circle in the middle, because Android crops icons to different
 * shapes and only this circle is always visible.
 */
const withinCircle = (content: string) =>
  `<g transform="translate(512 512) scale(.86) translate(-512 -508)">${content}</g>`;

const icon = (file: string, content: string): Picture => ({
  file: `images/${file}.png`,
  width: 1024,
  height: 1024,
  content: withinCircle(content),
  densities: [1],
});

/**
 * The layers of Android's adaptive icon: the bubble, and a monochrome version that Android colours
 * to match the theme.
 */
export const appIconPictures: Picture[] = [
  icon('adaptive-icon', bubble + face(pink)),
  icon(
    'monochrome-icon',
    `<mask id="face"><rect width="1024" height="1024" fill="white"/>${face('black')}</mask>
    <g mask="url(#face)">${bubble}</g>`,
  ),
];
