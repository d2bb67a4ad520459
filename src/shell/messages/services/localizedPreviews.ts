import { useAtomValue } from 'jotai';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { logger } from '@/core/diagnostics';
import { EVENTS, listen } from '@/core/events';
import { contactsAtom, getContacts, setContacts } from '@/core/state';
import type { Contact, LastMessageInfo } from '@/model';
import { generateLastMessageInfo } from '@/roles';
import { isDatabaseInitialized, MessageRepository } from '@/store';

/** Their previews hold translated words and the role's name. */
const isLocalized = ({ lastMessageType }: Contact): boolean =>
  lastMessageType === 'tap' || lastMessageType === 'text_empty';

/** Only a text is shown as it was written. */
const hasTranslatedWords = ({ lastMessageType }: Contact): boolean => lastMessageType !== 'text';

async function readPreview(contact: Contact): Promise<LastMessageInfo | undefined> {
  try {
    const latest = await MessageRepository.getLatest(contact.id);
    if (!latest && contact.lastMessageType !== 'text_empty') return undefined;
    return generateLastMessageInfo(latest, undefined, contact);
  } catch (error) {
    const details = { contactId: contact.id, error };
    logger.warning('[messages] refresh localized last message failed', details);
    return undefined;
  }
}

/** The same contact when its preview reads as before. */
function withPreview(contact: Contact, preview?: LastMessageInfo): Contact {
  if (!preview) return contact;
  const { lastMessage, lastMessageRole, lastMessageType } = preview;
  const lastMessageTime = preview.lastMessageTime ?? contact.lastMessageTime;
  const isSame =
    lastMessage === contact.lastMessage &&
    lastMessageRole === contact.lastMessageRole &&
    lastMessageType === contact.lastMessageType &&
    lastMessageTime === contact.lastMessageTime;
  return isSame
    ? contact
    : { ...contact, lastMessage, lastMessageRole, lastMessageType, lastMessageTime };
}

async function refreshLocalizedLastMessages(
  isAffected: (contact: Contact) => boolean,
  isCurrent: () => boolean,
): Promise<void> {
  const affected = getContacts().filter(isAffected);
  const previews = new Map(
    await Promise.all(
      affected.map(async (contact) => [contact.id, await readPreview(contact)] as const),
    ),
  );
  if (!isCurrent()) return;
  const contacts = getContacts();
  const refreshed = contacts.map((contact) => withPreview(contact, previews.get(contact.id)));
  if (refreshed.some((contact, index) => contact !== contacts[index])) setContacts(() => refreshed);
}

/** Writes the previews anew that speak another language than the app, or name a role wrongly. */
export function useLocalizedPreviews(): void {
  const { i18n } = useTranslation();
  const [isDatabaseReady, setIsDatabaseReady] = useState(isDatabaseInitialized);
  useEffect(() => listen(EVENTS.KV_MIGRATION_COMPLETED, () => setIsDatabaseReady(true)), []);

  /** The language of all previews. */
  const writtenIn = useRef(i18n.language);
  const signature = useAtomValue(contactsAtom)
    .filter(isLocalized)
    .map(({ id, name, lastMessageTime, lastMessageType }) =>
      [id, name, lastMessageTime, lastMessageType].join(':'),
    )
    .join('|');

  useEffect(() => {
    const isTranslated = writtenIn.current === i18n.language;
    if (!isDatabaseReady || (isTranslated && !signature)) return;
    let isCurrent = true;
    const isAffected = isTranslated ? isLocalized : hasTranslatedWords;
    void refreshLocalizedLastMessages(isAffected, () => isCurrent).then(() => {
      if (isCurrent) writtenIn.current = i18n.language;
    });
    return () => {
      isCurrent = false;
    };
  }, [isDatabaseReady, signature, i18n.language]);
}
