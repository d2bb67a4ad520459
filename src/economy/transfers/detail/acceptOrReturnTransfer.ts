import { waitWithTimeout, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { atomStore, transferParamsAtom } from '@/core/state';
import type { Contact, LocalMessage, TransferMessageContent } from '@/model';
import { toast } from '@/platform/toast';
import { getChatMessages } from '@/store';

/** The new status of the transfer: "received" accepts the money, and "rejected" returns it. */
export type TransferDecision = 'received' | 'rejected';

/**
 * Accepts or returns the money that a role has sent. Resolves to false if the decision had no
 * effect: the user has signed out, or has already decided on another device. Never rejects.
 */
export async function acceptOrReturnTransfer(
  { cid }: Pick<Contact, 'cid'>,
  message: LocalMessage,
  transfer: TransferMessageContent,
  decision: TransferDecision,
): Promise<boolean> {
  const signal = getSessionSignal();
  const decidedTransfer = await fetchTransferUnlessPending(cid, message);
  if (signal.aborted) return false;
  if (decidedTransfer) {
    updateTransferMessageInChat(message, decidedTransfer, { skipServerSync: true });
    toast(i18n.t(decidedTransfer.status === 'received' ? '已收款' : '已退还'));
    return false;
  }
  updateTransferMessageInChat(message, {
    ...transfer,
    status: decision,
    responseTime: getServerTime(),
  });
  return true;
}

/**
 * Passes the user's decision about a transfer and the updated message to the chat in one step. With
 * two steps, a crash in between could lose one of the two changes.
 */
function updateTransferMessageInChat(
  message: LocalMessage,
  transferAction: TransferMessageContent,
  options?: { skipServerSync: true },
): void {
  atomStore.set(transferParamsAtom, {
    transferAction,
    updatedOriginalMessage: { ...message, content: JSON.stringify(transferAction) },
    skipServerSync: options?.skipServerSync,
  });
}

/**
 * Checks whether the user has already accepted or returned the transfer on another device. If so,
 * resolves to the server's copy of the transfer. Resolves to `undefined` if the transfer is still
 * pending or the server does not respond.
 */
async function fetchTransferUnlessPending(
  cid: string | undefined,
  { id, createdAt }: LocalMessage,
): Promise<TransferMessageContent | undefined> {
  if (!cid) return undefined;
  // Fetch several messages, because the transfer may not be the only message with this time.
  const request = getChatMessages(
    cid,
    { beforeTimestamp: createdAt + 1, limit: 5 },
    WITHOUT_ERROR_TOASTS,
  );
  const page = await waitWithTimeout(request.catch(() => undefined));
  const content = page?.messages.find(({ clientMessageId }) => clientMessageId === id)?.content;
  return content?.type === 'transfer' && content.status !== 'pending' ? content : undefined;
}
