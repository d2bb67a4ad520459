export interface Figure {
  name: string;
  value: number;
  unit: string;
  limit: number;
}

/** Duration of one frame on a screen with 60 Hz, in milliseconds. */
export const FRAME = 1000 / 60;

/** Durations of the app, and of the simplest code that does the same (`floor`). */
export interface Samples {
  taken: number[];
  floor: number[];
}

export const median = (values: number[]): number =>
  [...values].sort((a, b) => a - b)[values.length >> 1] ?? NaN;

/** Creates a figure that may be at most `times` as long as the floor. */
export const compare = (name: string, { taken, floor }: Samples, times: number): Figure => ({
  name,
  value: median(taken),
  unit: 'ms',
  limit: times * median(floor),
});

/**
 * Whether a figure exceeds its limit. Also true for NaN, which means that the measurement failed.
 */
export const isOver = ({ value, limit }: Figure): boolean => !(value <= limit);

export function print(figure: Figure): void {
  const { name, value, unit, limit } = figure;
  const columns = [
    name.padEnd(43),
    value.toFixed(1).padStart(7),
    unit.padEnd(8),
    limit.toFixed(1).padStart(7),
    isOver(figure) ? 'over' : 'ok',
  ];
  console.log(columns.join('  '));
}
