import { groupRolesByFirstLetter } from './rolePickerSections';

test('Chinese names are sorted by their pinyin, and names without a letter come last', () => {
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
  const roles = names.map((name, id) => ({ id: String(id), name }));
  const sections = groupRolesByFirstLetter(roles).map(({ title, data }) => [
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
