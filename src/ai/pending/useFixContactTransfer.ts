import { useEffect } from 'react';
import { setContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { Contact } from '@/model';

/** A role's record that may still contain `pendingTransfers`, a field of earlier app versions. */
type ContactWithOldMoneyTransferList = Contact & { pendingTransfers?: unknown };

function clearOldMoneyTransferList(
  contact: ContactWithOldMoneyTransferList,
): ContactWithOldMoneyTransferList {
  const { pendingTransfers: _old, pendingTransferMessages, ...rest } = contact;
  return pendingTransferMessages
    ? { ...rest, pendingTransfers: [], pendingTransferMessages: [] }
    : rest;
}

function clearOldMoneyTransferListsOnce(): void {
  if (SyncStorage.getItem(STORAGE_KEYS.HAS_FIXED_TRANSFER) !== null) return;
  // Set the flag before the clean-up. Otherwise, a crash could make the clean-up run twice, and the
  // second run would remove newer transfers.
  SyncStorage.trySetItem(STORAGE_KEYS.HAS_FIXED_TRANSFER, 'true');
  setContacts((contacts) => contacts.map(clearOldMoneyTransferList));
}

/**
 * Removes the pending transfers that an earlier version of the app has stored. Runs once per
 * installation.
 */
export function useFixContactTransfer(): void {
  useEffect(clearOldMoneyTransferListsOnce, []);
}
