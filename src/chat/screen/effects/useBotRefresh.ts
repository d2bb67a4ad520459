import { useCallback, useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { refreshBotRuntime } from './refreshBotRuntime';

/** Refreshes the open chat's role, and gives what waits for that and answers the role. */
export function useBotRefresh(chatId: string, contact?: Contact) {
  const refresh = useRef<Promise<void>>(undefined);
  const { language } = useTranslation().i18n;
  const isKnown = Boolean(contact);

  useEffect(() => {
    if (!isKnown) return;
    let isAbandoned = false;
    refresh.current = refreshBotRuntime(chatId, () => isAbandoned);
    return () => {
      isAbandoned = true;
      refresh.current = undefined;
    };
  }, [chatId, isKnown, contact?.serverId, contact?.templateId, language]);

  return useCallback(async () => {
    await refresh.current;
    return getContacts().find(({ id }) => id === chatId);
  }, [chatId]);
}
