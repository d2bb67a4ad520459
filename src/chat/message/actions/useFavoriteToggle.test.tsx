import { renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { apiClient } from '@/core/api';
import { setContacts } from '@/core/state';
import type { LocalMessage } from '@/model';
import { isFavorited } from '@/store/favorites';
import { SyncService } from '@/store/sync';
import { MessageContext } from '../MessageContext';
import { useFavoriteToggle } from './useFavoriteToggle';

test('a message that is still on its way to the server can be kept', async () => {
  const mika = { id: 'mika', name: 'Mika', cid: 'c1' };
  setContacts(() => [mika]);
  const message: LocalMessage = {
    id: 'm1',
    role: 'assistant',
    content: 'hi',
    createdAt: 1,
    syncStatus: 'pending',
  };
  let isThere = false;
  jest.spyOn(SyncService, 'syncMessage').mockImplementation(async () => (isThere = true));
  jest.spyOn(apiClient, 'post').mockImplementation(async () => {
    if (!isThere) throw new Error('MessageNotFound');
    return {} as never;
  });
  const wrapper = ({ children }: PropsWithChildren) => (
    <MessageContext value={{ message, contact: mika, editMessage: () => undefined }}>
      {children}
    </MessageContext>
  );
  const { result } = renderHook(() => useFavoriteToggle('text', 'hi'), { wrapper });
  result.current();
  await waitFor(() => expect(isFavorited('m1')).toBe(true));
});
