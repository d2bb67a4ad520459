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

/** Updates the previews after the app's language or a role's name has changed. */
export function useLocalizedPreviews(): void {
  const { i18n } = useTranslation();
  const [isDatabaseReady, setIsDatabaseReady] = useState(isDatabaseInitialized);
  useEffect(() => listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, () => setIsDatabaseReady(true)), []);

  /**
   * The language of the previews. Undefined after the app starts, because the app may have been
   * closed before all previews were translated.
   */
  const previewLanguage = useRef<string>(undefined);
  /** Changes whenever a preview that contains data of its contact must be updated. */
  const contactsKey = useAtomValue(contactsAtom)
    .filter(doesPreviewDependOnContact)
    .map(({ id, name, lastMessageTime, lastMessageType }) =>
      [id, name, lastMessageTime, lastMessageType].join(':'),
    )
    .join('|');

  useEffect(() => {
    const isNewLanguage = previewLanguage.current !== i18n.language;
    const hasWork = isNewLanguage || contactsKey !== '';
    if (!isDatabaseReady || !hasWork) return;
    const controller = new AbortController();
    const { signal } = controller;
    const isAffected = isNewLanguage ? isTranslated : doesPreviewDependOnContact;
    void refreshPreviews({ isAffected, signal }).then(() => {
      if (!signal.aborted) previewLanguage.current = i18n.language;
    });
    return () => controller.abort();
  }, [isDatabaseReady, contactsKey, i18n.language]);
}
