/*
 * Checks the placeholder for unusable sizes and the borders between the units.
 */
import { formatBytes } from './formatBytes';

test.each([
  [undefined, '--'],
  [NaN, '--'],
  [0, '0 B'],
  [1023, '1023 B'],
  [1024, '1.0 KB'],
  [1536, '1.5 KB'],
  [1048576, '1.0 MB'],
])('formats %p as %s', (size, text) => expect(formatBytes(size)).toBe(text));
