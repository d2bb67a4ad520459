/*
 * Checks the searches of a chat: by text, by kind of message, by group member and by broken quote.
 * The tests store messages through `MessageRepository` and compare the joined ids of what it
 * returns, so the order counts too. Paged searches return the newest first and hand out a cursor,
 * which the next call needs to continue.
 */
import type { LocalMessage } from '@/model';
import { createTestDatabase } from '../db/testing';
import { MessageRepository } from './MessageRepository';
import type { MessageCursor, SearchPage } from './types';

const CHAT = 'chat';
/**
 * Grows with each call and is not reset between tests, so a message created later is newer,
 * whatever the order of insertion.
 */
let lastTime = 0;
const message = (id: string, content: unknown, role: LocalMessage['role'] = 'assistant') =>
  ({
    id,
    role,
    content: typeof content === 'string' ? content : JSON.stringify(content),
    createdAt: (lastTime += 1),
  }) satisfies LocalMessage;
const ids = ({ messages }: Pick<SearchPage, 'messages'>) => messages.map(({ id }) => id).join(' ');

beforeEach(createTestDatabase);

describe('searching by text', () => {
  // The content of "quote" is stored as JSON, where its quotation marks, backslash and line break
  // are escaped. A search must compare the decoded text to find it.
  beforeEach(() =>
    MessageRepository.insertBatch(CHAT, [
      message('plain', '100% sure_thing', 'user'),
      message('number', '42', 'user'),
      message('text', { type: 'text', content: 'Äpfel and PEARS' }),
      message('gift', { type: 'gift', message: 'for you', name: 'Rose' }),
      message('quote', { type: 'text', content: `it's "so" \\ \n odd` }),
      message('bold', { type: 'text', content: 'I **really** miss you' }),
      message('hint', 'pears', 'system'),
    ]),
  );

  // "%" and "_" must count as plain characters, since as wildcards they would match other messages
  // too. Case is ignored for "pears" but not for "Ä". "type" is only a key in the JSON, so it
  // finds nothing, and neither do blank words. "pears" does not return "hint", which has the role
  // "system".
  it.each([
    ['pears', 'text'],
    ['äpfel', ''],
    ['Äpfel', 'text'],
    ['0% s', 'plain'],
    ['%', 'plain'],
    ['_', 'plain'],
    ['42', 'number'],
    [`'s "so" \\`, 'quote'],
    ['you  Rose', 'gift'],
    ['i really miss', 'bold'],
    ['**REALLY', 'bold'],
    ['type', ''],
    ['  ', ''],
  ])('finds messages that contain %j', async (words, expected) => {
    expect(ids(await MessageRepository.searchMessages(CHAT, words))).toBe(expected);
  });

  // No gift here contains "x", so the gift is found by its type alone.
  it('ignores the text if a type is given', async () => {
    const page = await MessageRepository.searchMessages(CHAT, 'x', { actionType: 'gift' });
    expect(ids(page)).toBe('gift');
  });
});

it('returns all messages in pages, even if their times are equal', async () => {
  // "g0" to "g4" share time 1, and "g5" and "g6" share time 2. The first page ends at "g4", in the
  // middle of equal times, so a cursor with only the time would skip "g3" to "g0".
  const gifts = Array.from({ length: 7 }, (_, i) => ({
    ...message(`g${i}`, { type: 'gift' }),
    createdAt: i < 5 ? 1 : 2,
  }));
  await MessageRepository.insertBatch(CHAT, [...gifts, message('other', { type: 'text' })]);
  const pages: string[] = [];
  let cursor: MessageCursor | undefined;
  do {
    const page = await MessageRepository.getGiftMessages(CHAT, { limit: 3, cursor });
    pages.push(ids(page));
    cursor = page.nextCursor;
  } while (cursor);
  expect(pages).toEqual(['g6 g5 g4', 'g3 g2 g1', 'g0']);
});

it('limits the page size to 1 to 100', async () => {
  await MessageRepository.insertBatch(
    CHAT,
    Array.from({ length: 120 }, (_, i) => message(`t${i}`, 'word')),
  );
  // With 120 matches, the result for 500 shows the cap and not a lack of messages.
  const sizes = [0, 500, undefined].map(async (limit) => {
    const { messages } = await MessageRepository.searchMessages(CHAT, 'word', { limit });
    return messages.length;
  });
  expect(await Promise.all(sizes)).toEqual([1, 100, 30]);
});

it('returns the messages of a group member, with any of its ids', async () => {
  const by = (id: string, groupSenderId: string) =>
    message(id, { type: 'text', content: id, groupSenderId });
  await MessageRepository.insertBatch(CHAT, [
    by('a', 'role'),
    message('me', 'hello', 'user'),
    by('b', 'cid'),
    by('c', 'someone else'),
    by('d', 'role'),
  ]);
  // "role" is listed twice, but its messages must not be returned twice. The first page ends at
  // "b", so the cursor leads on to "a".
  const senderIds = ['role', '', 'cid', 'role'];
  const first = await MessageRepository.getMemberMessages(CHAT, { senderIds, limit: 2 });
  expect(ids(first)).toBe('d b');
  const cursor = first.nextCursor;
  expect(ids(await MessageRepository.getMemberMessages(CHAT, { senderIds, cursor }))).toBe('a');
  expect(ids(await MessageRepository.getMemberMessages(CHAT, { isCurrentUser: true }))).toBe('me');
  expect(await MessageRepository.getMemberMessages(CHAT, { senderIds: [''] })).toEqual({
    messages: [],
    hasMore: false,
  });
});

it('returns all visible transfers, oldest first', async () => {
  const [hidden, first, last] = ['h', 'f', 'l'].map((id) => message(id, { type: 'transfer' }));
  await MessageRepository.insertBatch(CHAT, [hidden!, last!, first!]);
  // A clearing at exactly the time of a message hides that message too.
  await MessageRepository.updateSyncMeta(CHAT, { clearMessagesTs: hidden!.createdAt });
  const messages = await MessageRepository.getVisibleTransferMessages(CHAT);
  expect(ids({ messages })).toBe('f l');
});

it('finds messages whose quote was created without the quoted message', async () => {
  const quoting = (id: string, quotedMessage: object) =>
    message(id, { type: 'text', quotedMessage });
  // Only "broken" has both a listed id and the flag set to true. "words" contains the name of the
  // flag as plain text, so finding the word is not enough.
  await MessageRepository.insertBatch(CHAT, [
    quoting('broken', { id: 'q', contentUnavailable: true }),
    quoting('another', { id: 'r', contentUnavailable: true }),
    quoting('whole', { id: 'q', contentUnavailable: false }),
    message('words', 'contentUnavailable'),
  ]);
  const messages = await MessageRepository.getBrokenQuoteMessages(CHAT, ['p', 'q']);
  expect(ids({ messages })).toBe('broken');
  expect(await MessageRepository.getBrokenQuoteMessages(CHAT, [])).toEqual([]);
});
