import { createGradient, ellipse, path } from './shapes';

const ink = '#41617a';

/** Draws a cloud with a face, for stickers. `face` is SVG markup, such as `moodFaces.happy`. */
export function drawCloud(face: string): string {
  const { definition, fill } = createGradient(['#ffffff', '#f1faff', '#bfe3f8']);
  const body =
    'M100 296 C48 296 22 262 28 226 C33 192 60 174 86 174 C84 116 126 80 178 84 C220 86 248 110 258 144 C302 140 336 174 334 220 C332 266 302 296 258 296 Z';
  return (
    `<defs>${definition}</defs>` +
    path(body, '#ffffff', 'stroke="#ffffff" stroke-width="24" stroke-linejoin="round"') +
    path(body, fill, `stroke="${ink}" stroke-width="7" stroke-linejoin="round"`) +
    ellipse(132, 122, 22, 12, '#ffffff', 'opacity="0.9" transform="rotate(-28 132 122)"') +
    face
  );
}
