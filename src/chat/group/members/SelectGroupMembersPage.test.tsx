import { fireEvent, screen } from '@testing-library/react-native';
import { renderRouter } from 'expo-router/testing-library';
import { atomStore, groupsAtom, setContacts } from '@/core/state';
import type { ChatGroup } from '@/model';
import { toast } from '@/platform/toast';
import { ThemeProvider } from '@/ui/theme';
import { SelectGroupMembersPage } from './SelectGroupMembersPage';

jest.mock('@/core/profile', () => ({ useProfile: () => ({ profile: {} }) }));
// Jest does not support the dynamic import of `RolePickerList`.
jest.mock('@/platform/lazy-import', () => ({
  importCodeChunkWithRetry: async () => jest.requireActual('./RolePickerList'),
}));
// Replace this component, because Jest cannot run its animations.
jest.mock('./RolePickerFooter', () => ({ RolePickerFooter: () => null }));

test('only as many roles can be invited as the group has free places', async () => {
  const showError = jest.spyOn(toast, 'error').mockReturnValue('');
  const members = ['a', 'b', 'c', 'd'].map((roleId) => ({ roleId, name: roleId }));
  atomStore.set(groupsAtom, [{ id: 'g', cid: 'room', members } as unknown as ChatGroup]);
  setContacts(() => ['a', 'Mia', 'Leo'].map((name) => ({ id: name, name })));
  renderRouter(
    { index: SelectGroupMembersPage },
    { initialUrl: '/?groupId=g', wrapper: ThemeProvider },
  );
  expect(await screen.findAllByRole('checkbox')).toHaveLength(2);
  fireEvent.press(screen.getByRole('checkbox', { name: 'Mia' }));
  fireEvent.press(screen.getByRole('checkbox', { name: 'Leo' }));
  expect(showError).toHaveBeenCalledWith('You can choose up to 1 characters', expect.anything());
});
