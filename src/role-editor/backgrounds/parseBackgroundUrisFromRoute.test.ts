/*
 * Checks that a valid list wins even if it is empty, and that other input falls back to
 * `background`.
 */
import { parseBackgroundUrisFromRoute } from './parseBackgroundUrisFromRoute';

test.each([
  ['["a","b"]', 'a', ['a', 'b']],
  ['[]', 'a', []],
  ['["a",1]', 'b', ['b']],
  ['["a"', 'b', ['b']],
  [undefined, undefined, []],
])('reads the parameters %s and %s as %j', (backgrounds, background, expected) => {
  expect(parseBackgroundUrisFromRoute(backgrounds, background)).toEqual(expected);
});
