import { EVERYONE_ENTRY, toggleFriend } from './toggleFriend';

const [mia, leo, zoe] = ['mia', 'leo', 'zoe'].map((id) => ({ id, name: id })) as [
  typeof EVERYONE_ENTRY,
  typeof EVERYONE_ENTRY,
  typeof EVERYONE_ENTRY,
];

test.each([
  ['a new role is added at the end', [mia], leo, [mia, leo]],
  ['a second press removes a role', [mia, leo], mia, [leo]],
  ['too many roles are refused', [mia, leo], zoe, null],
  ['everyone replaces single roles', [mia, leo], EVERYONE_ENTRY, [EVERYONE_ENTRY]],
  ['a role replaces everyone', [EVERYONE_ENTRY], mia, [mia]],
  ['a second press removes everyone', [EVERYONE_ENTRY], EVERYONE_ENTRY, []],
])('%s', (_, selection, pressed, expected) => {
  expect(toggleFriend(selection, pressed, 2)).toEqual(expected);
});
