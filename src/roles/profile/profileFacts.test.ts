import { formatAgeHeightAndBirthday, splitIdentityTags } from './profileFacts';

const translate = (key: string) => (key === '岁' ? ' years old' : key);

test.each([
  [{}, []],
  [{ age: ' ', height: '  ', birthday: ' ' }, []],
  [
    { age: ' 27 ', height: '168', birthday: '06-15' },
    ['27 years old', '168cm', 'Jun 15', '双子座'],
  ],
  [{ height: '170 CM' }, ['170CM']],
  [{ height: '1 7 0' }, ['1 7 0cm']],
  [{ birthday: 'in spring' }, ['in spring']],
])('shows the facts %j as %j', (facts, expected) => {
  expect(formatAgeHeightAndBirthday(facts, 'en', translate)).toEqual(expected);
});

test.each([
  ['学生、画家, 歌手', '学生/画家/歌手'],
  ['Botanist ／ Night owl，,', 'Botanist/Night owl'],
  [' 、', ''],
  [undefined, ''],
])('splits the identity %j into %j', (identity, expected) => {
  expect(splitIdentityTags(identity).join('/')).toBe(expected);
});
