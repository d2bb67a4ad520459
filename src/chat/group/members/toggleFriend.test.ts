import { EVERYONE, toggleFriend } from './toggleFriend';

const [mia, leo, zoe] = ['mia', 'leo', 'zoe'].map((id) => ({ id, name: id })) as [
  typeof EVERYONE,
  typeof EVERYONE,
  typeof EVERYONE,
];

test.each([
  ['a role comes last', [mia], leo, [mia, leo]],
  ['a second press takes it away', [mia, leo], mia, [leo]],
  ['there is no room', [mia, leo], zoe, null],
  ['everyone replaces single roles', [mia, leo], EVERYONE, [EVERYONE]],
  ['a role replaces everyone', [EVERYONE], mia, [mia]],
  ['everyone twice is nobody', [EVERYONE], EVERYONE, []],
])('%s', (_, selection, pressed, expected) => {
  expect(toggleFriend(selection, pressed, 2)).toEqual(expected);
});
