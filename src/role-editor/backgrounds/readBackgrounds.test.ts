import { readBackgrounds } from './readBackgrounds';

test.each([
  ['["a","b"]', 'a', ['a', 'b']],
  ['[]', 'a', []],
  ['["a",1]', 'b', ['b']],
  ['["a"', 'b', ['b']],
  [undefined, undefined, []],
])('%s with %s means %j', (backgrounds, background, expected) => {
  expect(readBackgrounds(backgrounds, background)).toEqual(expected);
});
