import type { Contact, LocalMessage } from '@/model';
import { createMessage } from './createMessage';
import { applyInactiveAssistantMessageToListState } from './chatListState';
import { calculateMessageDelays } from './messageDelays';

const say = (action: object | string): LocalMessage =>
  createMessage('assistant', typeof action === 'string' ? action : JSON.stringify(action));
const text = (length: number) => say({ type: 'text', content: 'x'.repeat(length) });
const sticker = say({ type: 'sticker', id: 's', name: 'wave' });

it.each([
  [
    'delays long texts by up to five seconds',
    [text(4), text(40), text(10), text(41)],
    [0, 5000, 6250, 11250],
  ],
  ['delays short texts by 0.8 seconds', [text(2), text(3)], [0, 800]],
  ['delays stickers by half a second, even the first message', [sticker, text(8)], [500, 1500]],
  [
    'does not delay messages without text',
    [text(4), text(0), say('plain words'), say('null')],
    [0, 0, 0, 0],
  ],
])('%s', (_, messages, offsets) => {
  expect(calculateMessageDelays(messages)).toEqual(offsets);
});

it('creates messages with a new id and time', () => {
  const message = createMessage('user', 'Hi', { id: 'old', createdAt: 1, syncStatus: 'local' });
  expect(message).toMatchObject({ role: 'user', content: 'Hi', syncStatus: 'local' });
  expect(message.id).not.toBe('old');
  expect(message.createdAt).toBeGreaterThan(1);
});

describe('the chat list, after a new message of a role', () => {
  const contacts: Contact[] = [{ id: 'a', name: 'A', lastMessage: 'before' }];
  const receive = (message: LocalMessage, activeChatContactId: string | null = null) =>
    applyInactiveAssistantMessageToListState({
      contacts,
      unread: [],
      message,
      contactId: 'a',
      activeChatContactId,
    });

  it('shows the text, and counts it as unread', () => {
    const message = say({ type: 'text', content: 'Hello' });
    const after = receive(message);
    expect(after.contacts[0]).toMatchObject({
      lastMessage: 'Hello',
      lastAssistantMessage: { lastMessage: 'Hello' },
    });
    expect(after.unread).toEqual([{ contactId: 'a', count: 1, firstMessageId: message.id }]);
  });

  it('counts a sticker as unread, but keeps the preview', () => {
    const after = receive(sticker);
    expect(after.contacts).toBe(contacts);
    expect(after.unread).toHaveLength(1);
  });

  it('does not change while the chat is open', () => {
    const after = receive(sticker, 'a');
    expect(after).toEqual({ contacts, unread: [] });
  });
});
