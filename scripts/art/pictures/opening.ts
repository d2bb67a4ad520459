/*
 * Draws the still images behind the opening of a gift: a backdrop for each colour and halos of
 * rays. The blurred lights in a backdrop get their places from a seeded generator, so the same
 * seed gives the same image on a later run.
 */
import { createSeededRandomGenerator } from '../../../backend/seed/art/shapes';
import { picture, type Picture } from '../picture';
import { gradients, radialGradient } from '../shapes';

/**
 * The keys become part of the file names, as in `economy/opening/pink-gift-bg.webp`. Changing a
 * seed rearranges the lights of that backdrop alone.
 */
const backdrops = {
  pink: { colors: ['#FFC6D6', '#F583A6 42%', '#BF4172'], seed: 11 },
  blue: { colors: ['#7CC4FA', '#2F74CF 42%', '#142A6B'], seed: 23 },
  gold: { colors: ['#FFE9B8', '#E3AD58 42%', '#A8622C'], seed: 37 },
};

/** Draws the blurred lights in the background. The app itself draws the moving parts. */
function drawLights(seed: number): string {
  const next = createSeededRandomGenerator(seed);
  return Array.from({ length: 9 }, () => {
    // The order of these calls is part of the result, because another call or a swap shifts the
    // values of the lights that follow. For values between 0 and 1, the centre's height lies
    // between 60 and 820, the radius between 22 and 56 and the opacity between 0.12 and 0.28.
    const [x, y, size, opacity] = [next() * 390, 60 + next() * 760, next(), next()];
    return `<circle cx="${x.toFixed(1)}" cy="${y.toFixed(1)}" r="${(22 + size * 34).toFixed(1)}" fill="url(#soft)" opacity="${(0.12 + opacity * 0.16).toFixed(2)}"/>`;
  }).join('');
}

/** Draws a background that is brightest behind the gift and darkest behind the button. */
const drawBackdrop = ([name, { colors, seed }]: [string, (typeof backdrops)['pink']]): Picture =>
  picture(
    `economy/opening/${name}-gift-bg.webp`,
    [390, 844],
    gradients +
      radialGradient('night', colors, 'gradientUnits="userSpaceOnUse" cx="195" cy="300" r="600"') +
      radialGradient('core', ['#fff 0% .64', '#fff 50% .24', '#fff 100% 0']) +
      '<rect width="390" height="844" fill="url(#night)"/>' +
      drawLights(seed) +
      '<circle cx="195" cy="300" r="210" fill="url(#core)"/>',
  );

/** Draws a ring of wide and narrow rays, so that the rotation is visible. */
function drawHalo(name: string, color: string): Picture {
  // Sixteen rays at steps of 22.5 degrees complete the circle. The count and the step must change
  // together, and an even count keeps wide and narrow rays alternating where the circle closes.
  const rays = Array.from({ length: 16 }, (_, at) => {
    const [half, opacity] = at % 2 === 0 ? [34, 0.8] : [22, 0.45];
    return `<path transform="rotate(${at * 22.5})" d="M0 0L-${half}-292H${half}Z" opacity="${opacity}"/>`;
  }).join('');
  // The rays and their gradient both start at (0, 0), so the group moves that point to the centre
  // of the picture. The corners of a wide ray are about 294 from the centre, under the 300
  // available, so a turning halo is not cut off. The gradient is fully transparent at 290, which
  // hides the straight ends of the rays.
  return picture(
    `economy/opening/${name}-halo.png`,
    [600, 600],
    radialGradient(
      'ray',
      [`${color} 14% .6`, `${color} 100% 0`],
      'gradientUnits="userSpaceOnUse" cx="0" cy="0" r="290"',
    ) +
      radialGradient('core', [`${color} 0% .85`, `${color} 50% .32`, `${color} 100% 0`]) +
      `<g transform="translate(300 300)"><g fill="url(#ray)">${rays}</g><circle r="190" fill="url(#core)"/></g>`,
  );
}

export const openingPictures = [
  ...Object.entries(backdrops).map(drawBackdrop),
  drawHalo('pink', '#FFF4F8'),
  drawHalo('gold', '#FFFBEE'),
];
