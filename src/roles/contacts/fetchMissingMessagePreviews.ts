import { logger } from '@/core/diagnostics';
import { getContacts, setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { getLastMessagesByCid } from './lastMessagesApi';

type LastMessage = Awaited<ReturnType<typeof getLastMessagesByCid>>[number];

/**
 * Whether the chat has a conversation on the server, but the preview of its last message has never
 * been fetched. If the preview was fetched and the chat has no messages, `lastMessage` is empty.
 */
export const isChatPreviewUnknown = ({ cid, lastMessage }: Contact): boolean =>
  !!cid && lastMessage === undefined;

const isChatEmpty = ({ cid, lastMessage }: Contact): boolean => !!cid && lastMessage === '';

/**
 * Returns the role's record with the preview of the chat's last message. The preview is empty if
 * the server has no message.
 */
function addLastMessagePreview(contact: Contact, message?: LastMessage): Contact {
  const lastMessage = message?.lastMessagePreview ?? '';
  if (lastMessage === contact.lastMessage) return contact;
  // This time determines the chat's position in the list of chats.
  const lastMessageTime = message?.lastClientMessageTs ?? contact.lastMessageTime;
  return { ...contact, lastMessage, lastMessageTime };
}

/**
 * Fetches and stores the missing previews. With `rechecksEmpty`, also fetches the previews of empty
 * chats, because another device may have written messages there. Never rejects: resolves to false
 * if the request fails.
 */
export async function fetchMissingMessagePreviews(
  signal: AbortSignal,
  { rechecksEmpty }: { rechecksEmpty: boolean },
): Promise<boolean> {
  const lacksPreview = (contact: Contact): boolean =>
    isChatPreviewUnknown(contact) || (rechecksEmpty && isChatEmpty(contact));
  const cids = new Set(
    getContacts()
      .filter(lacksPreview)
      .flatMap(({ cid }) => cid ?? []),
  );
  if (cids.size === 0) return true;
  try {
    const lastMessages = await getLastMessagesByCid([...cids]);
    if (signal.aborted) return false;
    const messagesByCid = new Map(lastMessages.map((message) => [message.cid, message]));
    setContacts((contacts) =>
      contacts.map((contact) => {
        const { cid = '' } = contact;
        // Check again whether the preview is missing, because the chat may have received a message
        // during the request.
        const isStillMissing = cids.has(cid) && lacksPreview(contact);
        return isStillMissing ? addLastMessagePreview(contact, messagesByCid.get(cid)) : contact;
      }),
    );
    return true;
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to get last messages:', error);
    return false;
  }
}
