import { useEffect, useLayoutEffect, useMemo, useSyncExternalStore } from 'react';
import { EVENTS, listen } from '@/core/events';
import { useProfile } from '@/core/profile';
import { getCidByChatId } from '@/core/state';
import { useContact } from '@/roles/contacts';
import { followBlockedMessages } from './replies/blockedMessages';
import { catchUp } from './reading/catchUp';
import { loadChat } from './reading/loadChat';
import { OpenChat } from './OpenChat';
import type { ChatView } from './types';
import { useChatSync } from './reading/useChatSync';

/** The live state of the open chat, kept in step with the device and the server. */
export function useChatState(
  chatId: string,
  targetId?: string,
): { chat: OpenChat; view: ChatView; isOnline: boolean } {
  const chat = useMemo(() => new OpenChat(chatId, targetId), [chatId, targetId]);
  const view = useSyncExternalStore(chat.subscribe, chat.getView, chat.getView);

  // Before the effects that ask the server for something: the eye waits for the messages.
  useLayoutEffect(() => {
    chat.open();
    void loadChat(chat);
    const stopListening = [
      listen(EVENTS.BIND_CID_READY, () => {
        const cid = getCidByChatId(chat.chatId);
        if (cid && cid !== chat.appliedCid) void loadChat(chat);
      }),
      listen(EVENTS.KV_MIGRATION_COMPLETED, () => void loadChat(chat)),
      followBlockedMessages(chat),
    ];
    return () => {
      stopListening.forEach((stop) => stop());
      const uncovered = chat.close();
      if (uncovered) catchUp(uncovered, chat);
    };
  }, [chat]);

  const { isOnline } = useChatSync(chat, !view.isInitialLoading);

  const { name, serverId } = useContact(chatId).contact ?? {};
  const { profile } = useProfile();
  useEffect(() => {
    // Quotes bear the names, and those of server messages are built when they are read.
    if (chat.appliedCid) void loadChat(chat);
  }, [chat, name, serverId, profile.name, profile.id]);

  return { chat, view, isOnline };
}
