import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { getContacts, setContacts } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { getLastMessageInfo } from '@/roles/unread';
import type { UseChatResult } from '../../session/types';

type Preview = Pick<
  Contact,
  'lastMessage' | 'lastMessageTime' | 'lastMessageRole' | 'lastMessageType' | 'lastAssistantMessage'
>;

/** Milliseconds, by which a new bubble is on the screen. */
const SHOWING = 50;

/** The time stays, and with it the chat's place in the list. */
const EMPTY: Preview = {
  lastMessage: '',
  lastMessageRole: undefined,
  lastMessageType: undefined,
  lastAssistantMessage: undefined,
};

function getPreview(messages: LocalMessage[], userId: string, name?: string): Preview {
  if (messages.length === 0) return EMPTY;
  const { lastMsg, lastAssistantMsg } = getLastMessageInfo(messages, {
    mode: 'both',
    currentUserId: userId,
    contact: name ? { name } : undefined,
  });
  return { ...lastMsg, lastAssistantMessage: lastAssistantMsg };
}

function writePreview(id: string, preview: Preview): void {
  const contact = getContacts().find((known) => known.id === id);
  if (!contact) return;
  const next = { ...contact, ...preview };
  if (JSON.stringify(next) === JSON.stringify(contact)) return;
  setContacts((contacts) => contacts.map((known) => (known.id === id ? next : known)));
}

export type PreviewedChat = Pick<
  UseChatResult,
  'messages' | 'isInitialLoading' | 'loadMoreFailed' | 'hasNewer'
>;

/** Keeps the chat list's preview in step with the open chat. */
export function useSyncContactLastMessage(chat: PreviewedChat, userId: string, contact?: Contact) {
  const { language } = useTranslation().i18n;
  const { id, name } = contact ?? {};
  const { messages, isInitialLoading, loadMoreFailed, hasNewer } = chat;
  // An empty list may be one that could not be loaded.
  const isKnown = !hasNewer && (messages.length > 0 || !(isInitialLoading || loadMoreFailed));

  useEffect(() => {
    if (!id || !isKnown) return;
    // All roles are written and the list of chats is drawn, which must not hold up the bubble.
    setTimeout(() => writePreview(id, getPreview(messages, userId, name)), SHOWING);
  }, [id, name, messages, userId, isKnown, language]);
}
