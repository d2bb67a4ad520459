import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { runInBackground } from '@/core/diagnostics';
import { atomStore, createAtomResetOnSignOut, createTaskLock, useAtomValue } from '@/core/state';
import { returnToChat } from '../returnToChat';
import { sendTransfer, type NewTransfer } from './sendTransfer';

/** Allows only one transfer at a time, whichever role receives it. */
const transferSendingLock = createTaskLock();

/** The last transfer to each role since the app started, by the role's id. */
const lastTransfersAtom = createAtomResetOnSignOut<Readonly<Record<string, NewTransfer>>>({});

/**
 * Sends a transfer, and then closes the screen. If the user has closed and reopened the screen while
 * the transfer was being sent, this also closes the new screen.
 */
export function useSendTransfer(transfer: NewTransfer) {
  const { contactId } = transfer;
  const isSending = useAtomValue(transferSendingLock.isRunningAtom);
  const lastTransfer = useAtomValue(lastTransfersAtom)[contactId];
  const [lastTransferAtOpening] = useState(lastTransfer);
  const isSent = lastTransfer !== lastTransferAtOpening;

  useFocusEffect(
    useCallback(() => {
      if (isSent) returnToChat(contactId);
    }, [isSent, contactId]),
  );

  async function sendUnlessSent(): Promise<void> {
    // Read the atom, because the user may press the button again before the next render.
    const isAlreadySent = atomStore.get(lastTransfersAtom)[contactId] !== lastTransferAtOpening;
    if (isAlreadySent) return;
    const isPosted = await sendTransfer(transfer);
    if (!isPosted) return;
    atomStore.set(lastTransfersAtom, (transfers) => ({ ...transfers, [contactId]: transfer }));
  }

  return {
    isSending,
    handleSend(): void {
      runInBackground(transferSendingLock.run(sendUnlessSent), {
        module: 'transfers',
        operation: 'send',
      });
    },
  };
}
