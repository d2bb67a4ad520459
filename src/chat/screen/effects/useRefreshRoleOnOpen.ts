import { useCallback, useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { refreshBotRuntime } from './refreshBotRuntime';

/**
 * Updates the role from the server when its chat opens. The returned function waits for the update,
 * so that prompts contain the role's current settings.
 */
export function useRefreshRoleOnOpen(chatId: string, contact?: Contact) {
  const refresh = useRef<Promise<void>>(undefined);
  const { language } = useTranslation().i18n;
  const hasContact = Boolean(contact);

  useEffect(() => {
    if (!hasContact) return undefined;
    const controller = new AbortController();
    refresh.current = refreshBotRuntime(chatId, controller.signal);
    return () => {
      controller.abort();
      refresh.current = undefined;
    };
  }, [chatId, hasContact, contact?.serverId, contact?.templateId, language]);

  return useCallback(async () => {
    await refresh.current;
    return getContacts().find(({ id }) => id === chatId);
  }, [chatId]);
}
