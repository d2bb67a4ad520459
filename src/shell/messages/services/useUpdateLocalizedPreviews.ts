import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EVENTS, listenToEvent } from '@/core/events';
import { contactsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { isDatabaseInitialized } from '@/store';
import { refreshPreviews } from './refreshPreviews';

/**
 * Whether the preview contains data of the contact. For example, the preview of a nudge contains
 * the role's name.
 */
const doesPreviewDependOnContact = ({ lastMessageType }: Contact): boolean =>
  lastMessageType === 'tap' || lastMessageType === 'text_empty';

/** Whether the preview is a translated label such as "[Photo]", and not the text of the message. */
const isTranslated = ({ lastMessageType }: Contact): boolean => lastMessageType !== 'text';

/**
 * Returns whether the database contains all messages, including those of earlier app versions. Once
 * true, the value stays true until the sign-out, which unmounts the chat list.
 */
function useIsDatabaseReady(): boolean {
  const [isReady, setIsReady] = useState(isDatabaseInitialized);
  // Emitted when the messages of earlier app versions are copied, or if there are none.
  useEffect(() => listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, () => setIsReady(true)), []);
  return isReady;
}

/**
 * Returns a key that changes whenever contact data in a preview has changed, such as the role's
 * name. The previews must then be updated.
 */
const usePreviewedContactsKey = (): string =>
  useAtomValue(contactsAtom)
    .filter(doesPreviewDependOnContact)
    .map(({ id, name, lastMessageTime, lastMessageType }) =>
      [id, name, lastMessageTime, lastMessageType].join(':'),
    )
    .join('|');

/** Updates the previews after the app's language or a role's name has changed. */
export function useUpdateLocalizedPreviews(): void {
  const { i18n } = useTranslation();
  const isDatabaseReady = useIsDatabaseReady();
  const previewedContactsKey = usePreviewedContactsKey();
  /**
   * The language into which all previews are translated. Undefined after each start of the app, so
   * that the effect below translates them again. The last translation may be incomplete.
   */
  const previewLanguage = useRef<string>(undefined);

  useEffect(() => {
    const isNewLanguage = previewLanguage.current !== i18n.language;
    const hasWork = isNewLanguage || previewedContactsKey !== '';
    if (!isDatabaseReady || !hasWork) return;
    const controller = new AbortController();
    const { signal } = controller;
    // If the language has changed, update all previews that are translated. Otherwise, update only
    // the previews that contain data of the contact.
    const isAffected = isNewLanguage ? isTranslated : doesPreviewDependOnContact;
    void refreshPreviews({ isAffected, signal }).then(() => {
      // After an abort, some previews may still be in the old language. So do not record the new
      // language: the next run of this effect then translates all previews again.
      if (!signal.aborted) previewLanguage.current = i18n.language;
    });
    return () => controller.abort();
  }, [isDatabaseReady, previewedContactsKey, i18n.language]);
}
