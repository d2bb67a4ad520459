import { logger } from '@/core/diagnostics';
import { getUserId } from '@/core/profile/storedIds';
import { getContacts, setContacts } from '@/core/state';
import type { Contact, LastMessageInfo } from '@/model';
import { getLastMessageInfo } from '@/roles';
import { MessageRepository } from '@/store';

/** Among so many there is one that the list tells. */
const ENOUGH = 20;

const isEmpty = ({ lastMessageType }: { lastMessageType?: string }): boolean =>
  lastMessageType === 'text_empty';

type Preview = LastMessageInfo & Pick<Contact, 'lastAssistantMessage'>;

/** What the device's messages make of a chat's preview; nothing when they have no say in it. */
async function readPreview(contact: Contact): Promise<Preview | undefined> {
  try {
    const messages = await MessageRepository.getMessages(contact.id, { limit: ENOUGH });
    const { lastMsg, lastAssistantMsg } = getLastMessageInfo(messages, {
      mode: 'both',
      currentUserId: getUserId(),
      contact,
    });
    if (!lastMsg || (isEmpty(lastMsg) && !isEmpty(contact))) return undefined;
    const hasAnswer = lastAssistantMsg && !isEmpty(lastAssistantMsg);
    return { ...lastMsg, ...(hasAnswer && { lastAssistantMessage: lastAssistantMsg }) };
  } catch (error) {
    const details = { contactId: contact.id, error };
    logger.warning('[messages] refresh last message failed', details);
    return undefined;
  }
}

/** The same contact when its preview reads as before. */
function withPreview(contact: Contact, preview: Preview): Contact {
  const names = Object.keys(preview) as (keyof Preview)[];
  const isSame = names.every(
    (name) => JSON.stringify(preview[name]) === JSON.stringify(contact[name]),
  );
  return isSame ? contact : { ...contact, ...preview };
}

interface Refresh {
  isAffected: (contact: Contact) => boolean;
  signal: AbortSignal;
  /** Leaves a preview alone that is as new as the device's messages. */
  onlyNewer?: boolean;
}

/** Writes the previews of some chats anew, from the messages that this device has. */
export async function refreshPreviews({
  isAffected,
  signal,
  onlyNewer = false,
}: Refresh): Promise<void> {
  const affected = getContacts().filter(isAffected);
  const previews = new Map(
    await Promise.all(
      affected.map(async (contact) => [contact.id, await readPreview(contact)] as const),
    ),
  );
  if (signal.aborted) return;
  const refresh = (contact: Contact): Contact => {
    const preview = previews.get(contact.id);
    if (!preview) return contact;
    const { lastMessageTime: shownTime = 0 } = contact;
    const { lastMessageTime: time = shownTime } = preview;
    // The server may tell of a message that has yet to reach the device.
    const isWanted = onlyNewer ? time > shownTime : time >= shownTime;
    return isWanted ? withPreview(contact, preview) : contact;
  };
  const contacts = getContacts();
  const refreshed = contacts.map(refresh);
  if (refreshed.some((contact, index) => contact !== contacts[index])) setContacts(() => refreshed);
}
