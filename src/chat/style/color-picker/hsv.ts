/** A colour as hue (0 to 360 degrees), saturation (0 to 1) and brightness (0 to 1). */
export interface HsvColor {
  hue: number;
  saturation: number;
  brightness: number;
}

/** Converts a colour to the format `#ff9cbe`. */
export function hsvToHex({ hue, saturation, brightness }: HsvColor): string {
  const channel = (offset: number) => {
    const position = (offset + hue / 60) % 6;
    const light = 1 - saturation * Math.max(0, Math.min(position, 4 - position, 1));
    return Math.round(brightness * light * 255)
      .toString(16)
      .padStart(2, '0');
  };
  return `#${channel(5)}${channel(3)}${channel(1)}`;
}

/**
 * Returns the hue in units of 60 degrees, from 1 to 7. The caller must take the result modulo 6,
 * because a full turn is 6. Do not call this for greys, which have no hue.
 */
function getHueFrom0To6(red: number, green: number, blue: number): number {
  const max = Math.max(red, green, blue);
  const range = max - Math.min(red, green, blue);
  if (max === red) return (green - blue) / range + 6;
  if (max === green) return (blue - red) / range + 2;
  return (red - green) / range + 4;
}

/**
 * Converts a hex colour. Greys have no hue and black has no saturation, so the missing values are
 * copied from `fallback`.
 */
export function hexToHsv(color: string, fallback: HsvColor): HsvColor {
  const readChannel = (start: number) => parseInt(color.slice(start, start + 2), 16) / 255;
  const red = readChannel(1);
  const green = readChannel(3);
  const blue = readChannel(5);
  const brightness = Math.max(red, green, blue);
  const range = brightness - Math.min(red, green, blue);
  if (brightness === 0) return { ...fallback, brightness };
  if (range === 0) return { hue: fallback.hue, saturation: 0, brightness };
  const hue = (getHueFrom0To6(red, green, blue) % 6) * 60;
  return { hue, saturation: range / brightness, brightness };
}

/** Parses a hex code that the user has typed. Returns undefined if the code is incomplete. */
export function normalizeHexColor(text: string): string | undefined {
  const digits = /^\s*#?([0-9a-f]{6})\s*$/i.exec(text)?.[1];
  return digits && `#${digits.toLowerCase()}`;
}
