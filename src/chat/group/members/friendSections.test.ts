import { toFriendSections } from './friendSections';

test('names stand under the letter that they are spoken with, and all others last', () => {
  const names = [
    'Zoe',
    '3号',
    'bob',
    '张三',
    '',
    'Émile',
    'Bob',
    '  ',
    '😀',
    '白 a',
    ' alice',
    '單于',
  ];
  const friends = names.map((name, id) => ({ id: String(id), name }));
  const sections = toFriendSections(friends).map(({ title, data }) => [
    title,
    ...data.map(({ name }) => name),
  ]);
  expect(sections).toEqual([
    ['A', ' alice'],
    ['B', '白 a', 'bob', 'Bob'],
    ['D', '單于'],
    ['Z', '张三', 'Zoe'],
    ['#', '', '  ', '3号', 'Émile', '😀'],
  ]);
});
