import { getFailureMessage } from '@/ai/jobs/getFailureMessage';
import { SERVER_ERROR_TEXT, showErrorToast } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { ensureMinBalanceOrShowTopUp } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { atomStore, createAtomResetOnSignOut, transferParamsAtom } from '@/core/state';
import type { TransferMessageContent } from '@/model';
import { createId } from '@/platform/ids';
import { toast } from '@/platform/toast';
import { parseAmountInCents } from './toValidAmount';

export interface NewTransfer {
  /** The id of the user who sends the money. */
  userId: string;
  /** The id of the role (an AI character) that receives the money. */
  contactId: string;
  /** The amount as the user has typed it. */
  amount: string;
  note: string;
}

/**
 * The latest transfer to each contact, by the contact's id. The transfer screen closes when this
 * value changes, so that it also closes if the user has left and reopened the screen while the
 * transfer was being sent.
 */
export const latestTransfersByContactAtom = createAtomResetOnSignOut<
  Readonly<Record<string, TransferMessageContent>>
>({});

/** Resolves to whether the note passes moderation. If not, shows a toast. Never rejects. */
async function isTransferNoteApproved(note: string): Promise<boolean> {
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
 * Posts a transfer as a message in the role's chat, even if that chat is not open.
 * `src/chat/session/posting/` listens to `transferParamsAtom` for this purpose.
 */
function sendTransferMessageToChat(
  contactId: string,
  transferAction: TransferMessageContent,
): void {
  atomStore.set(transferParamsAtom, { transferAction });
  atomStore.set(latestTransfersByContactAtom, (transfers) => ({
    ...transfers,
    [contactId]: transferAction,
  }));
}

/**
 * Checks a transfer and passes it to the chat with the role. Never rejects. If a check fails, shows
 * the reason and sends nothing, so that the user can correct the transfer.
 */
export async function sendTransfer({
  userId,
  contactId,
  amount,
  note,
}: NewTransfer): Promise<void> {
  const signal = getSessionSignal();
  // The transfer itself costs nothing, but the role's reply does, so check the balance first.
  const canPayReply = await ensureMinBalanceOrShowTopUp();
  if (!canPayReply) return;
  const isNoteApproved = await isTransferNoteApproved(note);
  if (!isNoteApproved || signal.aborted) return;
  // Check the amount last, so that the user first sees errors about the balance or the note. The
  // check of the balance does not need the amount, because only the role's reply costs money, not
  // the transfer.
  const cents = parseAmountInCents(amount);
  if (!cents) {
    toast.error(i18n.t('需先填写金额'));
    return;
  }

  sendTransferMessageToChat(contactId, {
    type: 'transfer',
    id: createId(),
    amount: cents,
    note: note.trim(),
    transferRoleId: userId,
    receiverRoleId: contactId,
    status: 'pending',
    transferTime: getServerTime(),
  });
}
