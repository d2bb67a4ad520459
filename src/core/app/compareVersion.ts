import { APP_CONFIG } from './appConfig';

const parseVersionNumbers = (version: string) => version.split('.').slice(0, 3).map(Number);

/**
 * Returns 1 if the version is newer than the running app, -1 if it is older, and 0 if it is the
 * same.
 */
export function compareVersion(version: string): -1 | 0 | 1 {
  const current = parseVersionNumbers(APP_CONFIG.version);
  // Compare only the numbers that both versions have, so that "1.2" equals "1.2.5". A missing
  // number becomes NaN, for which both comparisons below are false.
  const differences = parseVersionNumbers(version).map((part, i) => part - (current[i] ?? NaN));
  const firstDifference = differences.find((difference) => difference > 0 || difference < 0) ?? 0;
  return Math.sign(firstDifference) as -1 | 0 | 1;
}
