import { waitWithTimeout, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import type { Contact, LocalMessage, TransferMessageContent } from '@/model';
import { toast } from '@/platform/toast';
import { getChatMessages } from '@/store';
import { postTransferResponse } from '../postTransferToChat';

/** The new status of the transfer: "received" accepts the money, and "rejected" returns it. */
export type TransferDecision = 'received' | 'rejected';

type TransferDecisionOutcome =
  /** The decision was posted to the chat. */
  | 'posted'
  /**
   * The user had already accepted or returned the transfer on another device. This device now shows
   * that decision.
   */
  | 'alreadyDecided'
  | 'signedOut';

export async function acceptOrReturnTransfer(
  { cid }: Pick<Contact, 'cid'>,
  message: LocalMessage,
  transfer: TransferMessageContent,
  decision: TransferDecision,
): Promise<TransferDecisionOutcome> {
  const signal = getSessionSignal();
  const serverTransfer = cid ? await fetchTransfer(cid, message) : undefined;
  if (signal.aborted) return 'signedOut';

  // Keep a decision that the user has made on another device. If the server does not respond,
  // contradictory decisions do no harm, because the money exists only in the story of the chat.
  if (serverTransfer?.status && serverTransfer.status !== 'pending') {
    postTransferResponse(message, serverTransfer, { skipServerSync: true });
    toast(i18n.t(serverTransfer.status === 'received' ? '已收款' : '已退还'));
    return 'alreadyDecided';
  }
  const responseTime = getServerTime();
  postTransferResponse(message, { ...transfer, status: decision, responseTime });
  return 'posted';
}

/**
 * Fetches the server's copy of the transfer in a message. Resolves to undefined if the server does
 * not respond or does not have the message. Never rejects.
 */
async function fetchTransfer(
  cid: string,
  { id, createdAt }: LocalMessage,
): Promise<TransferMessageContent | undefined> {
  // Fetch several messages, because the transfer may not be the only message with this time.
  const request = getChatMessages(
    cid,
    { beforeTimestamp: createdAt + 1, limit: 5 },
    WITHOUT_ERROR_TOASTS,
  );
  const page = await waitWithTimeout(request.catch(() => undefined));
  const content = page?.messages.find(({ clientMessageId }) => clientMessageId === id)?.content;
  return content?.type === 'transfer' ? content : undefined;
}
