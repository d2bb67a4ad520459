import { logger } from '@/core/diagnostics';
import { getContacts, setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { getLastMessagesByCid } from './lastMessagesApi';

/** The chat is bound, and this device has never heard what was said in it last. */
export const isUnheard = ({ cid, lastMessage }: Contact): boolean =>
  !!cid && lastMessage === undefined;

/** Another device may have written there since. */
const isEmpty = ({ cid, lastMessage }: Contact): boolean => !!cid && !lastMessage;

/**
 * Asks for the last words of chats that have none here, and answers whether none is left to ask
 * for. After that an empty chat is one that the user has cleared, and counts no more.
 */
export async function fillPreviews(signal: AbortSignal, withEmpty: boolean): Promise<boolean> {
  const isWanted = withEmpty ? isEmpty : isUnheard;
  const asked = new Set(
    getContacts()
      .filter(isWanted)
      .map(({ cid }) => cid!),
  );
  if (asked.size === 0) return true;
  try {
    const answer = await getLastMessagesByCid([...asked]);
    if (signal.aborted) return false;
    const newest = new Map(answer.map((chat) => [chat.cid, chat]));
    const fill = (contact: Contact): Contact => {
      if (!isWanted(contact) || !asked.has(contact.cid!)) return contact;
      const { lastMessagePreview, lastClientMessageTs } = newest.get(contact.cid!) ?? {};
      const lastMessage = lastMessagePreview ?? '';
      if (lastMessage === contact.lastMessage) return contact;
      // The list is in the order of these times.
      const lastMessageTime = lastClientMessageTs ?? contact.lastMessageTime;
      return { ...contact, lastMessage, lastMessageTime };
    };
    setContacts((contacts) => contacts.map(fill));
    return true;
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to get last messages:', error);
    return false;
  }
}
