import { useEffect, useRef, useSyncExternalStore } from 'react';
import { useTranslation } from 'react-i18next';
import { EVENTS, listenToEvent } from '@/core/events';
import { contactsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { isDatabaseInitialized } from '@/store';
import { getMigrationProgress } from '@/store/migration';
import { refreshChatPreviews } from './refreshChatPreviews';

/** Whether the preview is a translated label such as "[Photo]", and not the text of the message. */
const hasTranslatedPreview = ({ lastMessageType }: Contact): boolean => lastMessageType !== 'text';

/**
 * Whether the preview must be updated when the contact changes. The preview of a nudge contains the
 * role's name. A chat whose preview says that it is empty may have messages by now.
 */
const hasPreviewThatDependsOnContact = ({ lastMessageType }: Contact): boolean =>
  lastMessageType === 'tap' || lastMessageType === 'text_empty';

/**
 * Builds a string from the contact data that previews depend on. When this string changes, the
 * previews must be updated.
 */
const getPreviewRefreshKey = (contacts: readonly Contact[]): string =>
  contacts
    .filter(hasPreviewThatDependsOnContact)
    .map(({ id, name, lastMessageTime, lastMessageType }) =>
      [id, name, lastMessageTime, lastMessageType].join(':'),
    )
    .join('|');

/**
 * Calls `onChange` when the database contains all messages of earlier app versions. If copying them
 * fails, `isDatabaseReady` also becomes true, but no event reports this. The hook then detects the
 * change only at its next re-render.
 */
const subscribeToDatabaseReady = (onChange: () => void): (() => void) =>
  listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, onChange);

/**
 * Whether the database is open, and the app is not copying the messages of an earlier app version
 * into it.
 */
const isDatabaseReady = (): boolean =>
  isDatabaseInitialized() && getMigrationProgress().status !== 'running';

/**
 * Keeps translated previews in the chat list up to date, such as "[Photo]". Updates all such
 * previews when the app starts and when its language changes. When a contact changes, updates only
 * the previews that depend on the contact, such as "Noa nudged you".
 */
export function useUpdateChatPreviewTranslations(): void {
  const { i18n } = useTranslation();
  const { language } = i18n;
  const isReady = useSyncExternalStore(subscribeToDatabaseReady, isDatabaseReady);
  const previewRefreshKey = getPreviewRefreshKey(useAtomValue(contactsAtom));
  /**
   * The language of all chat previews. Undefined until the previews have been translated once since
   * the app was started.
   */
  const previewLanguage = useRef<string>(undefined);

  // Handle new names and a new language in the same effect, so that each change aborts the update
  // in progress. Otherwise, an older update could end last and show an old name again.
  useEffect(() => {
    if (!isReady) return undefined;
    const areAllTranslated = previewLanguage.current === language;
    const controller = new AbortController();
    const { signal } = controller;
    const updatePreviews = async () => {
      await refreshChatPreviews({
        isAffected: areAllTranslated ? hasPreviewThatDependsOnContact : hasTranslatedPreview,
        signal,
        evenWithoutNewMessage: true,
      });
      // After an abort, some previews are still in the old language. So do not record the new
      // language: the next run of this effect then translates all previews again.
      if (!signal.aborted) previewLanguage.current = language;
    };
    void updatePreviews();
    return () => controller.abort();
  }, [isReady, previewRefreshKey, language]);
}
