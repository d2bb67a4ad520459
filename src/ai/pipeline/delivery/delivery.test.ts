import type { Contact, LocalMessage } from '@/model';
import { createMessage } from './createMessage';
import { applyInactiveAssistantMessageToListState } from './listState';
import { calculateMessageDelays } from './messageDelays';

const say = (action: object | string): LocalMessage =>
  createMessage('assistant', typeof action === 'string' ? action : JSON.stringify(action));
const text = (length: number) => say({ type: 'text', content: 'x'.repeat(length) });
const sticker = say({ type: 'sticker', id: 's', name: 'wave' });

it.each([
  ['long texts wait five seconds', [text(4), text(40), text(10), text(41)], [0, 5000, 6250, 11250]],
  ['short ones almost one', [text(2), text(3)], [0, 800]],
  ['anything else half a second, also when it is first', [sticker, text(8)], [500, 1500]],
  [
    'what says nothing does not wait',
    [text(4), text(0), say('plain words'), say('null')],
    [0, 0, 0, 0],
  ],
])('%s', (_, messages, offsets) => {
  expect(calculateMessageDelays(messages)).toEqual(offsets);
});

it('gives a message an id and a time of its own', () => {
  const message = createMessage('user', 'Hi', { id: 'old', createdAt: 1, syncStatus: 'local' });
  expect(message).toMatchObject({ role: 'user', content: 'Hi', syncStatus: 'local' });
  expect(message.id).not.toBe('old');
  expect(message.createdAt).toBeGreaterThan(1);
});

describe('the chat list after a message of a role', () => {
  const contacts: Contact[] = [{ id: 'a', name: 'A', lastMessage: 'before' }];
  const receive = (message: LocalMessage, activeChatContactId: string | null = null) =>
    applyInactiveAssistantMessageToListState({
      contacts,
      unread: [],
      message,
      contactId: 'a',
      activeChatContactId,
    });

  it('shows the words, and counts them', () => {
    const message = say({ type: 'text', content: 'Hello' });
    const after = receive(message);
    expect(after.contacts[0]).toMatchObject({
      lastMessage: 'Hello',
      lastAssistantMessage: { lastMessage: 'Hello' },
    });
    expect(after.unread).toEqual([{ contactId: 'a', count: 1, firstMessageId: message.id }]);
  });

  it('counts a sticker, which has no words', () => {
    const after = receive(sticker);
    expect(after.contacts).toBe(contacts);
    expect(after.unread).toHaveLength(1);
  });

  it('stays as it is while the user looks at the chat', () => {
    const after = receive(sticker, 'a');
    expect(after).toEqual({ contacts, unread: [] });
  });
});
