import { isRejectedByServer } from '@/core/api';
import { checkText } from '@/core/moderation';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { getTextWithoutQuote } from './textContent';

/**
 * - "refused": the text contains sensitive words.
 * - "rejected": the server has rejected the request. The API client has already shown the reason.
 * - "unknown": moderation could not be reached, so the text must be checked again later.
 */
export type ModerationVerdict = 'approved' | 'refused' | 'rejected' | 'unknown';

/**
 * The contents of refused texts, by message id. Without this cache, a text that was refused while
 * its chat was closed would be sent to moderation again when the chat opens.
 */
const refusedContentsById = new Map<string, string>();

/** Asks moderation whether a text of the user may be sent. Never rejects. */
export async function moderateText(text: LocalMessage): Promise<ModerationVerdict> {
  if (refusedContentsById.get(text.id) === text.content) return 'refused';
  try {
    const isOnline = await isConnected();
    if (!isOnline) return 'unknown';
    const { isApproved } = await checkText(getTextWithoutQuote(text), 'CHAT_INPUT');
    if (isApproved) return 'approved';
    refusedContentsById.set(text.id, text.content);
    return 'refused';
  } catch (error) {
    return isRejectedByServer(error) ? 'rejected' : 'unknown';
  }
}
