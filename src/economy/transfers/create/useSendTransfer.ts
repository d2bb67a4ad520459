import { EventEmitter } from 'eventemitter3';
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { getFailureMessage } from '@/ai/jobs/getFailureMessage';
import { SERVER_ERROR_TEXT, showErrorToast } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { checkBalance } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { useProfile } from '@/core/profile';
import { createExclusiveTask, store, transferParamsAtom, useAtomValue } from '@/core/state';
import { createId } from '@/platform/ids';
import { toast } from '@/platform/toast';
import { returnToChat } from '../returnToChat';
import { toCents } from './cleanAmount';

interface NewTransfer {
  contactId: string;
  amount: string;
  note: string;
}

/**
 * Prevents a second transfer while a transfer is being sent, even if the user has reopened the
 * screen.
 */
const sendTransferTask = createExclusiveTask();

/** Emits "sent" with the id of the receiver after a transfer was passed to the chat. */
const transferEvents = new EventEmitter<{ sent: [contactId: string] }>();

/**
 * Returns to the chat after a transfer to the contact was sent, as soon as this screen is in front.
 * Also handles transfers from an earlier visit to the screen, because a transfer continues when its
 * screen closes. Returns whether a transfer was sent since this screen was opened.
 */
function useReturnToChatAfterTransfer(contactId: string | undefined): boolean {
  const [isSent, setIsSent] = useState(false);
  useEffect(() => {
    const handleSent = (receiverId: string) => {
      if (receiverId === contactId) setIsSent(true);
    };
    transferEvents.on('sent', handleSent);
    return () => {
      transferEvents.off('sent', handleSent);
    };
  }, [contactId]);

  useFocusEffect(
    useCallback(() => {
      if (isSent && contactId) returnToChat(contactId);
    }, [isSent, contactId]),
  );
  return isSent;
}

/** Resolves to whether the note passes moderation. If not, shows a toast. Never rejects. */
async function checkTransferNote(note: string): Promise<boolean> {
  try {
    const { isApproved } = await checkText(note, 'CHAT_INPUT');
    if (!isApproved) toast.error(i18n.t('转账说明包含敏感词，请修改后重试'));
    return isApproved;
  } catch (error) {
    showErrorToast(error, getFailureMessage(error, SERVER_ERROR_TEXT));
    return false;
  }
}

/**
 * Checks a transfer and passes it to the chat with the role (an AI character). Never rejects. If a
 * check fails, shows the reason and resolves to false, and the user can correct the transfer.
 */
async function sendTransfer(
  { contactId, amount, note }: NewTransfer,
  userId: string,
): Promise<boolean> {
  const signal = getSessionSignal();
  // The transfer itself costs nothing, but the role's reply does, so check the balance first.
  const canPayReply = await checkBalance();
  if (!canPayReply) return false;
  const isNoteApproved = await checkTransferNote(note);
  if (!isNoteApproved || signal.aborted) return false;
  const cents = toCents(amount);
  if (!cents) {
    toast.error(i18n.t('需先填写金额'));
    return false;
  }

  // The chat reads the transfer from this atom, and sends it as a message.
  store.set(transferParamsAtom, {
    transferAction: {
      type: 'transfer',
      id: createId(),
      amount: cents,
      note: note.trim(),
      transferRoleId: userId,
      receiverRoleId: contactId,
      status: 'pending',
      transferTime: getServerTime(),
    },
  });
  transferEvents.emit('sent', contactId);
  return true;
}

/**
 * Sends a transfer when `handleSend` is called, and then returns to the chat. Sends nothing if
 * `contactId` is missing, which only happens if the user has opened an incomplete link.
 */
export function useSendTransfer({
  contactId,
  amount,
  note,
}: Omit<NewTransfer, 'contactId'> & { contactId?: string }) {
  const userId = useProfile().profile.id;
  const isSending = useAtomValue(sendTransferTask.isRunningAtom);
  const isSent = useReturnToChatAfterTransfer(contactId);
  // Whether a transfer was sent. Unlike `isSent`, this changes without a render, so it also
  // prevents a second transfer after a double press.
  const hasSent = useRef(false);

  /** Never rejects. */
  async function handleSend(): Promise<void> {
    // Ignore further presses after a transfer was sent, because the screen is about to close.
    if (!contactId || !userId || isSent || hasSent.current) return;
    const transfer = { contactId, amount, note };
    const wasPassedToChat = await sendTransferTask.run(() => sendTransfer(transfer, userId));
    if (wasPassedToChat) hasSent.current = true;
  }
  return { isSending, handleSend };
}
