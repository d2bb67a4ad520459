import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { onMessageDatabaseReady } from '@/core/events';
import { contactsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { refreshChatPreviews } from './refreshChatPreviews';

/**
 * Whether the preview can become outdated when the contact's data changes. The preview of a nudge
 * ("tap") contains the role's name, and "No messages yet" is wrong once the chat has messages.
 */
const hasPreviewThatDependsOnContact = ({ lastMessageType }: Contact): boolean =>
  lastMessageType === 'tap' || lastMessageType === 'text_empty';

/** Whether the preview is a label such as "[Photo]", which depends only on the app's language. */
const hasLabelAsPreview = (contact: Contact): boolean =>
  contact.lastMessageType !== 'text' && !hasPreviewThatDependsOnContact(contact);

/** Combines the contact data that affects previews into a string, as an effect dependency. */
const getDataForPreviews = (contacts: readonly Contact[]): string =>
  contacts
    .filter(hasPreviewThatDependsOnContact)
    .map(({ id, name, lastMessageTime, lastMessageType }) =>
      [id, name, lastMessageTime, lastMessageType].join(':'),
    )
    .join('|');

/**
 * Refreshes the affected previews when the database is ready, and whenever `cause` changes. `cause`
 * is a string of all data that these previews depend on, such as the app's language.
 */
function useRefreshChatPreviews(isAffected: (contact: Contact) => boolean, cause: string): void {
  useEffect(() => {
    const refresh = () => void refreshChatPreviews(isAffected);
    refresh();
    return onMessageDatabaseReady(refresh);
  }, [isAffected, cause]);
}

/**
 * Keeps translated previews in the chat list up to date, such as "[Photo]" and "Noa nudged you".
 * Updates them when the app starts, when its language changes, and when a role gets another name.
 */
export function useUpdateChatPreviewTranslations(): void {
  const { language } = useTranslation().i18n;
  const dataForPreviews = getDataForPreviews(useAtomValue(contactsAtom));
  useRefreshChatPreviews(hasLabelAsPreview, language);
  // A refresh can change `dataForPreviews`, which causes a second refresh. The second refresh
  // changes nothing, so there is no endless loop.
  useRefreshChatPreviews(hasPreviewThatDependsOnContact, `${language} ${dataForPreviews}`);
}
