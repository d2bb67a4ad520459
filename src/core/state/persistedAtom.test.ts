import { store } from './accountState';
import { persistedAtom, readStoredAgain, readStoredJson } from './persistedAtom';

test('a text that was changed under its key outlives the next change of the app', () => {
  const sizes = persistedAtom<Record<string, number>>('sizes', {});
  store.set(sizes, { a: 1 });
  localStorage.setItem('sizes', '{"a":7}');
  readStoredAgain('sizes');
  readStoredAgain('a key without an atom');
  store.set(sizes, (all) => ({ ...all, b: 2 }));
  expect(JSON.parse(localStorage.getItem('sizes')!)).toEqual({ a: 7, b: 2 });

  localStorage.removeItem('sizes');
  readStoredAgain('sizes');
  expect(store.get(sizes)).toEqual({});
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
])('%s is read where %j stands otherwise: %j', (text, fallback, read) => {
  localStorage.setItem('damaged', text);
  expect(readStoredJson<unknown>('damaged', fallback)).toEqual(read);
});
