import { buildThoughtDisplayItems, chunkThoughtRows, normalizeThoughts } from './thoughts';

test.each([
  ['what fits of Chinese', ['我 不 該 這 麼 說 的 對 嗎 真 的 是'], ['我不該這麼說的對嗎']],
  ['what fits of English', [` ${'so  much to say '.repeat(3)}`], ['so much to say so much to sa']],
  ['no blank ones', [' ', 'a', '', 'b', 'c', 'd', 'e', 'f'], ['a', 'b', 'c', 'd', 'e']],
  ['none where there are none', undefined, []],
])('a role is seen to think %s', (_, thoughts, shown) => {
  expect(normalizeThoughts(thoughts)).toEqual(shown);
});

it('shows the first of the shortest thoughts largest', () => {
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
])('%i thoughts stand in rows of %j', (count, rows) => {
  const items = Array.from({ length: count }, (_, index) => index);
  expect(chunkThoughtRows(items).map(({ length }) => length)).toEqual(rows);
});
