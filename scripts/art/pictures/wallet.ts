/*
 * Draws the background of the wallet card in both colour schemes, with a soft shadow below the
 * card and coins on it.
 */
import { inBothSchemes, picture } from '../picture';
import { embedSvg, heart, sparkle } from '../shapes';

/**
 * Each coin is placed at minus half its size, for example −20 for 40, so it turns around its own
 * centre and `translate` sets that centre.
 */
const coins =
  `<g transform="translate(226 42) rotate(-18)">${embedSvg('coin', -20, -20, 40)}</g>` +
  `<g transform="translate(260 24) rotate(22)">${embedSvg('coin', -11.5, -11.5, 23)}</g>`;

/**
 * The clip path repeats the card's rectangle, so keep the two equal. The coins are inside the clip
 * but outside the group with the `pattern` opacity, so they keep their full strength in the dark
 * scheme.
 */
export const walletPictures = inBothSchemes(
  'economy/wallet/wallet-card-bg',
  {
    light: { from: '#FFEAF1', to: '#FFC9DB', pattern: 1 },
    dark: { from: '#4A343D', to: '#33262B', pattern: 0.28 },
  },
  (file, { from, to, pattern }) =>
    picture(
      file,
      [390, 236],
      `<linearGradient id="card" x1="0" y1="0" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>
      <clipPath id="edge"><rect x="16" y="12" width="358" height="212" rx="32"/></clipPath>
      <rect x="30" y="30" width="330" height="202" rx="32" fill="#FF9CBE" opacity=".16"/>
      <rect x="16" y="12" width="358" height="212" rx="32" fill="url(#card)"/>
      <g clip-path="url(#edge)"><g opacity="${pattern}"><g fill="#fff" opacity=".13"><circle cx="330" cy="30" r="110"/><circle cx="330" cy="30" r="70"/></g>` +
        heart(212, 96, 74, 'fill="#fff" opacity=".14"') +
        `</g>${coins}</g>` +
        sparkle(200, 30, 6, '#fff', 0.9),
    ),
);
