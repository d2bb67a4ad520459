import type { Pixels } from './pixels';

/**
 * A colour whose red, green and blue are multiplied by the opacity. So two almost transparent
 * colours count as similar, even if one is red and the other is blue.
 */
type PremultipliedColor = [red: number, green: number, blue: number, opacity: number];

interface Tone {
  shown: PremultipliedColor;
  count: number;
}

interface Group {
  tones: Tone[];
  mean: PremultipliedColor;
  /** Index of the channel in which the colours vary most. */
  widest: number;
  /**
   * How much the colours of the group differ, multiplied by the number of pixels. The group with
   * the largest value is split next.
   */
  spread: number;
}

const MAX_COLORS = 256;

const premultiply = (data: Uint8Array, at: number): PremultipliedColor => {
  const opacity = data[at + 3]!;
  const weight = opacity / 255;
  return [data[at]! * weight, data[at + 1]! * weight, data[at + 2]! * weight, opacity];
};

/** Returns each pixel as a 32-bit number, to find equal pixels quickly. */
const toUint32Pixels = ({ data }: Pixels) =>
  new Uint32Array(data.buffer, data.byteOffset, data.length / 4);

function listTones(pixels: Pixels): Tone[] {
  const tones = new Map<number, Tone>();
  toUint32Pixels(pixels).forEach((word, at) => {
    const known = tones.get(word);
    if (known) known.count++;
    else tones.set(word, { shown: premultiply(pixels.data, at * 4), count: 1 });
  });
  return [...tones.values()];
}

function group(tones: Tone[]): Group {
  const total = tones.reduce((sum, { count }) => sum + count, 0);
  const average = (pick: (tone: Tone) => number) =>
    tones.reduce((sum, tone) => sum + pick(tone) * tone.count, 0) / total;
  const mean = [0, 1, 2, 3].map((channel) =>
    average(({ shown }) => shown[channel]!),
  ) as PremultipliedColor;
  const spreads = mean.map(
    (middle, channel) => average(({ shown }) => (shown[channel]! - middle) ** 2) * total,
  );
  const spread = Math.max(...spreads);
  return { tones, mean, widest: spreads.indexOf(spread), spread };
}

/**
 * Chooses the palette by median cut: repeatedly splits the group of colours with the highest
 * variance.
 */
function choosePalette(tones: Tone[]): PremultipliedColor[] {
  const groups = [group(tones)];
  while (groups.length < MAX_COLORS) {
    const varied = groups.reduce((most, it) => (it.spread > most.spread ? it : most));
    if (varied.spread < 1e-6) break;
    const { widest, mean } = varied;
    const isBelow = ({ shown }: Tone) => shown[widest]! <= mean[widest]!;
    groups.splice(
      groups.indexOf(varied),
      1,
      group(varied.tones.filter(isBelow)),
      group(varied.tones.filter((tone) => !isBelow(tone))),
    );
  }
  return groups.map(({ mean }) => mean).sort((a, b) => a[3] - b[3] || a[0] - b[0]);
}

/**
 * Returns how different two colours look on black and on white. The larger difference counts,
 * because transparent colours may differ only on one of these backgrounds.
 */
function getDifference(from: PremultipliedColor, to: PremultipliedColor): number {
  const veil = from[3] - to[3];
  let sum = 0;
  for (let channel = 0; channel < 3; channel++) {
    const onBlack = from[channel]! - to[channel]!;
    const onWhite = onBlack - veil;
    sum += Math.max(onBlack * onBlack, onWhite * onWhite);
  }
  return sum;
}

function findNearest(colors: PremultipliedColor[], wanted: PremultipliedColor): number {
  let best = 0;
  let least = Infinity;
  for (let at = 0; at < colors.length; at++) {
    const difference = getDifference(wanted, colors[at]!);
    if (difference >= least) continue;
    least = difference;
    best = at;
  }
  return best;
}

/**
 * Maps each pixel to the nearest palette colour. If the colour above or to the left is almost as
 * close, uses that colour, because repeated colours compress better.
 */
function mapToPalette(pixels: Pixels, colors: PremultipliedColor[]): Uint8Array {
  const words = toUint32Pixels(pixels);
  const indexes = new Uint8Array(words.length);
  const nearest = new Map<number, number>();
  const tolerance = 2;
  words.forEach((word, at) => {
    const wanted = premultiply(pixels.data, at * 4);
    const index = nearest.get(word) ?? findNearest(colors, wanted);
    nearest.set(word, index);
    const limit = getDifference(wanted, colors[index]!) + tolerance;
    const neighbour = [indexes[at - pixels.width], indexes[at - 1]].find(
      (it) => it !== undefined && getDifference(wanted, colors[it]!) <= limit,
    );
    indexes[at] = neighbour ?? index;
  });
  return indexes;
}

/**
 * Maps pixels to the palette with error diffusion (Floyd–Steinberg), so that wide gradients show no
 * bands.
 */
function mapWithDithering(
  { width, height, data }: Pixels,
  colors: PremultipliedColor[],
): Uint8Array {
  const indexes = new Uint8Array(width * height);
  const nearest = new Map<string, number>();
  const newRow = () => Array.from({ length: width + 2 }, (): PremultipliedColor => [0, 0, 0, 0]);
  let carriedErrors = newRow();
  for (let y = 0; y < height; y++) {
    const next = newRow();
    for (let x = 0; x < width; x++) {
      const at = y * width + x;
      const plain = premultiply(data, at * 4);
      if (plain[3] === 0) continue;
      const wanted = plain.map(
        (value, c) => Math.round((value + carriedErrors[x + 1]![c]!) * 2) / 2,
      ) as PremultipliedColor;
      const key = wanted.join();
      const index = nearest.get(key) ?? findNearest(colors, wanted);
      nearest.set(key, index);
      indexes[at] = index;
      for (let c = 0; c < 4; c++) {
        const rest = plain[c]! + carriedErrors[x + 1]![c]! - colors[index]![c]!;
        carriedErrors[x + 2]![c]! += (rest * 7) / 16;
        next[x]![c]! += (rest * 3) / 16;
        next[x + 1]![c]! += (rest * 5) / 16;
        next[x + 2]![c]! += rest / 16;
      }
    }
    carriedErrors = next;
  }
  return indexes;
}

/** Reduces an image to at most 256 colours, sorted from transparent to opaque. */
export function reduceColors(pixels: Pixels, isSmooth: boolean) {
  const colors = choosePalette(listTones(pixels));
  const channel = (value: number, opacity: number) =>
    opacity < 0.5 ? 0 : Math.min(255, Math.round((value * 255) / opacity));
  return {
    indexes: (isSmooth ? mapWithDithering : mapToPalette)(pixels, colors),
    colors: colors.map(([red, green, blue, opacity]) => ({
      channels: [red, green, blue].map((value) => channel(value, opacity)),
      opacity: Math.round(opacity),
    })),
  };
}
