/** Counts gradients to give each a unique id. */
let gradientCount = 0;

export const svg = (width: number, height: number, content: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`;

export const path = (d: string, fill: string, attributes = ''): string =>
  `<path d="${d}" fill="${fill}" ${attributes}/>`;

export const line = (d: string, stroke: string, width: number, attributes = ''): string =>
  `<path d="${d}" fill="none" stroke="${stroke}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${attributes}/>`;

export const ellipse = (
  cx: number,
  cy: number,
  rx: number,
  ry: number,
  fill: string,
  attributes = '',
): string => `<ellipse cx="${cx}" cy="${cy}" rx="${rx}" ry="${ry}" fill="${fill}" ${attributes}/>`;

export const rect = (
  x: number,
  y: number,
  width: number,
  height: number,
  fill: string,
  attributes = '',
): string =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="${fill}" ${attributes}/>`;

export const group = (content: string, attributes = ''): string =>
  `<g ${attributes}>${content}</g>`;

/**
 * Creates a gradient from top to bottom or from the centre outwards. Returns its definition and the
 * fill that refers to it.
 */
export function createGradient(colors: string[], kind: 'linear' | 'radial' = 'linear') {
  const id = `g${++gradientCount}`;
  const stops = colors
    .map((color, index) => {
      const [name, opacity = '1'] = color.split('/');
      const offset = index / (colors.length - 1);
      return `<stop offset="${offset}" stop-color="${name}" stop-opacity="${opacity}"/>`;
    })
    .join('');
  const shape = kind === 'linear' ? 'x1="0" y1="0" x2="0" y2="1"' : '';
  return {
    definition: `<${kind}Gradient id="${id}" ${shape}>${stops}</${kind}Gradient>`,
    fill: `url(#${id})`,
  };
}

/**
 * Returns a generator of pseudo-random numbers from 0 to 1 that always gives the same sequence for
 * a seed.
 */
export function createSeededRandomGenerator(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state * 16807) % 2147483647;
    return state / 2147483647;
  };
}
