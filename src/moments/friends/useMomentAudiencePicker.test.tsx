import { act, renderHook } from '@testing-library/react-native';
import { atomStore, contactsAtom, tempSelectedFriendsAtom } from '@/core/state';
import type { Contact } from '@/model';
import { useMomentAudiencePicker } from './useMomentAudiencePicker';

test('"all" affects only the listed friends, and the choice takes effect after the confirmation', () => {
  const roles = ['Noa', 'Theo', 'Leona'].map((name) => ({ id: name, name }) as Contact);
  atomStore.set(contactsAtom, roles);
  atomStore.set(tempSelectedFriendsAtom, [{ id: 'Theo', name: 'Theo as he was' }]);
  const { result } = renderHook(useMomentAudiencePicker);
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

  expect(atomStore.get(tempSelectedFriendsAtom)).toHaveLength(1);
  act(() => result.current.confirm());
  expect(atomStore.get(tempSelectedFriendsAtom)).toHaveLength(2);
});
