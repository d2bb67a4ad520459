import { APP_CONFIG } from './appConfig';

const partsOf = (version: string) => version.split('.').slice(0, 3).map(Number);

/** 1 when the given version is newer than the running app, -1 when older, 0 when equal. */
export function compareVersion(version: string): -1 | 0 | 1 {
  const current = partsOf(APP_CONFIG.version);
  // A part that is missing or no number decides nothing: NaN is neither above nor below 0.
  const differences = partsOf(version).map((part, i) => part - (current[i] ?? NaN));
  const deciding = differences.find((difference) => difference > 0 || difference < 0) ?? 0;
  return Math.sign(deciding) as -1 | 0 | 1;
}
