import { EVERYONE_OPTION, toggleFriend } from './toggleFriend';

const [mia, leo, zoe] = ['mia', 'leo', 'zoe'].map((id) => ({ id, name: id })) as [
  typeof EVERYONE_OPTION,
  typeof EVERYONE_OPTION,
  typeof EVERYONE_OPTION,
];

test.each([
  ['a new role is added at the end', [mia], leo, [mia, leo]],
  ['a second press removes a role', [mia, leo], mia, [leo]],
  ['too many roles are refused', [mia, leo], zoe, null],
  ['everyone replaces single roles', [mia, leo], EVERYONE_OPTION, [EVERYONE_OPTION]],
  ['a role replaces everyone', [EVERYONE_OPTION], mia, [mia]],
  ['a second press removes everyone', [EVERYONE_OPTION], EVERYONE_OPTION, []],
])('%s', (_, selection, pressed, expected) => {
  expect(toggleFriend(selection, pressed, 2)).toEqual(expected);
});
