export interface Measurement {
  name: string;
  value: number;
  unit: string;
  limit: number;
}

/** Duration of one frame on a screen with 60 Hz, in milliseconds. */
export const FRAME_MS = 1000 / 60;

/**
 * Durations of the same task, measured in the app and in reference code, which does the task in the
 * simplest way.
 */
export interface ComparedDurations {
  app: number[];
  reference: number[];
}

export const computeMedian = (values: number[]): number =>
  [...values].sort((a, b) => a - b)[values.length >> 1] ?? NaN;

/**
 * Compares how long the same task takes in the app and in reference code. The app may take up to
 * `maxFactor` times as long.
 */
export const createRelativeMeasurement = (
  name: string,
  { app, reference }: ComparedDurations,
  maxFactor: number,
): Measurement => ({
  name,
  value: computeMedian(app),
  unit: 'ms',
  limit: maxFactor * computeMedian(reference),
});

/**
 * Whether a measured value exceeds its limit. Also true for NaN, which means that the measurement
 * failed.
 */
export const exceedsLimit = ({ value, limit }: Measurement): boolean => !(value <= limit);

export function printMeasurement(measurement: Measurement): void {
  const { name, value, unit, limit } = measurement;
  const columns = [
    name.padEnd(43),
    value.toFixed(1).padStart(7),
    unit.padEnd(8),
    limit.toFixed(1).padStart(7),
    exceedsLimit(measurement) ? 'over' : 'ok',
  ];
  console.log(columns.join('  '));
}
