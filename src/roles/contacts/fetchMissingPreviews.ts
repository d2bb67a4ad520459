import { logger } from '@/core/diagnostics';
import { getContacts, setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { getLastMessagesByCid } from './lastMessagesApi';

/**
 * Whether the chat has a conversation on the server, but the preview of its last message has never
 * been fetched.
 */
export const hasUnknownPreview = ({ cid, lastMessage }: Contact): boolean =>
  !!cid && lastMessage === undefined;

/**
 * Like `hasUnknownPreview`, but also true for an empty preview. Another device may have written a
 * message since the preview was fetched.
 */
const lacksPreviewText = ({ cid, lastMessage }: Contact): boolean => !!cid && !lastMessage;

/**
 * Fetches the missing previews of the last messages. An empty preview usually means that the user
 * has cleared the chat. With `includesEmpty`, also fetches empty previews again, in case another device
 * has written a message. Never rejects. Resolves to whether all previews are known.
 */
export async function fetchMissingPreviews(
  signal: AbortSignal,
  includesEmpty: boolean,
): Promise<boolean> {
  const lacksPreview = includesEmpty ? lacksPreviewText : hasUnknownPreview;
  const cids = new Set(
    getContacts()
      .filter(lacksPreview)
      .map(({ cid }) => cid!),
  );
  if (cids.size === 0) return true;
  try {
    const lastMessages = await getLastMessagesByCid([...cids]);
    if (signal.aborted) return false;
    const messagesByCid = new Map(lastMessages.map((message) => [message.cid, message]));
    const addPreview = (contact: Contact): Contact => {
      if (!lacksPreview(contact) || !cids.has(contact.cid!)) return contact;
      const { lastMessagePreview, lastClientMessageTs } = messagesByCid.get(contact.cid!) ?? {};
      const lastMessage = lastMessagePreview ?? '';
      if (lastMessage === contact.lastMessage) return contact;
      // Also update the time of the last message, by which the list of chats is sorted.
      const lastMessageTime = lastClientMessageTs ?? contact.lastMessageTime;
      return { ...contact, lastMessage, lastMessageTime };
    };
    setContacts((contacts) => contacts.map(addPreview));
    return true;
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to get last messages:', error);
    return false;
  }
}
