import { waitWithTimeout, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { store, transferParamsAtom } from '@/core/state';
import type { Contact, LocalMessage, TransferAction } from '@/model';
import { toast } from '@/platform/toast';
import { getChatMessages } from '@/store';

export type TransferAnswer = 'received' | 'rejected';

/**
 * Accepts or returns a role's transfer, and passes the user's decision to the chat. The chat stores
 * all changes in one step, so that a crash cannot leave the transfer half processed. If the user
 * has already decided on another device, the earlier decision is kept. Never rejects. Resolves to
 * whether the new decision counts.
 */
export async function answerTransfer(
  { cid }: Pick<Contact, 'cid'>,
  message: LocalMessage,
  transfer: TransferAction,
  status: TransferAnswer,
): Promise<boolean> {
  const signal = getSessionSignal();
  const earlierAnswer = await fetchEarlierAnswer(cid, message);
  if (signal.aborted) return false;
  if (earlierAnswer) {
    passTransferToChat(message, earlierAnswer, { skipServerSync: true });
    toast(i18n.t(earlierAnswer.status === 'received' ? '已收款' : '已退还'));
    return false;
  }
  passTransferToChat(message, { ...transfer, status, responseTime: getServerTime() });
  return true;
}

/**
 * Passes the accepted or returned transfer to the chat. Set `skipServerSync` if the answer comes
 * from the server, which then needs no update.
 */
function passTransferToChat(
  message: LocalMessage,
  transferAction: TransferAction,
  options?: { skipServerSync: true },
): void {
  store.set(transferParamsAtom, {
    transferAction,
    updatedOriginalMessage: { ...message, content: JSON.stringify(transferAction) },
    skipServerSync: options?.skipServerSync,
  });
}

/**
 * If the user has already accepted or returned the transfer on another device, resolves to the
 * answered transfer from the server. Otherwise, or if the server does not respond, resolves to
 * `undefined`.
 */
async function fetchEarlierAnswer(
  cid: string | undefined,
  { id, createdAt }: LocalMessage,
): Promise<TransferAction | undefined> {
  if (!cid) return undefined;
  // The transfer's message is the newest message on this page. Load a few more, because several
  // messages can have the same timestamp.
  const request = getChatMessages(
    cid,
    { beforeTimestamp: createdAt + 1, limit: 5 },
    WITHOUT_ERROR_TOASTS,
  );
  const page = await waitWithTimeout(request.catch(() => undefined));
  const content = page?.messages.find(({ clientMessageId }) => clientMessageId === id)?.content;
  return content?.type === 'transfer' && content.status !== 'pending' ? content : undefined;
}
