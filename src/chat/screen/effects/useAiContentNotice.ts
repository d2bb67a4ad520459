import { useEffect } from 'react';
import { i18n } from '@/core/i18n';
import {
  copilotHasShownAtom,
  isSignupAtom,
  readStoredJson,
  STORAGE_KEYS,
  SyncStorage,
  useAtomValue,
} from '@/core/state';
import { toast } from '@/platform/toast';

/** Shows the user, once per role, that the role's messages are written by AI. */
export function useAiContentNotice(contactId?: string): void {
  const isNew = useAtomValue(isSignupAtom);
  const hasSeenGuide = useAtomValue(copilotHasShownAtom).editContact;
  // Wait until the guide for new users has closed, since it would hide the notice.
  const mustWait = isNew && !hasSeenGuide;
  useEffect(() => {
    if (contactId && !mustWait) showNoticeOnce(contactId);
  }, [contactId, mustWait]);
}

function showNoticeOnce(contactId: string): void {
  const notifiedContactIds = readStoredJson<string[]>(STORAGE_KEYS.ON_OPEN_TOAST, []);
  if (notifiedContactIds.includes(contactId)) return;
  toast(i18n.t('内容由AI生成'), { duration: 3000 });
  SyncStorage.trySetItem(
    STORAGE_KEYS.ON_OPEN_TOAST,
    JSON.stringify([...notifiedContactIds, contactId]),
  );
}
