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
 * Returns `handleSend`, which sends a transfer. The screen closes when the transfer is sent.
 *
 * If the user leaves and reopens the screen while the transfer is being sent, the reopened screen
 * must close, too. So each screen stores the number of sent transfers when it opens, and closes
 * when this number has increased.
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
