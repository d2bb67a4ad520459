import { logger } from '@/core/diagnostics';
import { getUserId } from '@/core/profile/storedIds';
import { getContacts, setContacts } from '@/core/state';
import type { Contact, LastMessageInfo } from '@/model';
import { getLastMessageInfo } from '@/roles';
import { MessageRepository } from '@/store';

/**
 * How many messages to read for a preview. The latest messages can be of types without a preview,
 * such as status changes, so reading only one message is not enough.
 */
const PREVIEW_MESSAGE_COUNT = 20;

type ContactPreview = LastMessageInfo & Pick<Contact, 'lastAssistantMessage'>;

const isEmptyChat = ({ lastMessageType }: LastMessageInfo | Contact): boolean =>
  lastMessageType === 'text_empty';

/**
 * Builds a chat's preview from the messages on this device. Returns undefined if the chat must keep
 * its current preview.
 */
async function readPreview(contact: Contact): Promise<ContactPreview | undefined> {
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
    // If this device has no messages of the chat, keep the current preview, because it comes from
    // the server or was set when the chat was cleared.
    if (isEmptyChat(lastMsg) && !isEmptyChat(contact)) return undefined;
    const preview: ContactPreview = { ...lastMsg };
    // If there is no message from the role, leave out the field instead of setting it to undefined:
    // the preview is merged into the contact, which would lose its previous value.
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
function mergePreviewIntoContact(contact: Contact, preview: ContactPreview): Contact {
  const fields = Object.keys(preview) as (keyof ContactPreview)[];
  const isUnchanged = fields.every(
    (field) => JSON.stringify(preview[field]) === JSON.stringify(contact[field]),
  );
  return isUnchanged ? contact : { ...contact, ...preview };
}

/**
 * Whether the new preview may replace the contact's current one. An older preview never replaces a
 * newer one, because this device may not have received the newest message yet.
 */
function mayReplacePreview(
  contact: Contact,
  preview: ContactPreview,
  onlyIfOutdated: boolean,
): boolean {
  const currentTime = contact.lastMessageTime ?? 0;
  // The preview of an empty chat has no time. Use the time of the current preview, so that the two
  // count as previews of the same message.
  const newTime = preview.lastMessageTime ?? currentTime;
  const isNewer = newTime > currentTime;
  const isSameMessage = newTime === currentTime;
  return isNewer || (isSameMessage && !onlyIfOutdated);
}

interface RefreshPreviewsOptions {
  isAffected: (contact: Contact) => boolean;
  /** Aborting this signal while the messages are being read discards the new previews. */
  signal: AbortSignal;
  /**
   * Whether to update only previews that are older than the latest message on this device. By
   * default, also rebuilds previews that are up to date, for example to translate them.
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
  const previews = new Map<string, ContactPreview>();
  await Promise.all(
    getContacts()
      .filter(isAffected)
      .map(async (contact) => {
        const preview = await readPreview(contact);
        if (preview) previews.set(contact.id, preview);
      }),
  );
  if (signal.aborted) return;

  // Read the contacts again, because they may have changed while the messages were being read.
  const contacts = getContacts();
  const refreshed = contacts.map((contact) => {
    const preview = previews.get(contact.id);
    if (!preview) return contact;
    return mayReplacePreview(contact, preview, onlyIfOutdated)
      ? mergePreviewIntoContact(contact, preview)
      : contact;
  });
  const hasChanged = refreshed.some((contact, index) => contact !== contacts[index]);
  if (hasChanged) setContacts(() => refreshed);
}
