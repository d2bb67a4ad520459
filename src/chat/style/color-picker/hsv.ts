/** A colour as people look for one: hue in degrees, saturation and brightness from 0 to 1. */
export interface Hsv {
  hue: number;
  saturation: number;
  brightness: number;
}

/** `#ff9cbe` */
export function hsvToHex({ hue, saturation, brightness }: Hsv): string {
  const channel = (offset: number) => {
    const place = (offset + hue / 60) % 6;
    const light = 1 - saturation * Math.max(0, Math.min(place, 4 - place, 1));
    return Math.round(brightness * light * 255)
      .toString(16)
      .padStart(2, '0');
  };
  return `#${channel(5)}${channel(3)}${channel(1)}`;
}

/** Greys have no hue, and black has no saturation either: they take what is given. */
export function hexToHsv(color: string, otherwise: Hsv): Hsv {
  const [red, green, blue] = [1, 3, 5].map((at) => parseInt(color.slice(at, at + 2), 16) / 255) as [
    number,
    number,
    number,
  ];
  const brightness = Math.max(red, green, blue);
  const range = brightness - Math.min(red, green, blue);
  if (brightness === 0) return { ...otherwise, brightness };
  if (range === 0) return { hue: otherwise.hue, saturation: 0, brightness };
  const sixth =
    brightness === red
      ? (green - blue) / range + 6
      : brightness === green
        ? (blue - red) / range + 2
        : (red - green) / range + 4;
  return { hue: (sixth % 6) * 60, saturation: range / brightness, brightness };
}

/** What somebody typed as `#ff9cbe`, if it is a whole colour. */
export function readHex(text: string): string | undefined {
  const digits = /^\s*#?([0-9a-f]{6})\s*$/i.exec(text)?.[1];
  return digits && `#${digits.toLowerCase()}`;
}
