import { buildThoughtDisplayItems, chunkThoughtRows, normalizeThoughts } from './thoughts';

test.each([
  ['shortened, in Chinese', ['我 不 該 這 麼 說 的 對 嗎 真 的 是'], ['我不該這麼說的對嗎']],
  ['shortened, in English', [` ${'so  much to say '.repeat(3)}`], ['so much to say so much to sa']],
  [
    'without blank ones, up to five',
    [' ', 'a', '', 'b', 'c', 'd', 'e', 'f'],
    ['a', 'b', 'c', 'd', 'e'],
  ],
  ['as an empty list if missing', undefined, []],
])('thoughts are shown %s', (_, thoughts, shown) => {
  expect(normalizeThoughts(thoughts)).toEqual(shown);
});

it('shows the first of the shortest thoughts in the largest font', () => {
  const items = buildThoughtDisplayItems(['longer', 'oh', 'no', 'whatever']);
  expect(items.map(({ fontSize }) => fontSize)).toEqual([18, 22, 18, 16]);
  expect(items[3]).toEqual({
    text: 'whatever',
    fontSize: 16,
    lineHeight: 20,
    opacity: 0.6,
    rotate: 3,
  });
  expect(buildThoughtDisplayItems([])).toEqual([]);
});

test.each([
  [1, [1]],
  [2, [1, 1]],
  [3, [2, 1]],
  [5, [2, 2, 1]],
])('%i thoughts are split into rows of %j', (count, rows) => {
  const items = Array.from({ length: count }, (_, index) => index);
  expect(chunkThoughtRows(items).map(({ length }) => length)).toEqual(rows);
});
