import { isRejectedByServer } from '@/core/api';
import { checkText } from '@/core/moderation';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { getTextWithoutQuote } from './textContent';

/** "unknown": moderation could not be reached, so the text must be checked again later. */
export type ModerationVerdict = 'approved' | 'refused' | 'unknown';

/**
 * The contents of refused texts, by message id. Without this cache, a text that was refused while
 * its chat was closed would be sent to moderation again when the chat opens.
 */
const refusedContentsById = new Map<string, string>();

export const isRefusedByModeration = ({ id, content }: LocalMessage): boolean =>
  refusedContentsById.get(id) === content;

/** Asks moderation whether a text of the user may be sent. Never rejects. */
export async function moderateText(text: LocalMessage): Promise<ModerationVerdict> {
  if (isRefusedByModeration(text)) return 'refused';
  try {
    const isOnline = await isConnected();
    if (!isOnline) return 'unknown';
    const { isApproved } = await checkText(getTextWithoutQuote(text), 'CHAT_INPUT');
    if (isApproved) return 'approved';
    refusedContentsById.set(text.id, text.content);
    return 'refused';
  } catch (error) {
    // The API client has already shown why the server has rejected the text.
    return isRejectedByServer(error) ? 'refused' : 'unknown';
  }
}
