import { createGradient, ellipse, group, line, path } from './shapes';

/**
 * The features that distinguish one person from another. All paths are drawn in a box of 600 by
 * 760.
 */
export interface PersonDrawing {
  skin: string;
  shade: string;
  hair: string;
  brows: string;
  eyes: string;
  lips: string;
  /** Hair behind the head. */
  hairBack: string;
  /** Hair in front of the head. In this SVG markup, "HAIR" stands for the colour `hair`. */
  hairFront: string;
  clothes: string;
  /** Drawn last: glasses, a beard or a scarf. */
  extras: string;
  smile?: number;
}

const head =
  'M206 250 C204 160 248 118 300 118 C352 118 396 160 394 250 C393 322 352 392 300 392 C248 392 207 322 206 250 Z';

/** Draws head and shoulders, lit from the left. */
export function drawBust(person: PersonDrawing): string {
  const { skin, shade, hair, clothes } = person;
  const light = createGradient([`#ffffff/0.28`, '#ffffff/0'], 'radial');
  const shadow = path(
    'M300 110 C380 110 420 180 412 270 C404 350 356 404 300 404 C340 360 352 300 344 240 C338 190 326 150 300 110 Z',
    shade,
    'opacity="0.42"',
  );
  return [
    `<defs>${light.definition}<clipPath id="face"><path d="${head}"/></clipPath></defs>`,
    person.hairBack,
    path('M256 350 L252 470 C270 520 330 520 348 470 L344 350 Z', skin),
    path(
      'M256 362 C276 420 326 424 344 366 L346 420 C320 440 280 438 254 412 Z',
      shade,
      'opacity="0.55"',
    ),
    group(clothes, 'transform="translate(0 -48)"'),
    ellipse(207, 262, 16, 27, skin),
    ellipse(393, 262, 16, 27, skin),
    ellipse(393, 262, 16, 27, shade, 'opacity="0.4"'),
    path(head, skin),
    group(
      shadow +
        ellipse(246, 302, 30, 19, person.lips, 'opacity="0.16"') +
        ellipse(352, 302, 28, 18, person.lips, 'opacity="0.14"') +
        ellipse(250, 190, 80, 90, light.fill),
      'clip-path="url(#face)"',
    ),
    drawFace(person),
    person.hairFront.replaceAll('HAIR', hair),
    person.extras,
  ].join('');
}

function drawFace({ brows, eyes, lips, shade, smile = 9 }: PersonDrawing): string {
  const eye = (x: number) =>
    ellipse(x, 256, 8.5, 11, eyes) +
    ellipse(x - 2.5, 252, 2.6, 3, '#ffffff', 'opacity="0.9"') +
    line(`M${x - 15} ${253} Q${x} ${239} ${x + 15} ${252}`, eyes, 3.6);
  return [
    eye(260),
    eye(341),
    line('M240 226 Q260 214 280 223', brows, 6.5),
    line('M322 223 Q342 214 361 226', brows, 6.5),
    line('M303 262 Q310 286 305 298 Q299 304 292 300', shade, 4, 'opacity="0.85"'),
    line(`M277 332 Q300 ${332 + smile * 1.6} 326 330`, lips, 5.5),
    line('M290 352 Q300 356 312 352', shade, 3.5, 'opacity="0.6"'),
  ].join('');
}
