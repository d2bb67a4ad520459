import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { getContacts, setContacts } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { getLastMessageInfo } from '@/roles/unread';

type Preview = Pick<
  Contact,
  'lastMessage' | 'lastMessageTime' | 'lastMessageRole' | 'lastMessageType' | 'lastAssistantMessage'
>;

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

interface OpenChat {
  contact?: Contact;
  messages: LocalMessage[];
  userId: string;
  isLoading: boolean;
}

/** Keeps the chat list's preview in step with the open chat. */
export function useSyncContactLastMessage({ contact, messages, userId, isLoading }: OpenChat) {
  const { language } = useTranslation().i18n;
  const { id, name } = contact ?? {};

  useEffect(() => {
    if (!id || (messages.length === 0 && isLoading)) return;
    // All roles are written at once, which must not hold up the bubble that is about to show.
    setTimeout(() => writePreview(id, getPreview(messages, userId, name)));
  }, [id, name, messages, userId, isLoading, language]);
}
