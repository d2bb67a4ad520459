const parseChannels = (triple: string) => triple.trim().split(/\s+/).slice(0, 3).map(Number);

/** Converts `255 156 190` to `#ff9cbe`. */
export const rgbToHex = (triple: string): string =>
  `#${parseChannels(triple)
    .map((channel) => Math.round(channel).toString(16).padStart(2, '0'))
    .join('')}`;

/** Converts `255 156 190` to `rgba(255, 156, 190, 0.8)`. */
export const rgbToRgba = (triple: string, alpha: number): string =>
  `rgba(${[...parseChannels(triple), alpha].join(', ')})`;

/** Converts `#FF9CBE` to `255 156 190`, without the alpha value. */
export function hexToRgb(hex: string): string {
  const value = parseInt(hex.replace('#', '').slice(0, 6), 16);
  return [value >> 16, (value >> 8) & 255, value & 255].join(' ');
}
