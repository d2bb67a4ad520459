export interface Figure {
  name: string;
  value: number;
  unit: string;
  limit: number;
}

/** Milliseconds. */
export const FRAME = 1000 / 60;

/** What was measured, and the same for the least that could do the job. */
export interface Samples {
  taken: number[];
  floor: number[];
}

export const median = (values: number[]): number =>
  [...values].sort((a, b) => a - b)[values.length >> 1] ?? NaN;

/** Milliseconds that may be at most so many times the floor. */
export const compare = (name: string, { taken, floor }: Samples, times: number): Figure => ({
  name,
  value: median(taken),
  unit: 'ms',
  limit: times * median(floor),
});

/** A figure that could not be measured is over its limit too. */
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
