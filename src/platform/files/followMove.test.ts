import { followMove } from './followMove';

const iphone = (id: string, name = '') =>
  `file:///var/mobile/Containers/Data/Application/${id}/Documents/${name}`;

test.each([
  ['a sound from before an update', iphone('OLD', 'a/b.aac'), iphone('NEW', 'a/b.aac')],
  ['what lies elsewhere', 'file:///var/mobile/tmp/b.aac', 'file:///var/mobile/tmp/b.aac'],
  ['a remote one', 'https://a.test/b.aac', 'https://a.test/b.aac'],
])('an updated app finds %s', (_, stored, found) =>
  expect(followMove(stored, iphone('NEW'))).toBe(found),
);

test('on Android nothing moves', () => {
  const uri = 'file:///data/user/0/app/files/a.aac';
  expect(followMove(uri, 'file:///data/user/0/app/files/')).toBe(uri);
});
