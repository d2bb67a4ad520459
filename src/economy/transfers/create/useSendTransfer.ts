import { useNavigation } from 'expo-router';
import { useEffect, useRef } from 'react';
import { getFailureWords } from '@/ai/jobs/getFailureWords';
import { SERVER_TROUBLE, tellOnce } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { hasMoreThan } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { useProfile } from '@/core/profile';
import { oneAtATime, store, transferParamsAtom, useAtomValue } from '@/core/state';
import { createId } from '@/platform/ids';
import { toast } from '@/platform/toast';
import { returnToChat } from '../returnToChat';
import { toCents } from './cleanAmount';

interface NewTransfer {
  contactId?: string;
  amount: string;
  note: string;
}

/** Whoever leaves the page and opens it again meanwhile must not send a second one. */
const sending = oneAtATime();

/** The page that was opened last, which may be another one than that which sends. */
let newestPage: { contactId?: string; isFocused: () => boolean } | undefined;

/** Whether the note may be sent. The user reads why not. */
async function isApproved(note: string): Promise<boolean> {
  try {
    if ((await checkText(note, 'CHAT_INPUT')).isApproved) return true;
  } catch (error) {
    tellOnce(error, getFailureWords(error, SERVER_TROUBLE));
    return false;
  }
  toast.error(i18n.t('转账说明包含敏感词，请修改后重试'));
  return false;
}

/** Hands a transfer to its chat, once, and goes back there. */
export function useSendTransfer({ contactId, amount, note }: NewTransfer) {
  const userId = useProfile().profile.id;
  const navigation = useNavigation();
  const isSent = useRef(false);
  const isSending = useAtomValue(sending.isRunningAtom);
  useEffect(() => {
    newestPage = { contactId, isFocused: () => navigation.isFocused() };
  }, [navigation, contactId]);

  /** Answers whether the chat has it. */
  async function send(): Promise<boolean> {
    const signal = getSessionSignal();
    const isFine = (await hasMoreThan()) && (await isApproved(note));
    if (!isFine || signal.aborted) return false;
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
    // Who has left meanwhile is where they want to be.
    // eslint-disable-next-line house/no-late-steps -- A page that was opened again leaves, too.
    if (newestPage?.contactId === contactId && newestPage.isFocused()) returnToChat(contactId);
    return true;
  }

  const handleSend = async () => {
    if (isSent.current) return;
    isSent.current = (await sending.run(send)) ?? false;
  };
  return { isSending, handleSend };
}
