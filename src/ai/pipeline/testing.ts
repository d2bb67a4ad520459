import { atomStore, getContacts, momentsAtom, setContacts } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { createMessage } from './delivery/createMessage';
import { getActiveChatReplies } from './run/ChatReplyManager';
import type { ChatScreenCallbacks } from './run/OpenChatScreens';
import type { ReplyFailure } from './run/replyFailure';
import type { ReplyGenerationInput } from './types';

/** A fake chat screen that records what the app shows. */
export class FakeChatScreen implements ChatScreenCallbacks {
  messages: LocalMessage[];
  status = 'streamed';
  unreadIds: string[] = ['unread'];
  failure: ReplyFailure | null = null;
  readonly close: () => void;

  constructor(contactId: string, messages: LocalMessage[] = []) {
    this.messages = messages;
    this.close = getActiveChatReplies(contactId).open(this);
  }

  get texts(): unknown[] {
    return this.messages.map(
      ({ content }) => (JSON.parse(content) as { content?: string }).content,
    );
  }

  setStatus: ChatScreenCallbacks['setStatus'] = (status) => {
    this.status = status;
  };
  setMessages: ChatScreenCallbacks['setMessages'] = (update) => {
    this.messages = typeof update === 'function' ? update(this.messages) : update;
  };
  showMessage: ChatScreenCallbacks['showMessage'] = (message) => {
    if (this.messages.some(({ id }) => id === message.id)) return;
    this.messages = [...this.messages, message];
  };
  setUnreadMessageIds: ChatScreenCallbacks['setUnreadMessageIds'] = (ids) => {
    this.unreadIds = ids;
  };
  showFailure: ChatScreenCallbacks['showFailure'] = (failure) => {
    this.failure = failure;
  };
}

let count = 0;

export function addContact(fields: Partial<Contact> = {}): Contact {
  const contact: Contact = { id: `role-${++count}`, name: 'Mio', ...fields };
  setContacts((contacts) => [...contacts, contact]);
  return contact;
}

export const findContact = (id: string): Contact | undefined =>
  getContacts().find((contact) => contact.id === id);

export const createUserMessage = (text: string): LocalMessage =>
  createMessage('user', JSON.stringify({ type: 'text', content: text }));

export const toReplyInput = (contact: Contact, messages: LocalMessage[]): ReplyGenerationInput => ({
  messages,
  contact,
  moments: atomStore.get(momentsAtom),
  profile: { id: 'user', name: 'Lin', status: '' },
  callbacks: { refetchAssets: jest.fn() },
  syncMultipleMessages: jest.fn(async () => undefined),
});
