import { logger } from '@/core/diagnostics';
import { getUserId } from '@/core/profile/storedIds';
import { getContacts, setContacts } from '@/core/state';
import type { Contact, LastMessageInfo } from '@/model';
import { getLastMessageInfo } from '@/roles';
import { MessageRepository } from '@/store';

/**
 * How many of a chat's latest messages to read. Some kinds, such as status changes, have no
 * preview.
 */
const PREVIEW_MESSAGE_COUNT = 20;

type Preview = LastMessageInfo & Pick<Contact, 'lastAssistantMessage'>;

const isEmptyChat = ({ lastMessageType }: LastMessageInfo | Contact): boolean =>
  lastMessageType === 'text_empty';

/**
 * Builds a chat's preview from the messages on this device. Returns undefined to keep the current
 * one.
 */
async function readPreview(contact: Contact): Promise<Preview | undefined> {
  try {
    const messages = await MessageRepository.getMessages(contact.id, {
      limit: PREVIEW_MESSAGE_COUNT,
    });
    const { lastMsg, lastAssistantMsg } = getLastMessageInfo(messages, {
      mode: 'both',
      currentUserId: getUserId(),
      contact,
    });
    if (!lastMsg) return undefined;
    // If there are no messages on this device, keep the current preview. It is from the server, or
    // of a cleared chat.
    if (isEmptyChat(lastMsg) && !isEmptyChat(contact)) return undefined;
    const preview: Preview = { ...lastMsg };
    // Do not set the field to undefined: the preview is merged into the contact.
    if (lastAssistantMsg && !isEmptyChat(lastAssistantMsg)) {
      preview.lastAssistantMessage = lastAssistantMsg;
    }
    return preview;
  } catch (error) {
    const details = { contactId: contact.id, error };
    logger.warning('[messages] refresh last message failed', details);
    return undefined;
  }
}

/** Returns the same object if the preview has not changed, so that the row does not re-render. */
function applyPreview(contact: Contact, preview: Preview): Contact {
  const fields = Object.keys(preview) as (keyof Preview)[];
  const isUnchanged = fields.every(
    (field) => JSON.stringify(preview[field]) === JSON.stringify(contact[field]),
  );
  return isUnchanged ? contact : { ...contact, ...preview };
}

interface RefreshPreviewsOptions {
  isAffected: (contact: Contact) => boolean;
  /** The new previews are discarded if this is aborted while the messages are read. */
  signal: AbortSignal;
  /**
   * Whether to replace only previews that are older than the latest message on this device. By
   * default, previews of the same message are rewritten, too.
   */
  onlyIfOutdated?: boolean;
}

/**
 * Rebuilds the previews of the affected contacts from the messages on this device. Chats that
 * cannot be read keep their preview. Never rejects.
 */
export async function refreshPreviews({
  isAffected,
  signal,
  onlyIfOutdated = false,
}: RefreshPreviewsOptions): Promise<void> {
  const previews = new Map<string, Preview>();
  await Promise.all(
    getContacts()
      .filter(isAffected)
      .map(async (contact) => {
        const preview = await readPreview(contact);
        if (preview) previews.set(contact.id, preview);
      }),
  );
  if (signal.aborted) return;

  const refresh = (contact: Contact): Contact => {
    const preview = previews.get(contact.id);
    if (!preview) return contact;
    // The current preview may be of a message that has not reached this device yet, so never
    // replace it with an older one.
    const currentTime = contact.lastMessageTime ?? 0;
    const newTime = preview.lastMessageTime ?? currentTime;
    const isOutdated = onlyIfOutdated ? newTime > currentTime : newTime >= currentTime;
    return isOutdated ? applyPreview(contact, preview) : contact;
  };
  // Read the contacts again: they may have changed during the wait.
  const contacts = getContacts();
  const refreshed = contacts.map(refresh);
  const hasChanged = refreshed.some((contact, index) => contact !== contacts[index]);
  if (hasChanged) setContacts(() => refreshed);
}
