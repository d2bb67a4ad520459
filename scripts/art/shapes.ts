import { readFileSync } from 'node:fs';
import { join } from 'node:path';

/** Embeds a drawing from `svg/` at a position and size. */
export function embedSvg(
  name: string,
  x: number,
  y: number,
  width: number,
  height = width,
): string {
  const source = readFileSync(join(__dirname, 'svg', `${name}.svg`), 'utf8');
  return source.replace('<svg ', `<svg x="${x}" y="${y}" width="${width}" height="${height}" `);
}

/**
 * Creates the stops of a gradient. A colour may be followed by its offset and opacity: "#FFF",
 * "#FFF 50%" or "#FFF 50% .4".
 */
const createGradientStops = (colors: string[]): string =>
  colors
    .map((color, at) => {
      const [tone, offset = `${(at / (colors.length - 1)) * 100}%`, opacity = '1'] =
        color.split(' ');
      return `<stop offset="${offset}" stop-color="${tone}" stop-opacity="${opacity}"/>`;
    })
    .join('');

/** A linear gradient, from top to bottom by default. */
export const linearGradient = (id: string, colors: string[], [x, y] = [0, 1]): string =>
  `<linearGradient id="${id}" x1="0" y1="0" x2="${x}" y2="${y}">${createGradientStops(colors)}</linearGradient>`;

/**
 * A gradient from the centre outwards. `more` contains further SVG attributes, such as the
 * position.
 */
export const radialGradient = (id: string, colors: string[], more = ''): string =>
  `<radialGradient id="${id}" ${more}>${createGradientStops(colors)}</radialGradient>`;

/** Centre and radius of the highlight on round objects. The centre is at the upper left. */
const LIGHT_POSITION = 'cx="0.32" cy="0.24" r="0.86"';

export const gradients = [
  linearGradient('rose', ['#FFA6C4', '#FF7FA9', '#EE5288']),
  linearGradient('pink', ['#FFD3E1', '#FFB0CA', '#FF8FB4']),
  linearGradient('gold', ['#FFF0B5', '#FDCC5B 45%', '#EC9A2C']),
  linearGradient('goldDeep', ['#F5B13F', '#CF7A1C']),
  radialGradient('ball', ['#FFD9E6', '#FF94B8 35%', '#FF6A9A 75%', '#E84A82'], LIGHT_POSITION),
  radialGradient('ballPale', ['#FFFFFF', '#FFDCE7', '#FFA9C5'], LIGHT_POSITION),
  radialGradient('ballGold', ['#FFFBE3', '#FFD977 45%', '#EE9D31'], LIGHT_POSITION),
  radialGradient('soft', ['#fff 0% .5', '#fff 70% .35', '#fff 100% 0']),
].join('');

/** A heart, the motif on every gift. `x` and `y` are its centre. */
export const heart = (x: number, y: number, width: number, more: string): string =>
  `<path transform="translate(${x} ${y}) scale(${width / 152})" d="M-10 63C-42 38-76 10-76-24C-76-50-56-66-34-66C-18-66-6-58 0-46C6-58 18-66 34-66C56-66 76-50 76-24C76 10 42 38 10 63Q0 71-10 63Z" ${more}/>`;

/**
 * A star with four points. `x` and `y` are its centre, and `size` is the distance from the centre
 * to each point.
 */
export const sparkle = (x: number, y: number, size: number, color = '#fff', opacity = 1): string =>
  `<path transform="translate(${x} ${y}) scale(${size})" d="M0-1C.1-.34.34-.1 1 0C.34.1.1.34 0 1C-.1.34-.34.1-1 0C-.34-.1-.1-.34 0-1Z" fill="${color}" opacity="${opacity}"/>`;

/** A petal with a notch at its wide end. `turn` is its rotation in degrees. */
export const petal = (
  x: number,
  y: number,
  turn: number,
  size: number,
  color: string,
  opacity = 0.9,
): string =>
  `<path transform="translate(${x} ${y}) rotate(${turn}) scale(${size})" opacity="${opacity}" fill="${color}" d="M0 20C-13 12-16-4-7-15-4-18.5-1.5-17 0-14 1.5-17 4-18.5 7-15 16-4 13 12 0 20z"/>`;

/** A cloud of overlapping circles on a flat base. */
export const cloud = (x: number, y: number, size: number, opacity: number): string =>
  `<path transform="translate(${x} ${y}) scale(${size})" opacity="${opacity}" d="M0 20Q0 12 8 12Q9 2 20 2Q29 2 32 9Q35 6 40 6Q48 6 49 14Q57 13 57 20Z" fill="#fff"/>`;
