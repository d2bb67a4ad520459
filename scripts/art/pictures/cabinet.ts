/*
 * Draws the gift cabinet as separate images: the wallpaper, the niche around a gift and the drawer
 * below it, each in a light and a dark version. Niche and drawer take their colours from the same
 * table and are both 358 wide, so they fit together when stacked.
 */
import { inBothSchemes, picture, withDithering } from '../picture';
import { linearGradient } from '../shapes';

/** The striped wallpaper behind the gift cabinet. */
const walls = inBothSchemes(
  'economy/cabinet/gift-cabinet-bg',
  {
    light: { wall: ['#FFE1EA', '#FFF3F6 46%', '#FFE9EF'], stripe: 0.44 },
    dark: { wall: ['#2C2126', '#1C1719', '#171717'], stripe: 0.02 },
  },
  (file, { wall, stripe }) => {
    // Stripes of 15 units start every 30 units, the last one at 360, so stripes and gaps are
    // equally wide across the 390 units.
    const stripes = Array.from({ length: 13 }, (_, at) => `M${at * 30} 0h15v844h-15z`).join('');
    return withDithering(
      picture(
        file,
        [390, 844],
        linearGradient('wall', wall) +
          '<rect width="390" height="844" fill="url(#wall)"/>' +
          `<path d="${stripes}" fill="#fff" opacity="${stripe}"/>`,
      ),
    );
  },
);

/**
 * Each frame runs from its lightest shade to its darkest, and the order matters because the shades
 * are picked by position.
 */
const frames = {
  light: {
    frame: ['#FFBDD2', '#F58FB2', '#EC7BA2'],
    niche: ['#FFF9F4', '#FFDFE8'],
    paper: '#FFFDFD',
    shine: 0.5,
  },
  dark: {
    frame: ['#A86680', '#84506A', '#5E3849'],
    niche: ['#FFF1E6', '#F3C4D3'],
    paper: '#FCEFF3',
    shine: 0.28,
  },
};

/** The background of each gift in the cabinet: a niche that is lit where the gift stands. */
const niches = inBothSchemes('economy/cabinet/gift-item-bg', frames, (file, colors) => {
  // The lightest shade colours the edge of the shelf, the middle one the band below it, and the
  // darkest the shadow under the top. The drawer's gradient starts with the middle shade, which
  // continues the band.
  const [top, middle, deep] = colors.frame;
  const shine = `stroke="#fff" stroke-opacity="${colors.shine}" stroke-linecap="round"`;
  // Later paths cover earlier ones. The niche reaches down to y = 136, and the shelf, painted
  // afterwards, hides its lower edge.
  return picture(
    file,
    [358, 152],
    linearGradient('frame', [top!, middle!]) +
      linearGradient('niche', colors.niche) +
      `<path d="M0 44Q0 14 30 14H328Q358 14 358 44V152H0Z" fill="url(#frame)"/>
      <path d="M24 20H334" stroke-width="3" ${shine}/>
      <path d="M10 46Q10 25 31 25H327Q348 25 348 46V136H10Z" fill="url(#niche)"/>
      <path d="M62 25H104L144 136H18Z" fill="#fff" opacity=".5"/>
      <path d="M10 46Q10 25 31 25H327Q348 25 348 46V50Q348 32 327 32H31Q10 32 10 50Z" fill="${deep}" opacity=".3"/>
      <path d="M0 134H358V152H0Z" fill="${middle}"/>
      <path d="M0 136Q0 132 4 132H354Q358 132 358 136V141H0Z" fill="${top}"/>
      <path d="M8 134.5H350" stroke-width="2" ${shine}/>`,
  );
});

/**
 * The drawer below each gift, with paper for the role's message. The app stretches this image to
 * fit the text.
 */
const drawers = inBothSchemes('economy/cabinet/gift-item-content-bg', frames, (file, colors) =>
  picture(
    file,
    [358, 190],
    linearGradient('drawer', colors.frame.slice(1)) +
      `<path d="M0 0H358V160A30 30 0 0 1 328 190H30A30 30 0 0 1 0 160Z" fill="url(#drawer)"/>
      <path d="M24 0H334A14 14 0 0 1 348 14V159A21 21 0 0 1 327 180H31A21 21 0 0 1 10 159V14A14 14 0 0 1 24 0Z" fill="${colors.paper}"/>`,
  ),
);

export const cabinetPictures = [...walls, ...niches, ...drawers];
