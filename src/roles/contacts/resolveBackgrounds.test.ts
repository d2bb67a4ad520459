import { resolveBackgrounds } from './resolveBackgrounds';

it.each([
  [{ backgrounds: ['', 3, 'a', 'b'], avatar: 'c' }, ['a', 'b']],
  [{ backgrounds: [''], background: 'a', avatar: 'c' }, ['a']],
  [{ backgrounds: null, background: '', avatar: 'c' }, ['c']],
  [{ avatar: 7 }, []],
])('the backgrounds of %j are %j', (role, pictures) =>
  expect(resolveBackgrounds(role)).toEqual(pictures),
);
