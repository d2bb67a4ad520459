import { useEffect } from 'react';
import { setContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { Contact } from '@/model';

/** Earlier versions kept a role's transfers in a field of their own. */
type StoredContact = Contact & { pendingTransfers?: unknown };

function forgetOldTransfers(contact: StoredContact): StoredContact {
  const { pendingTransfers: _old, pendingTransferMessages, ...rest } = contact;
  return pendingTransferMessages
    ? { ...rest, pendingTransfers: [], pendingTransferMessages: [] }
    : rest;
}

function fixContactTransfers(): void {
  if (SyncStorage.getItem(STORAGE_KEYS.HAS_FIXED_TRANSFER) !== null) return;
  // First, so that a clean-up that was cut off does not take later transfers with it.
  SyncStorage.note(STORAGE_KEYS.HAS_FIXED_TRANSFER, 'true');
  setContacts((contacts) => contacts.map(forgetOldTransfers));
}

/** Clears, once for each installation, the lists of waiting transfers of an earlier version. */
export function useFixContactTransfer(): void {
  useEffect(fixContactTransfers, []);
}
