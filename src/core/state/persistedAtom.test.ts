import { store } from './accountState';
import { persistedAtom, readStoredAgain } from './persistedAtom';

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
