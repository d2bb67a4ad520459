import { renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { apiClient } from '@/core/api';
import { setContacts } from '@/core/state';
import type { LocalMessage } from '@/model';
import { isFavorited } from '@/store/favorites';
import { SyncService } from '@/store/sync';
import { MessageContext } from '../MessageContext';
import { useFavoriteToggle } from './useFavoriteToggle';

test('a pending message is sent to the server before it becomes a favorite', async () => {
  const mika = { id: 'mika', name: 'Mika', cid: 'c1' };
  setContacts(() => [mika]);
  const message: LocalMessage = {
    id: 'm1',
    role: 'assistant',
    content: 'hi',
    createdAt: 1,
    syncStatus: 'pending',
  };
  let isOnServer = false;
  jest.spyOn(SyncService, 'syncMessage').mockImplementation(async () => (isOnServer = true));
  jest.spyOn(apiClient, 'post').mockImplementation(async () => {
    if (!isOnServer) throw new Error('MessageNotFound');
    return {} as never;
  });
  const wrapper = ({ children }: PropsWithChildren) => (
    <MessageContext value={{ message, contact: mika }}>{children}</MessageContext>
  );
  const { result } = renderHook(() => useFavoriteToggle({ type: 'text', content: 'hi' }), {
    wrapper,
  });
  result.current();
  await waitFor(() => expect(isFavorited('m1')).toBe(true));
});
