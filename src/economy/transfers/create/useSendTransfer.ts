import { useNavigation } from 'expo-router';
import { useEffect, useRef } from 'react';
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
  contactId?: string;
  amount: string;
  note: string;
}

/**
 * Prevents a second transfer while a transfer is being sent, even if the user has reopened the
 * screen.
 */
const sendTransferTask = createExclusiveTask();

interface TransferScreenInfo {
  contactId?: string;
  isFocused: () => boolean;
}

/**
 * The transfer screen that was opened last. Not cleared when the screen unmounts, but an unmounted
 * screen is never focused.
 */
let latestTransferScreen: TransferScreenInfo | undefined;

/**
 * Returns from the transfer screen to the chat. Does nothing if another screen is open. The user
 * may have reopened the transfer screen while the transfer was being sent, so this function also
 * closes a transfer screen that was opened later.
 */
function closeTransferScreen(contactId: string): void {
  const isOpen = latestTransferScreen?.contactId === contactId && latestTransferScreen.isFocused();
  if (isOpen) returnToChat(contactId);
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
 * Checks a transfer and passes it to the chat with the role. Never rejects. Resolves to false if a
 * check has failed. A message has then shown the reason, and the user can correct the transfer.
 */
async function sendTransfer(
  { contactId, amount, note }: NewTransfer,
  userId: string | undefined,
): Promise<boolean> {
  const signal = getSessionSignal();
  // The transfer itself costs nothing, but the role's reply does.
  const canPayReply = await checkBalance();
  if (!canPayReply) return false;
  const isNoteApproved = await checkTransferNote(note);
  if (!isNoteApproved || signal.aborted) return false;
  const cents = toCents(amount);
  if (!cents) {
    toast.error(i18n.t('需先填写金额'));
    return false;
  }
  if (!userId || !contactId) return false;

  // The chat reads the transfer from this atom, and posts it as a message.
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
  closeTransferScreen(contactId);
  return true;
}

/** Sends a transfer when `handleSend` is called, and then returns to the chat. */
export function useSendTransfer(transfer: NewTransfer) {
  const { contactId } = transfer;
  const userId = useProfile().profile.id;
  const navigation = useNavigation();
  const isSending = useAtomValue(sendTransferTask.isRunningAtom);
  // Prevents a second transfer while the screen is closing.
  const isSent = useRef(false);

  useEffect(() => {
    latestTransferScreen = { contactId, isFocused: () => navigation.isFocused() };
  }, [navigation, contactId]);

  /** Never rejects. */
  async function handleSend(): Promise<void> {
    if (isSent.current) return;
    const hasSent = await sendTransferTask.run(() => sendTransfer(transfer, userId));
    isSent.current = hasSent === true;
  }
  return { isSending, handleSend };
}
