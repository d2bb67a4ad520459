import { act, renderHook } from '@testing-library/react-native';
import { contactsAtom, store, tempSelectedFriendsAtom } from '@/core/state';
import type { Contact } from '@/model';
import { useFriendChoice } from './useFriendChoice';

test('"all" affects only the listed friends, and the choice takes effect after the confirmation', () => {
  const roles = ['Noa', 'Theo', 'Leona'].map((name) => ({ id: name, name }) as Contact);
  store.set(contactsAtom, roles);
  store.set(tempSelectedFriendsAtom, [{ id: 'Theo', name: 'Theo as he was' }]);
  const { result } = renderHook(useFriendChoice);
  const chosen = () => result.current.chosen.map(({ name }) => name);

  act(() => result.current.setSearch('NO'));
  act(() => result.current.toggleAll());
  expect(chosen()).toEqual(['Theo as he was', 'Noa']);
  act(() => result.current.setSearch('o'));
  act(() => result.current.toggleAll());
  expect(chosen()).toEqual(['Theo as he was', 'Noa', 'Leona']);
  act(() => result.current.setSearch('no'));
  expect(result.current.isAllChosen).toBe(true);
  act(() => result.current.toggleAll());
  expect(chosen()).toEqual(['Theo as he was', 'Leona']);

  expect(store.get(tempSelectedFriendsAtom)).toHaveLength(1);
  act(() => result.current.confirm());
  expect(store.get(tempSelectedFriendsAtom)).toHaveLength(2);
});
