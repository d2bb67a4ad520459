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

/** Shared by all visits of the screen, so that reopening it does not allow a second transfer. */
const sendTask = createExclusiveTask();

/**
 * The transfer screen that was opened last. While a transfer is being sent, the user may have left
 * and opened a new one.
 */
let latestScreen: { contactId?: string; isFocused: () => boolean } | undefined;

/** Resolves to whether the note passes moderation, and shows the user if it does not. */
async function checkNote(note: string): Promise<boolean> {
  try {
    const { isApproved } = await checkText(note, 'CHAT_INPUT');
    if (!isApproved) toast.error(i18n.t('转账说明包含敏感词，请修改后重试'));
    return isApproved;
  } catch (error) {
    showErrorToast(error, getFailureMessage(error, SERVER_ERROR_TEXT));
    return false;
  }
}

/** Checks a transfer, passes it to the chat with the role, and returns to that chat. */
export function useSendTransfer({ contactId, amount, note }: NewTransfer) {
  const userId = useProfile().profile.id;
  const navigation = useNavigation();
  // The screen stays visible for a moment after sending. Do not send again from there.
  const isSent = useRef(false);
  const isSending = useAtomValue(sendTask.isRunningAtom);
  useEffect(() => {
    latestScreen = { contactId, isFocused: () => navigation.isFocused() };
  }, [navigation, contactId]);

  /** Resolves to whether the transfer was passed to the chat. */
  async function send(): Promise<boolean> {
    const signal = getSessionSignal();
    const canPayReply = await checkBalance();
    if (!canPayReply) return false;
    const isNoteApproved = await checkNote(note);
    if (!isNoteApproved || signal.aborted) return false;
    const cents = toCents(amount);
    if (!cents) {
      toast.error(i18n.t('需先填写金额'));
      return false;
    }
    if (!userId || !contactId) return false;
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
    // Do not navigate if the user has already left for another screen.
    // eslint-disable-next-line house/no-late-steps -- Also closes a transfer screen that was reopened.
    if (latestScreen?.contactId === contactId && latestScreen.isFocused()) returnToChat(contactId);
    return true;
  }

  const handleSend = async () => {
    if (isSent.current) return;
    isSent.current = (await sendTask.run(send)) ?? false;
  };
  return { isSending, handleSend };
}
