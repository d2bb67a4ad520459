import { getServerTime } from '@/core/api/serverTime';
import { hasBalanceOrShowToast } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { getUserId } from '@/core/profile';
import { createId } from '@/platform/ids';
import { toast } from '@/platform/toast';
import { showFailureReason } from '../../showFailureReason';
import { postNewTransfer } from '../postTransferToChat';
import { parseAmountToCents } from './toValidAmount';

export interface NewTransfer {
  /** The id of the role (an AI character) that receives the money. */
  contactId: string;
  /** The amount as the user has typed it. */
  amount: string;
  note: string;
}

/** Resolves to whether the note passes moderation. If not, shows a toast. Never rejects. */
async function isTransferNoteApproved(note: string): Promise<boolean> {
  try {
    const { isApproved } = await checkText(note, 'CHAT_INPUT');
    if (!isApproved) toast.error(i18n.t('转账说明包含敏感词，请修改后重试'));
    return isApproved;
  } catch (error) {
    showFailureReason(error);
    return false;
  }
}

/**
 * Checks a transfer, and posts it to the chat. If a check fails, shows the reason and resolves to
 * false.
 */
export async function sendTransfer({ contactId, amount, note }: NewTransfer): Promise<boolean> {
  const signal = getSessionSignal();
  const userId = getUserId();
  // The transfer itself costs nothing, whatever its amount. But the role replies to the transfer, and
  // the reply costs Pirra (the in-app currency).
  const canPayReply = await hasBalanceOrShowToast();
  if (!canPayReply) return false;
  const isNoteApproved = await isTransferNoteApproved(note);
  if (!isNoteApproved || signal.aborted) return false;
  const cents = parseAmountToCents(amount);
  if (!cents) {
    toast.error(i18n.t('需先填写金额'));
    return false;
  }

  postNewTransfer({
    type: 'transfer',
    id: createId(),
    amount: cents,
    note: note.trim(),
    transferRoleId: userId,
    receiverRoleId: contactId,
    status: 'pending',
    transferTime: getServerTime(),
  });
  return true;
}
