import { markRoleRecallUnlocked } from '@/ai';
import { API_ERROR_TOAST, getServerError } from '@/core/api';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import type { LocalMessage } from '@/model';
import { hideToast } from '@/platform/toast';
import { peekRecalledMessageApi, SyncService } from '@/store/sync';

/**
 * Recognises the error "already paid" by its message, because the error has no code. The pattern is
 * broad on purpose: showing a message for free is better than hiding one that the user has paid
 * for.
 */
const ALREADY_PAID_PATTERN = /(already|peeked|已查看|已偷看|重复)/i;

function isAlreadyPaidError(error: unknown): boolean {
  const { status, message } = getServerError(error);
  return status === 400 && message !== undefined && ALREADY_PAID_PATTERN.test(message);
}

/**
 * Charges the user for viewing a message that the role has recalled, unless the user has already
 * paid. Rejects if the payment fails or the user signs out.
 */
export async function payToViewRecalledMessage(
  chatId: string,
  cid: string,
  message: LocalMessage,
): Promise<void> {
  const signal = getSessionSignal();
  // A message that was just recalled may not be uploaded yet. Upload it first, because the server
  // only accepts payments for messages that it knows.
  if (message.syncStatus !== 'synced') {
    const isUploaded = await rejectIfAborted(signal, SyncService.syncMessage(chatId, message));
    if (!isUploaded) throw new Error('The recalled message could not be uploaded');
  }
  try {
    await rejectIfAborted(signal, peekRecalledMessageApi(cid, message.id));
  } catch (error) {
    if (signal.aborted || !isAlreadyPaidError(error)) throw error;
    // The user has already paid, so this is not a failure. Hide the API client's error toast.
    hideToast(API_ERROR_TOAST.id);
  }
  markRoleRecallUnlocked(chatId, message.id);
}
