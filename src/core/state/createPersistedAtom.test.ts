import { atomStore } from './accountState';
import { createPersistedAtom, readStoredJson, reloadPersistedAtom } from './createPersistedAtom';

test('reloading an atom after its stored text was changed keeps that change', () => {
  const sizes = createPersistedAtom<Record<string, number>>('sizes', {});
  atomStore.set(sizes, { a: 1 });
  localStorage.setItem('sizes', '{"a":7}');
  reloadPersistedAtom('sizes');
  reloadPersistedAtom('a key without an atom');
  atomStore.set(sizes, (all) => ({ ...all, b: 2 }));
  expect(JSON.parse(localStorage.getItem('sizes')!)).toEqual({ a: 7, b: 2 });

  localStorage.removeItem('sizes');
  reloadPersistedAtom('sizes');
  expect(atomStore.get(sizes)).toEqual({});
});

test.each([
  ['{"a":', {}, {}],
  ['null', [], []],
  ['{"0":1}', [], []],
  ['[1]', {}, {}],
  ['7', 'text', 'text'],
  ['[1]', [], [1]],
  ['null', null, null],
  ['7', null, 7],
])('the stored text %s with the fallback %j is read as %j', (text, fallback, expected) => {
  localStorage.setItem('corrupt', text);
  expect(readStoredJson<unknown>('corrupt', fallback)).toEqual(expected);
});
