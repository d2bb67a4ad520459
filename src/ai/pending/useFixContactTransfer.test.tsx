import { renderHook } from '@testing-library/react-native';
import { getContacts, setContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { Contact } from '@/model';
import { useFixContactTransfer } from './useFixContactTransfer';

it('clears the transfers of earlier versions once', () => {
  SyncStorage.removeItem(STORAGE_KEYS.HAS_FIXED_TRANSFER);
  const roles = [
    { id: 'role', name: 'Mio', pendingTransfers: [1], pendingTransferMessages: [{ id: 'old' }] },
    { id: 'other', name: 'Kit', pendingTransfers: [1] },
  ] as unknown as Contact[];
  setContacts(() => roles);
  renderHook(useFixContactTransfer);
  expect(getContacts()).toEqual([
    { id: 'role', name: 'Mio', pendingTransfers: [], pendingTransferMessages: [] },
    { id: 'other', name: 'Kit' },
  ]);
  setContacts(() => roles);
  renderHook(useFixContactTransfer);
  expect(getContacts()).toBe(roles);
});
