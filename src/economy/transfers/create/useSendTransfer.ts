import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { runInBackground } from '@/core/diagnostics';
import { useProfile } from '@/core/profile';
import { atomStore, createAtomResetOnSignOut, createTaskLock, useAtomValue } from '@/core/state';
import { returnToChat } from '../returnToChat';
import { sendTransfer } from './sendTransfer';

/** Allows only one transfer at a time, whichever role receives it. */
const transferSendingLock = createTaskLock();

/** How many transfers the user has sent to each role since the app started, by the role's id. */
const sentTransferCountsAtom = createAtomResetOnSignOut<Readonly<Record<string, number>>>({});

interface TransferForm {
  /** The id of the role that receives the money. */
  contactId: string;
  amount: string;
  note: string;
}

/**
 * Sends a transfer, and closes the screen when the number of sent transfers has increased. This
 * also closes a screen that was reopened while the transfer was being sent.
 */
export function useSendTransfer({ contactId, amount, note }: TransferForm) {
  const userId = useProfile().profile.id;
  const isSending = useAtomValue(transferSendingLock.isRunningAtom);
  const sentCount = useAtomValue(sentTransferCountsAtom)[contactId] ?? 0;
  const [sentCountAtOpening] = useState(sentCount);
  const isSent = sentCount > sentCountAtOpening;

  useFocusEffect(
    useCallback(() => {
      if (isSent) returnToChat(contactId);
    }, [isSent, contactId]),
  );

  async function sendUnlessSent(): Promise<void> {
    const isSignedOut = !userId;
    // Read the atom, because the user may press the button again before the next render.
    const currentCount = atomStore.get(sentTransferCountsAtom)[contactId] ?? 0;
    if (isSignedOut || currentCount > sentCountAtOpening) return;
    const isPosted = await sendTransfer({ userId, contactId, amount, note });
    if (!isPosted) return;
    atomStore.set(sentTransferCountsAtom, (counts) => ({
      ...counts,
      [contactId]: currentCount + 1,
    }));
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
