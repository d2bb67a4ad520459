/*
 * Draws the shop's header and its message paper in both colour schemes, and two pictures for an
 * empty cart and an empty cabinet. `inBothSchemes` calls a drawing function with a file and a set
 * of colours, and its results are spread into the list at the end.
 */
import { inBothSchemes, picture } from '../picture';
import { embedSvg, linearGradient, sparkle } from '../shapes';

/**
 * The left edges of the stripes, 0 to 360. With a width of 30 they cover 390 points.
 */
const stripes = Array.from({ length: 13 }, (_, at) => at * 30);

/**
 * The header of the shop: a striped awning. The image is transparent below the awning, because the
 * shop's cards scroll there.
 */
const headers = inBothSchemes(
  'economy/shop/giftshop-header-bg',
  {
    light: { stripes: ['#FFC9DA', '#FFE6EE'], edge: '#F59DBC', light: 0.42 },
    dark: { stripes: ['#583A46', '#46303A'], edge: '#2A1D23', light: 0.04 },
  },
  (file, colors) => {
    // `top` is where a stripe starts. The lower end does not depend on it: straight sides to 84,
    // then a half circle of radius 15 down to 99.
    const draw = (top: number, fill: (at: number) => string) =>
      stripes
        .map((x, at) => `<path d="M${x} ${top}h30V84a15 15 0 0 1-30 0z" fill="${fill(at)}"/>`)
        .join('');
    // The shadow is painted first and 3 lower, so it shows between 99 and 102. It can start at 70,
    // because the awning covers its upper part. The horizontal scale stretches the 390 points of
    // stripes to the picture's 393. The `!` holds because `at % 2` is 0 or 1 and both schemes list
    // two colours.
    return picture(
      file,
      [393, 157],
      `<g transform="scale(${393 / 390} 1)"><g transform="translate(0 3)" opacity=".35">${draw(70, () => colors.edge)}</g>${draw(0, (at) => colors.stripes[at % 2]!)}</g>` +
        linearGradient('light', [`#fff 0% ${colors.light}`, '#fff 100% 0']) +
        '<rect width="393" height="60" fill="url(#light)"/>',
    );
  },
);

/** Paper for the message that comes with a gift. */
const papers = inBothSchemes(
  'economy/shop/input-bg',
  {
    light: { paper: '#FFFFFF', heart: 0.5 },
    dark: { paper: '#232323', heart: 0.12 },
  },
  (file, { paper, heart }) =>
    picture(
      file,
      [358, 120],
      `<clipPath id="paper"><rect width="358" height="120" rx="18"/></clipPath><g clip-path="url(#paper)"><rect width="358" height="120" fill="${paper}"/>
      <path transform="translate(302 -10) rotate(14 30 26)" fill="#FFC7DB" opacity="${heart}" d="M30 46C16 36 8 27 8 17C8 9 14 4 20 4C25 4 28 6 30 10C32 6 35 4 40 4C46 4 52 9 52 17C52 27 44 36 30 46Z"/></g>`,
    ),
);

/**
 * The cart is centred, with 63 points free on both sides of its 264. The cabinet has 17 above and
 * below its 166.
 */
export const shopPictures = [
  ...headers,
  ...papers,
  picture(
    'economy/shop/empty-cart.png',
    [390, 240],
    embedSvg('empty/cart', 63, 10, 264, 220) +
      sparkle(44, 84, 6, '#FFB5CE') +
      sparkle(350, 150, 7, '#FDCC5B') +
      '<g fill="#FF9CBE"><circle cx="60" cy="168" r="4" opacity=".6"/><circle cx="336" cy="62" r="3.5" opacity=".6"/></g>',
  ),
  picture('economy/shop/empty-cabinet.png', [200, 200], embedSvg('empty/cabinet', 0, 17, 200, 166)),
];
