import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EVENTS, listen } from '@/core/events';
import { contactsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { isDatabaseInitialized } from '@/store';
import { refreshPreviews } from './refreshPreviews';

/** Their previews hold translated words and the role's name. */
const isLocalized = ({ lastMessageType }: Contact): boolean =>
  lastMessageType === 'tap' || lastMessageType === 'text_empty';

/** Only a text is shown as it was written. */
const hasTranslatedWords = ({ lastMessageType }: Contact): boolean => lastMessageType !== 'text';

/** Writes the previews anew that speak another language than the app, or name a role wrongly. */
export function useLocalizedPreviews(): void {
  const { i18n } = useTranslation();
  const [isDatabaseReady, setIsDatabaseReady] = useState(isDatabaseInitialized);
  useEffect(() => listen(EVENTS.KV_MIGRATION_COMPLETED, () => setIsDatabaseReady(true)), []);

  /** The language of all previews. The last visit may have ended before they were in the new one. */
  const writtenIn = useRef<string>(undefined);
  const signature = useAtomValue(contactsAtom)
    .filter(isLocalized)
    .map(({ id, name, lastMessageTime, lastMessageType }) =>
      [id, name, lastMessageTime, lastMessageType].join(':'),
    )
    .join('|');

  useEffect(() => {
    const isTranslated = writtenIn.current === i18n.language;
    if (!isDatabaseReady || (isTranslated && !signature)) return;
    const controller = new AbortController();
    const { signal } = controller;
    const isAffected = isTranslated ? isLocalized : hasTranslatedWords;
    void refreshPreviews({ isAffected, signal }).then(() => {
      if (!signal.aborted) writtenIn.current = i18n.language;
    });
    return () => controller.abort();
  }, [isDatabaseReady, signature, i18n.language]);
}
