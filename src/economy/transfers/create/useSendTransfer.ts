import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { useProfile } from '@/core/profile';
import { atomStore, createTaskLock, useAtomValue } from '@/core/state';
import type { TransferMessageContent } from '@/model';
import { returnToChat } from '../returnToChat';
import { latestTransfersByContactAtom, sendTransfer } from './sendTransfer';

/**
 * Prevents a second transfer while a transfer is being sent, even if the user has reopened the
 * screen.
 */
const transferSendingLock = createTaskLock();

interface TransferForm {
  /** Undefined only if the user has opened an incomplete link. The form then sends nothing. */
  contactId?: string;
  amount: string;
  note: string;
}

/**
 * Returns `handleSend`, which sends a transfer. The screen closes when the transfer is sent.
 *
 * The user may leave and reopen the screen while the transfer is being sent. The reopened screen
 * must then close, too. So all screens learn of a sent transfer from `latestTransfersByContactAtom`,
 * and not from the result of `sendTransfer`.
 */
export function useSendTransfer({ contactId = '', amount, note }: TransferForm) {
  const userId = useProfile().profile.id;
  const isSending = useAtomValue(transferSendingLock.isRunningAtom);

  const latestTransfer = useAtomValue(latestTransfersByContactAtom)[contactId];
  const [transferAtOpening] = useState(latestTransfer);
  const wasSentSinceOpening = (transfer: TransferMessageContent | undefined): boolean =>
    transfer !== undefined && transfer !== transferAtOpening;

  const isSent = wasSentSinceOpening(latestTransfer);
  useFocusEffect(
    useCallback(() => {
      if (isSent) returnToChat(contactId);
    }, [isSent, contactId]),
  );

  /** Sends the transfer. Never rejects, so callers need no `catch`. */
  async function handleSend(): Promise<void> {
    if (!contactId || !userId) return;
    // Ignore further presses after a transfer was sent, because the screen is about to close. Read
    // the atom, because `isSent` changes only with the next render.
    const newestTransfer = atomStore.get(latestTransfersByContactAtom)[contactId];
    if (wasSentSinceOpening(newestTransfer)) return;
    await transferSendingLock.run(() => sendTransfer({ userId, contactId, amount, note }));
  }
  return { isSending, handleSend };
}
