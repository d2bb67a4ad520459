import { useEffect } from 'react';
import { setContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { Contact } from '@/model';

/**
 * A role's record, possibly from an earlier version of the app, which stored transfers in
 * `pendingTransfers`.
 */
type LegacyContact = Contact & { pendingTransfers?: unknown };

function removeLegacyMoneyTransfers(contact: LegacyContact): LegacyContact {
  const { pendingTransfers: _old, pendingTransferMessages, ...rest } = contact;
  return pendingTransferMessages
    ? { ...rest, pendingTransfers: [], pendingTransferMessages: [] }
    : rest;
}

function removeLegacyMoneyTransfersOnce(): void {
  if (SyncStorage.getItem(STORAGE_KEYS.HAS_FIXED_TRANSFER) !== null) return;
  // Set the flag before the clean-up. Otherwise, a crash could make the clean-up run twice, and the
  // second run would remove newer transfers.
  SyncStorage.note(STORAGE_KEYS.HAS_FIXED_TRANSFER, 'true');
  setContacts((contacts) => contacts.map(removeLegacyMoneyTransfers));
}

/**
 * Removes the pending transfers that an earlier version of the app has stored. Runs once per
 * installation.
 */
export function useFixContactTransfer(): void {
  useEffect(removeLegacyMoneyTransfersOnce, []);
}
